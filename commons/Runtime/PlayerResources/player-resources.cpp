#include "commons/Runtime/PlayerResources/player-resources.h"

#include <fmt/core.h>

#include "commons/Runtime/Json/json-bindings.h"
#include "engine/log.h"

namespace Talvero::Commons::inline PlayerResources {

using namespace std::chrono_literals;

static TimeSpan InSeconds(int64_t seconds) { return std::chrono::seconds(seconds); }

// Month, day, hour on the clock's face, month, second.
static std::string ReceiptTime(DateTime now) {
  const auto day = CalendarDay(now);
  const int seconds = static_cast<int>(ToSeconds(TimeOfDay(now)));
  const int hour = seconds / 3600 % 12;
  return fmt::format("{0:02}{1:02}{2:02}{0:02}{3:02}", unsigned(day.month()), unsigned(day.day()), hour ? hour : 12,
                     seconds % 60);
}

// --- receipts

void PendingReceipts::Add(ResourceReceiptPtr receipt) {
  receipts.push_back(receipt);
  created.Raise(receipt);
}

void PendingReceipts::Confirm(const ResourceReceiptPtr& receipt) {
  const ResourceReceiptPtr kept = receipt;  // it may be the very one in the list
  if (std::erase(receipts, kept)) confirmed.Raise(kept);
}

int PendingReceipts::Sum(std::string_view resourceId) const {
  int sum = 0;
  for (const ResourceReceiptPtr& receipt : receipts)
    if (auto* transaction = dynamic_cast<const TransactionReceipt*>(receipt.get()))
      if (receipt->ResourceId == resourceId) sum += transaction->Delta();
  return sum;
}

// --- multipliers

std::shared_ptr<PlayerResourceMultiplier> PlayerResourceMultiplierHandler::Find(std::string_view resourceId) const {
  const std::string& player = players->LocalPlayerId();
  for (const auto& multiplier : multipliers->GetAll())
    if (multiplier->ResourceId == resourceId && multiplier->PlayerId == player) return multiplier;
  return nullptr;
}

std::shared_ptr<const PlayerResourceMultiplier> PlayerResourceMultiplierHandler::TryGetMultiplier(
    std::string_view resourceId) const {
  const auto multiplier = Find(resourceId);
  return multiplier && multiplier->ExpirationTime > clock->UtcNow() ? multiplier : nullptr;
}

bool PlayerResourceMultiplierHandler::IsInfinite(std::string_view resourceId, DateTime& expirationTime,
                                                 bool graceful) const {
  const auto multiplier = Find(resourceId);
  expirationTime = multiplier ? multiplier->ExpirationTime : DateTime();
  return multiplier && expirationTime + (graceful ? 10s : 0s) > clock->UtcNow();
}

std::shared_ptr<const PlayerResourceMultiplier> PlayerResourceMultiplierHandler::AddMultiplier(
    std::string_view resourceId, int multiplier, int durationInSeconds, bool stacking) {
  const auto added = Store(resourceId, multiplier, durationInSeconds, stacking);
  MultiplierUpdated.Raise(added->ResourceId, added->Multiplier);
  return added;
}

std::shared_ptr<const PlayerResourceMultiplier> PlayerResourceMultiplierHandler::Store(std::string_view resourceId,
                                                                                       int multiplier,
                                                                                       int durationInSeconds,
                                                                                       bool stacking) {
  const DateTime now = clock->UtcNow();
  auto held = Find(resourceId);
  if (held && stacking) {
    const bool expired = held->ExpirationTime < now;
    held->Multiplier = expired ? multiplier : std::max(held->Multiplier, multiplier);
    held->ExpirationTime = (expired ? now : held->ExpirationTime) + InSeconds(durationInSeconds);
    return multipliers->Update(held);
  }
  if (held) multipliers->Delete(held);
  auto added = std::make_shared<PlayerResourceMultiplier>();
  added->Id = Guid::New();
  added->PlayerId = players->LocalPlayerId();
  added->ResourceId = resourceId;
  added->Multiplier = multiplier;
  added->ExpirationTime = now + InSeconds(durationInSeconds);
  return multipliers->Create(added);
}

std::shared_ptr<const MultiplierReceipt> PlayerResourceMultiplierHandler::PrepareMultiplier(
    std::string_view resourceId, int multiplier, int durationInSeconds, bool stacking, std::string receiptPayload) {
  auto receipt = std::make_shared<MultiplierReceipt>();
  receipt->Id = fmt::format("{}_{}_{}_{}", ReceiptTime(clock->UtcNow()), resourceId, multiplier, durationInSeconds);
  receipt->ResourceId = resourceId;
  receipt->Payload = std::move(receiptPayload);
  receipt->Stacking = stacking;
  receipt->Multiplier = multiplier;
  receipt->DurationInSeconds = durationInSeconds;
  pendingReceipts->Add(receipt);
  Store(resourceId, multiplier, durationInSeconds, stacking);
  return receipt;
}

// --- balances

// What refills by itself goes on doing so, also when the player spent some before there was a clock for it.
void PlayerResourceHandler::Initialize() {
  for (const Resource& resource : resources->GetAll()) {
    if (resource.FillRateSeconds < 1) continue;
    const auto balance = Find(resource.Id);
    if (!balance || balance->Amount >= resource.ReplenishThreshold || balance->NextRefill) continue;
    balance->NextRefill = clock->UtcNow() + InSeconds(resource.FillRateSeconds);
    balances->Update(balance);
  }
}

std::shared_ptr<PlayerResource> PlayerResourceHandler::Find(std::string_view resourceId) const {
  const std::string& player = players->LocalPlayerId();
  for (const auto& balance : balances->GetAll())
    if (balance->ResourceId == resourceId && balance->PlayerId == player) return balance;
  return nullptr;
}

std::shared_ptr<const PlayerResource> PlayerResourceHandler::GetPlayerResource(std::string_view resourceId) const {
  return Find(resourceId);
}

int PlayerResourceHandler::GetAdjustedResourceAmount(std::string_view resourceId) const {
  const auto balance = Find(resourceId);
  return balance ? balance->Amount - pendingReceipts->Sum(resourceId) : 0;
}

std::shared_ptr<const TransactionReceipt> PlayerResourceHandler::Update(std::string_view resourceId, int delta,
                                                                        const Options& options) {
  const Resource* resource = resources->Get(resourceId);
  if (!resource) {
    Log::Warning(
        "Trying to add a player resource with id {} but we don't have a resource in the repository, check your "
        "configurations",
        resourceId);
    return nullptr;
  }
  const auto receipt = Change(*resource, delta, options);
  if (options.changeContext && resource->Tracked)
    news->Tell(CurrencyChange{.CurrencyType = resource->Id,
                              .ChangeType = delta > 0 ? "Gained" : "Spent",
                              .ChangeAmount = std::abs(delta),
                              .Source = options.changeContext->Source,
                              .TransactionId = options.changeContext->InternalTransactionId,
                              .EventId = options.changeContext->EventId});
  return receipt;
}

std::shared_ptr<const TransactionReceipt> PlayerResourceHandler::Change(const Resource& resource, int delta,
                                                                        const Options& options) {
  if (delta < 0 && infiniteResources->IsInfinite(resource.Id, true)) return nullptr;
  if (resource.Type == ResourceType::TransientResource) {
    if (options.needsConfirmation) throw std::logic_error("Transient resources don't persist and cannot be confirmed");
    PlayerResourceUpdated.Raise({resource.Id, 0, delta, delta});
    return nullptr;
  }

  auto balance = Find(resource.Id);
  if (!balance) {
    balance = std::make_shared<PlayerResource>();
    balance->PlayerId = players->LocalPlayerId();
    balance->ResourceId = resource.Id;
    balance->Id = balance->PlayerId + "_" + resource.Id;
  }
  const int before = balance->Amount;
  int64_t amount = int64_t(before) + delta;
  if (amount < 0)
    Log::Error("Trying to reduce resource {} to below 0, ignore this if you've used the debug menu getting here.",
               resource.Id);
  const int64_t cap = resource.MaxAmount ? resource.MaxAmount : std::numeric_limits<int>::max();
  balance->Amount =
      static_cast<int>(std::clamp<int64_t>(amount, 0, std::min<int64_t>(cap, std::numeric_limits<int>::max())));
  SetRefill(*balance, resource, delta);
  if (resource.DailyReplenishAmount >= 1 && options.fromSystem)
    balance->LastDailyReplenish = std::max(balance->LastDailyReplenish.value_or(DateTime()), clock->UtcNow());

  balances->Update(balance);

  auto receipt = std::make_shared<TransactionReceipt>();
  receipt->Id = fmt::format("{}_{}_{}_{}_{}", ReceiptTime(clock->UtcNow()), balance->PlayerId, resource.Id, before,
                            balance->Amount);
  receipt->ResourceId = resource.Id;
  receipt->Payload = options.payload;
  receipt->AmountBefore = before;
  receipt->AmountAfter = balance->Amount;
  if (options.needsConfirmation) pendingReceipts->Add(receipt);
  PlayerResourceUpdated.Raise(
      {resource.Id, balance->Amount, balance->Amount - pendingReceipts->Sum(resource.Id), delta});
  return receipt;
}

void PlayerResourceHandler::SetRefill(PlayerResource& balance, const Resource& resource, int delta) const {
  if (resource.FillRateSeconds < 1) return;
  if (balance.Amount >= resource.ReplenishThreshold)
    balance.NextRefill.reset();
  else if (delta > 0 || (delta < 0 && !balance.NextRefill))
    balance.NextRefill = clock->UtcNow() + InSeconds(resource.FillRateSeconds);
}

void PlayerResourceBindings::Configure(Builder& builder) {
  Persistence::RegisterPrivateRepository<PlayerResourceRepository>(builder);
  Persistence::RegisterPrivateRepository<PlayerResourceMultiplierRepository>(builder);
  builder.Register<PendingReceipts>();
  builder.Register<PlayerResourceHandler>();
  builder.Register<PlayerResourceMultiplierHandler>();
}

REGISTER(PlayerResource)
REGISTER(PlayerResourceMultiplier)

}  // namespace Talvero::Commons::inline PlayerResources
