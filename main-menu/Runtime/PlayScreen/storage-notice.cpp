#include "main-menu/Runtime/PlayScreen/storage-notice.h"

#include "engine/lists.h"

namespace Talvero::Ottrel::MainMenu {

// What the player calls that which these files hold. All others hold only what he would hardly miss.
static constexpr std::pair<std::string_view, std::string_view> Contents[] = {
    {"PlayerResource_Store.json", "gold, gems and keys"},
    {"PlayerCharacter_Store.json", "heroes"},
    {"HeroToken_Store.json", "hero shards"},
    {"PlayerTalent_Store.json", "talents"},
    {"GameProgress_Store.json", "worlds"},
    {"ActiveRun_Store.json", "the run"},
    {"DeathAlleyEventProgress_Store.json", "event stages"},
    {"IdleHarvestProgress_Store.json", "the harvest"},
    {"PlayerResourceMultiplier_Store.json", "bought energy"},
    {"InAppPurchase_Store.json", "purchases"},
    {"AchievementProgress_Store.json", "awards"},
    {"TimedQuestsProgress_Store.json", "quests"},
    {"LoginQuestsProgress_Store.json", "the calendar"},
    {"preferences.json", "settings"},
};

void StorageNotice::Tick() {
  const double now = Time::UnscaledNow();
  if (root->TopOverlay()) next = std::max(next, now + 1);
  if (now < next) return;
  next = now + 1;
  if (!Files::WhyNothingIsStored().empty()) {
    next = now + 120;
    Tell("Nothing is saved!", "Your disk is full or locked. Make some room, or all you reach now is lost.");
  } else if (const auto lost = Files::LostFiles(); !lost.empty()) {
    TellLoss(lost);
  }
}

// Until he has read it, he will be told again.
Task<> StorageNotice::TellLoss(std::vector<std::string> files) const {
  std::vector<std::string_view> lost;
  for (const auto& [file, content] : Contents)
    if (IsIn(file, files)) lost.push_back(content);
  if (lost.empty()) lost.push_back("a few notes");
  co_await Tell("Something is damaged", fmt::format("A part of your saved game can't be read any more: {}. All the "
                                                    "rest is still here.",
                                                    fmt::join(lost, ", ")))
      ->WaitForDecision();
  Files::ForgetLostFiles();
}

std::shared_ptr<YesNoPresenter> StorageNotice::Tell(std::string title, std::string text) const {
  return ui->CreateOverlay<YesNoPresenter>(
      YesNoContext{.Title = std::move(title), .Text = std::move(text), .YesText = "Ok"});
}

}  // namespace Talvero::Ottrel::MainMenu
