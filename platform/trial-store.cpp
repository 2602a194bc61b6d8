#include "platform/trial-store.h"

#include "commons/Runtime/Json/json-bindings.h"
#include "engine/lists.h"
#include "engine/scene/scene-scope.h"
#include "metagame/Runtime/Commons/Resources/resource-widgets.h"
#include "platform/country.h"
#include "ui/ui-factory.h"
#include "ui/yes-no.h"

namespace Talvero::Platform {

using namespace std::chrono_literals;

// --- what it sells

const TrialProduct* TrialStoreCatalog::Find(std::string_view productId) const {
  return FindBy(&TrialProduct::Id, productId, Products);
}

StoreProduct TrialStoreCatalog::ForSale(const TrialProduct& product, std::string_view country) const {
  const auto isUsed = [&](const TrialMoney& one) { return one.Countries.find(country) != std::string::npos; };
  const auto found = country.empty() ? Money.end() : std::ranges::find_if(Money, isUsed);
  const TrialMoney& money = found == Money.end() ? Money.front() : *found;
  const double amount = product.Dollars * money.PerDollar;
  std::string price = fmt::format(fmt::runtime(money.Format), amount);
  if (money.HasComma) std::ranges::replace(price, '.', ',');
  return {product.Id, product.Title, price, product.Kind, amount, money.Currency};
}

// --- what it has sold

TrialStoreBook::TrialStoreBook(Files::Path path) : file(std::move(path)) {
  if (!file.empty())
    Files::ReadStored(file, [this](std::string_view text) { orders = ReadJson<decltype(orders)>(text); });
}

// What can't be written has never happened.
void TrialStoreBook::Save(std::vector<TrialOrder> changed) {
  if (!file.empty()) Files::Write(file, WriteJson(changed));
  orders = std::move(changed);
}

TrialOrder TrialStoreBook::Add(std::string productId, DateTime now) {
  std::vector<TrialOrder> all = orders;
  all.push_back({std::move(productId), fmt::format("trial-{}-{}", ToUnixSeconds(now), all.size() + 1), now});
  Save(std::move(all));
  return orders.back();
}

void TrialStoreBook::Confirm(std::string_view transactionId) {
  Close(TrialOrderState::Confirmed, [&](const TrialOrder& order) { return order.TransactionId == transactionId; });
}
void TrialStoreBook::RefundOlderThan(DateTime date) {
  Close(TrialOrderState::Refunded, [&](const TrialOrder& order) { return order.Date < date; });
}

void TrialStoreBook::Close(TrialOrderState end, const std::function<bool(const TrialOrder&)>& isMeant) {
  std::vector<TrialOrder> all = orders;
  bool changed = false;
  for (TrialOrder& order : all)
    if (order.State == TrialOrderState::Paid && isMeant(order)) {
      order.State = end;
      changed = true;
    }
  if (changed) Save(std::move(all));
}

bool TrialStoreBook::Has(std::string_view productId, TrialOrderState state) const {
  return std::ranges::any_of(orders, [&](auto& order) { return order.ProductId == productId && order.State == state; });
}

// --- its dialog

enum class TrialPayment { None, AtOnce, Late, Declined };

class TrialStoreDialog final : public DecisionPresenter<TrialPayment> {
 public:
  void Prepare() override {
    purses->AddRequest(*this, {});
    title->text = product->Title;
    price->text = product->Price;
    cancel->clicked.Add(*this, [this] { Decide(TrialPayment::None); });
    pay->clicked.Add(*this, [this] {
      Decide(late->IsOn() ? TrialPayment::Late : declined->IsOn() ? TrialPayment::Declined : TrialPayment::AtOnce);
    });
  }

 private:
  Needs<StoreProduct> product;
  Needs<DynamicResourceWidgets> purses;
  Element<Text> title{"Product"}, price{"Price"};
  Element<Toggle> late{"Late"}, declined{"Declined"};
  Element<Button> cancel{"Cancel"}, pay{"Pay"};
};
PRESENTER(TrialStoreDialog, "trial-store")

// --- the store

constexpr float AnswerTime = 0.2f;       // seconds
constexpr TimeSpan TimeToConfirm = 72h;  // then the player gets his money back

class TrialStore final : public virtual Service, public IStoreService {
 public:
  Task<> ConnectAsync() override {
    co_await RealSeconds(AnswerTime);
    book.RefundOlderThan(clock->UtcNow() - TimeToConfirm);
  }

