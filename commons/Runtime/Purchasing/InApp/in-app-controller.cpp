#include "commons/Runtime/Purchasing/InApp/in-app-controller.h"

#include "commons/Runtime/Json/json-bindings.h"
#include "commons/Runtime/Purchasing/InApp/in-app-settings.h"
#include "commons/Runtime/Purchasing/InApp/purchase-restorer.h"
#include "commons/Runtime/Purchasing/shop-purchaser.h"
#include "commons/Runtime/Utilities/Hashing/hashing.h"
#include "engine/log.h"

namespace Talvero::Commons::inline Purchasing::inline InApp {

// --- what the store has dealt with

std::string_view ProcessedIap::FailureTitle() const {
  return FailureReasonCode == PurchaseFailureReason::ExistingPurchasePending ? "Still on its way!" : "Purchase failed!";
}

std::string_view ProcessedIap::FailureReason() const {
  switch (FailureReasonCode) {
    case PurchaseFailureReason::PurchasingUnavailable:
      return "Purchases are unavailable at the moment. Please try again later.";
    case PurchaseFailureReason::ExistingPurchasePending:
      return "Your purchase is still processing.  Restart your game to claim it!";
    case PurchaseFailureReason::ProductUnavailable:
      return "This item is currently unavailable. Please try again later.";
    case PurchaseFailureReason::SignatureInvalid:
      return "Purchase signature is invalid. Please contact support.";
    case PurchaseFailureReason::UserCancelled:
      return "Purchase was cancelled by the user.";
    case PurchaseFailureReason::PaymentDeclined:
      return "Payment was declined. Please check your payment method.";
    case PurchaseFailureReason::DuplicateTransaction:
      return "This transaction has already been completed successfully.";
    default:
      return "Please check your internet connection.";
  }
}

static const ProcessedIap* FindIn(const std::vector<ProcessedIap>& list, const auto& isWanted) {
  const auto found = std::ranges::find_if(list, isWanted);
  return found == list.end() ? nullptr : &*found;
}

const ProcessedIap* ProcessedIaps::FindPaid(std::string_view productId) const {
  return FindIn(list, [&](auto& purchase) { return purchase.Success && purchase.ProductId == productId; });
}

const ProcessedIap* ProcessedIaps::FindPaid(std::string_view productId, std::string_view storeTransactionId) const {
  return FindIn(list, [&](auto& purchase) {
    return purchase.Success && purchase.ProductId == productId && purchase.StoreTransactionId == storeTransactionId;
  });
}

bool ProcessedIaps::HasOrder(std::string_view storeTransactionId) const {
  return FindIn(list,
                [&](auto& purchase) { return purchase.Success && purchase.StoreTransactionId == storeTransactionId; });
}

std::string TransactionIdGenerator::GetTransactionId(std::string_view key) const {
  const DateTime now = clock->UtcNow();
  const auto day = CalendarDay(now);
  const std::chrono::hh_mm_ss time(std::chrono::floor<std::chrono::seconds>(TimeOfDay(now)));
  const std::string stamp =
      fmt::format("{:02}{:02}{:02}{:02}{:02}{:02}", int(day.year()) % 100, unsigned(day.month()), unsigned(day.day()),
                  time.hours().count(), time.minutes().count(), time.seconds().count());
  return fmt::format("{}{:08X}", stamp, HashingUtilities::Djb2(std::string(key) + stamp));
}

// --- the store opens

void InAppController::Initialize() {
  store->PurchasePending().Add(*this, [this](const StoreOrder& order) { OnPending(order); });
  store->PurchaseFailed().Add(*this, [this](const FailedOrder& order) { OnFailed(order); });
  store->Disconnected().Add(*this, [this](const StoreDisconnection& disconnection) { OnDisconnected(disconnection); });
  opening = OpenAsync();
}

// A player who is offline can buy as soon as he is online again.
Task<> InAppController::OpenAsync() {
  for (float wait = 5; !co_await TryToOpenAsync(); wait = std::min(2 * wait, 300.0f)) co_await RealSeconds(wait);
}

Task<bool> InAppController::TryToOpenAsync() {
  const char* step = "OnStoreDisconnected";
  const char* key = "ShopDisconnecMessage";
  try {
    co_await store->ConnectAsync();
    std::vector<std::string> wanted;
    for (const ShopItemConfig& item : items->Items)
      if (item.UsesRealMoney()) wanted.push_back(item.StorePrice()->StoreProductId);
    step = "OnProductsFetchFailed";
    key = "ShopProductFetchFailMessage";
    ListProducts(co_await store->FetchProductsAsync(wanted));
    step = "OnPurchasesFetchFailed";
    key = "ShopPurchasesFetchFailMessage";
    RecordOwned(co_await store->FetchPurchasesAsync());
    co_return true;
  } catch (const std::exception& problem) {
    Log::Warning("[Purchasing] InAppController: {}: {}", step, problem.what());
    crashReports->SetKey(key, problem.what());
    if (const auto* failure = dynamic_cast<const PurchasesFetchFailure*>(&problem))
      crashReports->SetKey("ShopPurchasesFetchFailReason", NameOf(failure->Reason));
    co_return false;
  }
}

void InAppController::ListProducts(const std::vector<StoreProduct>& sold) {
  products.clear();
  for (const ShopItemConfig& item : items->Items) {
    if (!item.UsesRealMoney()) continue;
    const std::string& id = item.StorePrice()->StoreProductId;
    const auto product = std::ranges::find_if(sold, [&](auto& one) { return one.Id == id; });
    if (product == sold.end())
      Log::Error("[Purchasing] InAppController: Product not found: {}", id);
    else
      products.push_back({*product, &item});
  }
}

const InAppProduct* InAppController::Get(std::string_view productId) const {
  for (const InAppProduct& product : products)
    if (product.Product.Id == productId) return &product;
  return nullptr;
}

bool InAppController::Sells(const ShopItemConfig& item) const {
  return !item.UsesRealMoney() || Get(item.StorePrice()->StoreProductId);
}

void InAppController::RecordOwned(const std::vector<StoreOrder>& owned) {
  for (const StoreOrder& order : owned)
    for (const std::string& product : order.ProductIds)
      if (!history->HasPlayerPurchased(product)) {
        Record({.ProductId = product, .StoreTransactionId = order.TransactionId, .Receipt = order.Receipt}, {}, 0);
        news->Tell(InAppPurchaseSucceeded{Report(product), true});
      }
}

void InAppController::OnDisconnected(const StoreDisconnection& disconnection) {
  Log::Warning("[Purchasing] InAppController: OnStoreDisconnected: {}", disconnection.Message);
  crashReports->SetKey("ShopDisconnecMessage", disconnection.Message);
  if (disconnection.IsRetryable && opening.IsDone()) opening = OpenAsync();
}

// --- a purchase

Task<ProcessedIap> InAppController::StartPurchase(std::string productId, std::string entryPoint) {
  const Source<ProcessedIap> answer(*this);
  std::exchange(asked[productId], answer).Complete(ProcessedIap{.ProductId = productId});
  if (Get(productId)) {
    entryPoints[productId] = std::move(entryPoint);
    Waiting.Raise(true);
    store->Purchase(productId);
  } else {
    OnFailed({productId, PurchaseFailureReason::ProductUnavailable, "the store doesn't sell it"});
  }
  co_return co_await answer;
}

void InAppController::StopWaiting() {
  Waiting.Raise(false);
  for (const auto& [product, answer] : std::exchange(asked, {}))
    answer.Complete(
        ProcessedIap{.ProductId = product, .FailureReasonCode = PurchaseFailureReason::ExistingPurchasePending});
}

void InAppController::Answer(const ProcessedIap& purchase) {
  const auto waiting = asked.extract(purchase.ProductId);
  if (!waiting) return;
  Waiting.Raise(!asked.empty());
  waiting.mapped().Complete(purchase);
}

StorePurchaseReport InAppController::Report(const std::string& productId) const {
  const ShopItemConfig* item = items->FindProduct(productId);
  const InAppProduct* sold = Get(productId);
  const auto entryPoint = entryPoints.find(productId);
  return {.EntryPoint = entryPoint == entryPoints.end() ? "Unknown" : entryPoint->second,
          .IsFirstPurchase = !history->GetLatestPurchase(),
          .ReferencePriceUsd = item ? item->StorePrice()->ReferencePriceUsd : 0,
          .Currency = sold ? sold->Product.Currency : "",
          .Price = sold ? sold->Product.Amount : 0,
          .ProductId = productId,
          .Category = item ? item->Category : "product_unknown"};
}

void InAppController::OnPending(const StoreOrder& order) {
  if (processed->HasOrder(order.TransactionId)) return;
  std::vector<std::string> missing = order.ProductIds;
  std::erase_if(missing, [&](auto& product) { return IsRecorded(product, order.TransactionId); });
  for (const std::string& product : missing) Queue(order, product);
  for (const std::string& product : missing)
    if (const ProcessedIap* paid = processed->FindPaid(product, order.TransactionId)) Answer(ProcessedIap(*paid));
  if (missing.empty()) ConfirmAsync(order.TransactionId);  // the player has got it, only the store hasn't heard of that
}

void InAppController::Queue(const StoreOrder& order, const std::string& productId) {
  StorePurchaseReport report = Report(productId);
  if (!Get(productId)) {
    Log::Error("[Purchasing] Product not found for definition id: {}", productId);
    heldBack.insert(order.TransactionId);
    return news->Tell(InAppPurchaseFailed{report, "Product not found in catalog"});
  }
  report.StoreTransactionId = order.TransactionId;
  report.InternalTransactionId = transactions->GetTransactionId(productId);
  entryPoints.erase(productId);
  processed->list.push_back({.ProductId = productId,
                             .Success = true,
                             .StoreTransactionId = order.TransactionId,
                             .InternalTransactionId = report.InternalTransactionId,
                             .Receipt = order.Receipt});
  news->Tell(InAppPurchaseSucceeded{report});
}

void InAppController::OnFailed(const FailedOrder& order) {
  Log::Warning("[Purchasing] InAppController: OnPurchaseFailed: {} - {} - {}", order.ProductId, NameOf(order.Reason),
               order.Details);
  const ProcessedIap purchase{.ProductId = order.ProductId, .FailureReasonCode = order.Reason};
  StorePurchaseReport report = Report(order.ProductId);
  report.EntryPoint = "Unknown";
  news->Tell(InAppPurchaseFailed{report, std::string(purchase.FailureReason())});
  Answer(purchase);
}

// --- its end

bool InAppController::IsRecorded(std::string_view productId, std::string_view storeTransactionId) const {
  const auto& all = records->GetAll();
  return std::ranges::any_of(
      all, [&](auto& record) { return record->TransactionId == storeTransactionId && record->ProductId == productId; });
}

void InAppController::Record(const ProcessedIap& purchase, DateTime date, float dollars) {
  const auto record = std::make_shared<InAppPurchase>();
  record->Id = Guid::New();
  record->ProductId = purchase.ProductId;
  record->PlayerId = players->LocalPlayerId();
  record->Receipt = purchase.Receipt;
  record->TransactionId = purchase.StoreTransactionId;
  record->PurchaseDate = date;
  record->DollarAmount = dollars;
  records->Create(record);
  if (const ShopItemConfig* item = items->FindProduct(purchase.ProductId))
    limits->RegisterPurchase(*item->Cost, item->Id);
}

void InAppController::Settle(std::string_view productId, std::string_view storeTransactionId) {
  const ProcessedIap* found = processed->FindPaid(productId, storeTransactionId);
  if (!found) return;
  const ProcessedIap purchase = *found;
  processed->list.erase(processed->list.begin() + (found - processed->list.data()));
  Record(purchase, clock->UtcNow(), Report(purchase.ProductId).ReferencePriceUsd);
  const bool isDone =
      !processed->HasOrder(purchase.StoreTransactionId) && !heldBack.contains(purchase.StoreTransactionId);
  if (isDone) ConfirmAsync(purchase.StoreTransactionId);
}

void InAppController::SettlePayment(const Cost& cost, std::string_view instanceId) {
  const auto* price = dynamic_cast<const RealMoneyCost*>(&cost);
  const ProcessedIap* purchase = price ? processed->FindPaid(price->StoreProductId) : nullptr;
  if (!purchase) return;
  limits->RegisterPurchase(cost, instanceId);
  Settle(price->StoreProductId, purchase->StoreTransactionId);
}

Task<> InAppController::ConfirmAsync(std::string storeTransactionId) {
  co_await EndOfFrame();
  while (!Files::WriteDue()) co_await RealSeconds(1);
  store->Confirm(storeTransactionId);
}

void PurchasingBindings::Configure(Builder& builder) {
  RegisterPublicRepository<InAppPurchaseRepository>(builder);
  RegisterJsonConfig<ShopItemCollection>(builder);
  builder.Register<ProcessedIaps>();
  builder.Register<TransactionIdGenerator>();
  builder.Register<InAppPurchaseHistoryProvider>();
  builder.Register<IAPInfoProvider>();
  builder.Register<InAppController>();
  builder.Register<ShopPurchaser>();
  builder.Register<NullPurchaseRestorer>();
  builder.Register<InAppSettingsProvider>();
}

REGISTER(InAppSettings)

}  // namespace Talvero::Commons::inline Purchasing::inline InApp
