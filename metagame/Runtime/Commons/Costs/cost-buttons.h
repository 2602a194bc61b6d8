// Prices as the player sees them, and buttons that show one:
//
//   ui->Create<CostButtonPresenter>(shelf, CostInstance{deal.DealId, price})
//       ->OnButtonClicked.Add(*this, [this](const CostInstance& price) { Buy(price); });
//
// The button takes no money: its listener has the CostController do so.
#pragma once

#include "commons/Runtime/Purchasing/Costs/costs.h"
#include "ui/ui-factory.h"

namespace Talvero::Metagame::Commons::inline Costs {

BOOST_DEFINE_ENUM_CLASS(CostDisplaySize, Large, Small)

// Shows a price below any object. Each kind has a template for each size, such as CurrencyCostDisplay_Small.
void CreateCostDisplay(UiFactory& ui, SceneObject& parent, CostInstance price, CostDisplaySize size);

// Where a button shows its price.
class CostDisplayContainer : public Component {
 public:
  CostDisplaySize size = CostDisplaySize::Large;
  DESCRIBE(CostDisplayContainer, (Component), size)
};

// As wide as its price. Other templates may be put up instead: a button with a "Label", and a CostDisplayContainer
// named "Price".
class CostButtonPresenter final : public Presenter {
 public:
  void Prepare() override;
  void SetInteractable(bool interactable) { button->interactable = interactable; }
  void SetBusy(bool isBusy) { busy->SetActive(isBusy); }  // while it is being paid
  void SetLabel(std::string_view text);                   // before the price
  Event<const CostInstance&> OnButtonClicked;

 private:
  Element<Button> button;
  Element<Text> label{"Label"};
  Element<SceneObject> busy{"Busy"};
  Element<CostDisplayContainer> container{"Price"};
  Needs<CostInstance> price;
  Needs<UiFactory> ui;
};

}  // namespace Talvero::Metagame::Commons::inline Costs