  Task<std::vector<StoreProduct>> FetchProductsAsync(std::vector<std::string> productIds) override {
    co_await RealSeconds(AnswerTime);
    std::vector<StoreProduct> found;
    for (const std::string& id : productIds)
      if (const TrialProduct* product = catalog->Find(id)) found.push_back(catalog->ForSale(*product, Country()));
    co_return found;
  }

  Task<std::vector<StoreOrder>> FetchPurchasesAsync() override {
    co_await RealSeconds(AnswerTime);
    std::vector<StoreOrder> owned;
    for (const TrialOrder& order : std::vector(book.Orders())) {
      if (order.State == TrialOrderState::Paid) pending.Raise(order.ForTheGame());
      const TrialProduct* product = catalog->Find(order.ProductId);
      if (order.State == TrialOrderState::Confirmed && product && product->IsForGood())
        owned.push_back(order.ForTheGame());
    }
    co_return owned;
  }
  void Purchase(std::string productId) override { AnswerAsync(std::move(productId)); }
  void Confirm(std::string transactionId) override { book.Confirm(transactionId); }

  Event<const StoreOrder&>& PurchasePending() override { return pending; }
  Event<const FailedOrder&>& PurchaseFailed() override { return failed; }
  Event<const StoreDisconnection&>& Disconnected() override { return disconnected; }

 private:
  // The game waits for an answer, also when the disk is full.
  Task<> AnswerAsync(std::string productId) {
    try {
      co_await SellAsync(productId);
    } catch (const std::exception& problem) {
      failed.Raise({productId, PurchaseFailureReason::PurchasingUnavailable, problem.what()});
    }
  }

  Task<> SellAsync(std::string productId) {
    co_await RealSeconds(AnswerTime);
    if (const auto reason = ReasonNotToSell(productId)) {
      failed.Raise({productId, *reason, "the store refuses"});
      co_return;
    }
    const TrialProduct& product = *catalog->Find(productId);
    const auto dialog =
        Ask<UiFactory>(*Find<UiRoot>())->CreateOverlay<TrialStoreDialog>(catalog->ForSale(product, Country()));
    const Task<TrialPayment> decision = dialog->WaitForDecision();
    co_await Until([decision] { return decision.IsDone(); });  // also when the dialog's scene is gone
    const TrialPayment payment = decision.Dropped() ? TrialPayment::None : decision.Result();
    switch (payment) {
      case TrialPayment::None:
        co_return failed.Raise({productId, PurchaseFailureReason::UserCancelled, "the player closed the dialog"});
      case TrialPayment::Declined:
        co_return failed.Raise({productId, PurchaseFailureReason::PaymentDeclined, "the player chose so"});
      case TrialPayment::Late:
        book.Add(productId, clock->UtcNow());
        co_return failed.Raise(
            {productId, PurchaseFailureReason::ExistingPurchasePending, "it is paid at the next start"});
      case TrialPayment::AtOnce:
        pending.Raise(book.Add(productId, clock->UtcNow()).ForTheGame());
    }
  }

  std::optional<PurchaseFailureReason> ReasonNotToSell(const std::string& productId) const {
    const TrialProduct* product = catalog->Find(productId);
    if (!product) return PurchaseFailureReason::ProductUnavailable;
    if (book.Has(productId, TrialOrderState::Paid)) return PurchaseFailureReason::ExistingPurchasePending;
    if (product->IsForGood() && book.Has(productId, TrialOrderState::Confirmed))
      return PurchaseFailureReason::DuplicateTransaction;
    if (!Find<UiRoot>()) return PurchaseFailureReason::PurchasingUnavailable;
    return std::nullopt;
  }

  Needs<IDateTimeProvider> clock;
  Needs<TrialStoreCatalog> catalog;
  TrialStoreBook book{Files::Data().empty() ? Files::Path() : Files::Data() / "trial-store.json"};
  Event<const StoreOrder&> pending;
  Event<const FailedOrder&> failed;
  Event<const StoreDisconnection&> disconnected;
};

void TrialStoreBindings::Configure(Builder& builder) {
  RegisterJsonConfig<TrialStoreCatalog>(builder);
  builder.Register<TrialStore>();
}

REGISTER(TrialProduct)
REGISTER(TrialMoney)
REGISTER(TrialStoreCatalog)
REGISTER(TrialOrder)

}  // namespace Talvero::Platform
