#include "metagame/Runtime/Purchasing/restore-purchases.h"

#include "ui/ui-factory.h"
#include "ui/yes-no.h"

namespace Talvero::Metagame::inline Purchasing {

void PurchaseRestoreHandler::Initialize() {
  restorer->PurchasesRestored().Add(*this, [this] { GiveBack(); });
}

void PurchaseRestoreHandler::GiveBack() {
  const std::string& noAds = resources->noAdsResourceId;
  if (syncedKeys->HasKey(noAds) && !balances->GetPlayerResource(noAds)) balances->Update(noAds, 1);
}

class PurchaseRestoreButtonPresenter final : public Presenter {
 public:
  void Prepare() override {
    view->object->SetActive(restorer->CanRestore());
    restore->clicked.Add(*this, [this] { restorer->RestorePurchases(); });
    restorer->PurchasesRestored().Add(*this, [this] {
      ui->CreateOverlay<YesNoPresenter>(
          YesNoContext{.Title = "Successful!", .Text = "Purchases have been restored!", .YesText = "Nice"});
    });
  }

 private:
  Element<Button> restore;
  Needs<IPurchaseRestorer> restorer;
  Needs<UiFactory> ui;
};
PRESENTER(PurchaseRestoreButtonPresenter, "restore-button")

}  // namespace Talvero::Metagame::inline Purchasing
