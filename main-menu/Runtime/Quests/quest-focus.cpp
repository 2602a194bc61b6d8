#include "main-menu/Runtime/Quests/quest-focus.h"

#include "game-commons/Runtime/Quests/quest-mapping.h"
#include "game-commons/Runtime/Talents/UI/talents-screen.h"
#include "main-menu/Runtime/Characters/character-collection.h"
#include "main-menu/Runtime/run-starter.h"
#include "metagame/Runtime/Shop/shop-requester.h"

namespace Talvero::Ottrel::MainMenu {

using enum QuestType;
using Metagame::Commons::OverlayFactory;
namespace OverlayConstants = Metagame::Commons::OverlayConstants;

void QuestFocusController::Focus(QuestType type) const {
  for (const auto& handler : handlers) {
    const std::vector<QuestType> types = handler->Types();
    if (std::find(types.begin(), types.end(), type) != types.end()) return handler->OnFocus(type);
  }
}

// A run that a quest asks for costs no energy.
class MainModeQuestFocusHandler final : public virtual Service, public IQuestFocusHandler {
 public:
  std::vector<QuestType> Types() const override { return {PlayMainGameMode}; }
  void OnFocus(QuestType) override { runs->BeginAsync(); }

 private:
  Needs<RunStarter> runs;
};

class HeroQuestsFocusHandler final : public virtual Service, public IQuestFocusHandler {
 public:
  std::vector<QuestType> Types() const override { return {UpgradeHero, StarUpHeroes}; }
  void OnFocus(QuestType) override {
    overlays->CreateOverlay<CharacterCollectionScreenPresenter>(OverlayConstants::CharacterSelectScreen);
  }

 private:
  Needs<OverlayFactory> overlays;
};

class TalentQuestsFocusHandler final : public virtual Service, public IQuestFocusHandler {
 public:
  std::vector<QuestType> Types() const override { return {DrawTalent, UnlockTalent, StarUpTalent}; }
  void OnFocus(QuestType) override { overlays->CreateOverlay<TalentsScreenPresenter>(OverlayConstants::TalentScreen); }

 private:
  Needs<OverlayFactory> overlays;
};

class OpenShopQuestFocusHandler final : public virtual Service, public IQuestFocusHandler {
 public:
  std::vector<QuestType> Types() const override { return {OpenGacha, BuyInShop, GetDozovuviBalls}; }
  void OnFocus(QuestType type) override {
    shop->RequestShopAsync(
        {.EntryPoint = "quests", .ResourceRequirement = mapping->TryGetResourceForQuest(type).value_or("")});
  }

 private:
  Needs<Metagame::IInAppShopRequester> shop;
  Needs<QuestToIdMapping> mapping;
};

void MainMenuQuestBindings::Configure(Builder& builder) {
  builder.Register<QuestFocusController>();
  builder.Register<MainModeQuestFocusHandler>();
  builder.Register<HeroQuestsFocusHandler>();
  builder.Register<TalentQuestsFocusHandler>();
  builder.Register<OpenShopQuestFocusHandler>();
}

}  // namespace Talvero::Ottrel::MainMenu
