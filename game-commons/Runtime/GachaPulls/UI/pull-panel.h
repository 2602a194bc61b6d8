// Where packs are opened: with the player's keys, or with new ones that are bought here.
#pragma once

#include "game-commons/Runtime/Ftue/ftue.h"
#include "game-commons/Runtime/GachaPulls/UI/gacha-flow.h"
#include "game-commons/Runtime/Quests/quest-message-bus.h"
#include "game-commons/Runtime/Stats/stat-widgets.h"
#include "game-commons/names.h"
#include "metagame/Runtime/Deals/deals.h"
#include "metagame/Runtime/Deals/insufficient-funds.h"
#include "ui/meta-widgets.h"

namespace Talvero::Ottrel::Commons::inline GachaPulls {

// What opening packs costs. The first reward of both deals are the keys.
class GachaSettings : public Settings {
 public:
  DealName purchaseKeysDealId;  // many at once
  DealName purchaseKeyDealId;   // for a player without any
  DealName pullDealId;          // a key for a pack
  int keysToUse = 3;            // at once
  DESCRIBE(GachaSettings, (), purchaseKeysDealId, purchaseKeyDealId, pullDealId, keysToUse)
};

// On the panel: how it promises a rare card.
class PullView : public Component {
 public:
  std::string pityFormatter = "Guaranteed {0} card in {1} opens!";  // {0}: its rarity, {1}: how many, {2}: its colour
  std::map<Rarity, std::string> pityRarityColours;
  std::string PityColor(Rarity rarity) const;  // empty when there is none
  DESCRIBE(PullView, (Component), pityFormatter, pityRarityColours)
};

// As the makers hear of it.
struct PullReports {
  std::string purchaseSource, claimed;
  FtueDispatchReason firstClaim;
};

class PullPresenter : public Presenter {
 public:
  void Prepare() override;

 protected:
  PullPresenter(std::shared_ptr<GachaSettings> settings, std::shared_ptr<GachaPullController> gacha,
                std::shared_ptr<GachaFlow> packs, std::string keyId, PullReports reports)
      : settings(std::move(settings)),
        gacha(std::move(gacha)),
        packs(std::move(packs)),
        keyId(std::move(keyId)),
        reports(std::move(reports)) {}

  virtual Task<> Pull(int count);  // opens so many
  void ReportPull() { quests->SendProgress(QuestType::OpenGacha, 1); }

 private:
  void Refresh();
  void ShowPity(Text& text, Rarity rarity) const;
  bool CanAffordPull() const { return costs->CanAfford(*deals->Get(settings->pullDealId).DefaultCost()); }
  int KeysToUse() const;
  Task<> Open(std::string keysDeal);  // buys them first; none: with the player's own
  Task<bool> Buy(std::string dealId);

  const std::shared_ptr<GachaSettings> settings;
  const std::shared_ptr<GachaPullController> gacha;
  const std::shared_ptr<GachaFlow> packs;
  const std::string keyId;
  const PullReports reports;
  bool busy = false;  // buying or opening

  Element<PullView> look;
  Element<Text> epicPity{"Epic"}, legendaryPity{"Legendary"}, useAmount{"UseKeys/Label"},
      purchaseAmount{"PurchaseKeys/Label"}, keyAmount{"UseKeys/Keys/Amount"};
  Element<Image> keyIcon{"UseKeys/Keys/Icon"};
  Element<Button> useKeys{"UseKeys"}, purchaseKeys{"PurchaseKeys"};
  Element<SceneObject> usePrice{"UseKeys/Price"}, purchasePrice{"PurchaseKeys/Price"}, keys{"UseKeys/Keys"},
      pip{"UseKeys/Pip"}, done{"Done"};  // instead of the buttons, when nothing is left to draw
  Needs<UiFactory> ui;
  Needs<ResourceIconLoader> icons;
  Needs<MetaWidgetsPresenterHandler> metaWidgets;
  Needs<DealCollection> deals;
  Needs<DealPurchasingService> purchases;
  Needs<InsufficientFundsMitigator> help;
  Needs<CostController> costs;
  Needs<PlayerResourceHandler> balances;
  Needs<FeatureAccessTracker> features;
  Needs<IFtueAnalyticsHandler> firstSteps;
  Needs<QuestMessageBus> quests;
  Needs<StatWidgetHandler> widgets;
};

}  // namespace Talvero::Ottrel::Commons::inline GachaPulls
