#include "metagame/Runtime/Commons/Costs/cost-buttons.h"

#include "commons/Runtime/PlayerResources/player-resources.h"
#include "commons/Runtime/Purchasing/InApp/in-app-controller.h"
#include "commons/Runtime/Utilities/duration-texts.h"

namespace Talvero::Metagame::Commons::inline Costs {

// The colours of an amount that can be paid, and of one that can't.
class CostDisplay : public Component {
 public:
  Color affordable, unaffordable;
  DESCRIBE(CostDisplay, (Component), affordable, unaffordable)
};

template <class TCost>
class CostDisplayPresenter : public Presenter {
 protected:
  int64_t Remaining() const { return limits->GetRemainingPurchases(*cost, price->InstanceId); }
  void ShowRemaining() {
    const int64_t left = Remaining();
    remaining->text = left < 0 ? "" : fmt::format("Remaining: {}", left);
  }
  void SetAmount(std::string text, bool isAffordable) {
    amount->text = std::move(text);
    amount->color = isAffordable ? colors->affordable : colors->unaffordable;
  }

  Element<CostDisplay> colors;
  Element<Text> amount{"Amount"}, remaining{"Remaining"};
  Needs<CostInstance> price;
  Needs<CostLimitController> limits;
  const std::shared_ptr<const TCost> cost = std::static_pointer_cast<const TCost>(price->Cost);
};

class CurrencyCostDisplayPresenter final : public CostDisplayPresenter<CurrencyCost> {
 public:
  void Prepare() override {
    icon->sprite = icons->LoadSprite(cost->ResourceId);
    const auto balance = balances->GetPlayerResource(cost->ResourceId);
    ShowAmount(balance ? balance->Amount : 0, cost->CanEnterWithAnyAmount);
    balances->PlayerResourceUpdated.Add(*this, [this](const PlayerResourceUpdate& update) {
      if (update.ResourceId == cost->ResourceId) ShowAmount(update.NewValue, false);
    });
    ShowRemaining();
    if (!multipliers->HasInfinitePurchases(cost->Id)) return;
    remaining->text = "Remaining: ";
    infinity->SetActive(true);
  }

 private:
  void ShowAmount(int balance, bool isAffordable) {
    const bool takesLess = cost->CanEnterWithAnyAmount && balance > 0;
    SetAmount(FormatCurrencyAmount(takesLess ? std::min(balance, cost->Amount) : cost->Amount),
              isAffordable || costs->CanAfford(*cost));
  }

  Element<Image> icon{"Icon"};
  Element<SceneObject> infinity{"Infinity"};
  Needs<ResourceIconLoader> icons;
  Needs<PlayerResourceHandler> balances;
  Needs<CostController> costs;
  Needs<CostLimitMultiplierHandler> multipliers;
};

class RealMoneyCostDisplayPresenter final : public CostDisplayPresenter<RealMoneyCost> {
 public:
  void Prepare() override {
    const InAppProduct* sold = store->Get(cost->StoreProductId);
    SetAmount(sold ? sold->Product.Price : fmt::format("${:.2f}", cost->ReferencePriceUsd), Remaining() != 0);
    ShowRemaining();
  }

 private:
  Needs<InAppController> store;
};

class AdCostDisplayPresenter final : public CostDisplayPresenter<AdCost> {
 public:
  void Prepare() override { ShowRemaining(); }
};

// A gift that was taken tells when the next one comes.
class FreeCostDisplayPresenter final : public CostDisplayPresenter<FreeCost>, public ITickable {
 public:
  void Prepare() override {
    const bool isTaken = Remaining() == 0;
    amount->object->SetActive(!isTaken);
    timer->SetActive(isTaken);
    if (isTaken) ShowTime();
  }
  void Tick() override {
    if ((sinceShown += Time::UnscaledDelta()) < 1) return;
    sinceShown = 0;
    Prepare();
  }

 private:
  void ShowTime() { time->text = FormattedTime(limits->GetTimeUntilReset(*cost, price->InstanceId), false); }

  Element<SceneObject> timer{"Timer"};
  Element<Text> time{"Timer/Time"};
  float sinceShown = 0;
};

void CreateCostDisplay(UiFactory& ui, SceneObject& parent, CostInstance price, CostDisplaySize size) {
  const Cost& cost = *price.Cost;
  const std::string kind = SimpleNameOf(typeid(cost));
  const std::string address = kind + (size == CostDisplaySize::Large ? "Display_Large" : "Display_Small");
  const SceneObject* display = Assets::Template(address);
  if (!display) throw std::invalid_argument("No cost display found for cost type " + kind);
  ui.Fill(*Clone(*display, &parent).Get<View>(), {Instance(std::move(price))});
}

void CostButtonPresenter::Prepare() {
  CreateCostDisplay(*ui, *container->object, *price, container->size);
  button->clicked.Add(*this, [this] { OnButtonClicked.Raise(*price); });
}

void CostButtonPresenter::SetLabel(std::string_view text) {
  label->text = text;
  label->object->SetActive(!text.empty());
}

PRESENTER(CurrencyCostDisplayPresenter)
PRESENTER(RealMoneyCostDisplayPresenter)
PRESENTER(AdCostDisplayPresenter)
PRESENTER(FreeCostDisplayPresenter)
PRESENTER(CostButtonPresenter, "DefaultCostButton")

REGISTER(CostDisplay)
REGISTER(CostDisplayContainer)

}  // namespace Talvero::Metagame::Commons::inline Costs
