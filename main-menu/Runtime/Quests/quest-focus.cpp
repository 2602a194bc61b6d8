#include "main-menu/Runtime/Quests/quest-focus.h"

#include "commons/Runtime/News/news.h"
#include "commons/Runtime/Utilities/strings.h"
#include "engine/lists.h"
#include "game-commons/Runtime/Quests/quest-mapping.h"
#include "game-commons/Runtime/Talents/UI/talents-screen.h"
#include "main-menu/Runtime/Characters/character-collection.h"
#include "main-menu/Runtime/Events/event-pages.h"
#include "main-menu/Runtime/Idle/harvest-screens.h"
#include "main-menu/Runtime/run-starter.h"
#include "metagame/Runtime/Shop/shop-requester.h"

namespace Talvero::Ottrel::MainMenu {

IQuestFocusHandler* QuestFocusController::Find(QuestType type) const {
  for (const auto& handler : handlers)
    if (IsIn(type, handler->Types()) && handler->IsOpen(type)) return handler.get();
  return nullptr;
}

void QuestFocusController::Focus(QuestType type) const {
  if (IQuestFocusHandler* handler = Find(type)) handler->OnFocus(type);
}

// A run that a quest asks for costs no energy.
class MainModeQuestFocusHandler final : public virtual Service, public IQuestFocusHandler {
 public:
  std::vector<QuestType> Types() const override { return {QuestType::PlayMainGameMode}; }
  void OnFocus(QuestType) override { runs->BeginAsync(); }

 private:
  Needs<RunStarter> runs;
};

class HeroQuestsFocusHandler final : public virtual Service, public IQuestFocusHandler {
 public:
  std::vector<QuestType> Types() const override { return {QuestType::UpgradeHero, QuestType::StarUpHeroes}; }
  void OnFocus(QuestType) override { ui->CreateOverlay<CharacterCollectionScreenPresenter>(); }

 private:
  Needs<UiFactory> ui;
};

class TalentQuestsFocusHandler final : public virtual Service, public IQuestFocusHandler {
 public:
  std::vector<QuestType> Types() const override {
    return {QuestType::DrawTalent, QuestType::UnlockTalent, QuestType::StarUpTalent};
  }
  void OnFocus(QuestType) override { ui->CreateOverlay<TalentsScreenPresenter>(); }

 private:
  Needs<UiFactory> ui;
};

class HarvestQuestsFocusHandler final : public virtual Service, public IQuestFocusHandler {
 public:
  std::vector<QuestType> Types() const override {
    return {QuestType::ClaimHarvestRewards, QuestType::QuickHarvestRewards};
  }
  bool IsOpen(QuestType) const override { return harvest->ActiveFeature(); }
  void OnFocus(QuestType type) override {
    if (type == QuestType::ClaimHarvestRewards)
      Open<IdleHarvestPresenter>();
    else
      Open<QuickHarvestPresenter>();
  }

 private:
  // The makers hear of these screens only when a quest has led there.
  template <class TPresenter>
  void Open() {
    news->Tell(ScreenPresented{StringUtility::ToSnakeCase(SimpleNameOf<TPresenter>())});
    ui->CreateOverlay<TPresenter>();
  }

  Needs<IdleHarvestController> harvest;
  Needs<UiFactory> ui;
  Needs<News> news;
};

class OpenShopQuestFocusHandler final : public virtual Service, public IQuestFocusHandler {
 public:
  std::vector<QuestType> Types() const override {
    return {QuestType::OpenGacha, QuestType::BuyInShop, QuestType::GetDozovuviBalls};
  }
  void OnFocus(QuestType type) override {
    shop->RequestShopAsync(
        {.EntryPoint = "quests", .ResourceRequirement = mapping->TryGetResourceForQuest(type).value_or("")});
  }

 private:
  Needs<IInAppShopRequester> shop;
  Needs<QuestToIdMapping> mapping;
};

// Only events that run and are open to the player have a page.
class GoToEventQuestHandler final : public virtual Service, public IQuestFocusHandler {
 public:
  std::vector<QuestType> Types() const override {
    return {QuestType::PlayDozovuvi, QuestType::ClearDeathAlley, QuestType::ClearDailyChallenge,
            QuestType::ClearTargetPractice, QuestType::UseDozovuviBalls};
  }
  bool IsOpen(QuestType type) const override { return EventOf(type).has_value(); }
  void OnFocus(QuestType type) override {
    if (const auto event = EventOf(type))
      for (const auto& page : pages) page->RequestEventPage(*event);
  }

 private:
  std::optional<Events::ActiveEventContext> EventOf(QuestType type) const {
    const auto id = mapping->TryGetEventId(type);
    if (!id || features->GetState(*id).state != GameFeatureState::Unlocked) return {};
    for (const Events::ActiveEventContext& running : events->GetActiveEventsForPlayer())
      if (running.Event->Id == *id) return running;
    return {};
  }

  Needs<QuestToIdMapping> mapping;
  Needs<GameFeatureController> features;
  Lazy<Events::EventController> events;
  NeedsAll<IEventPageRequester> pages;
};

void MainMenuQuestBindings::Configure(Builder& builder) {
  builder.Register<QuestFocusController>();
  builder.Register<MainModeQuestFocusHandler>();
  builder.Register<HeroQuestsFocusHandler>();
  builder.Register<TalentQuestsFocusHandler>();
  builder.Register<HarvestQuestsFocusHandler>();
  builder.Register<OpenShopQuestFocusHandler>();
  builder.Register<GoToEventQuestHandler>();
}

}  // namespace Talvero::Ottrel::MainMenu
