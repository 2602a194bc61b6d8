// What the player owns. Every change of a balance goes through PlayerResourceHandler::Update, and is on disk
// before its frame is shown.
#pragma once

#include "commons/Runtime/News/news.h"
#include "commons/Runtime/PlayerResources/receipts.h"
#include "commons/Runtime/Players/player.h"
#include "commons/Runtime/Resources/resources.h"

namespace Talvero::Commons::inline PlayerResources {

class PlayerResource : public Persistence::StringIdEntityBase {
 public:
  std::string PlayerId, ResourceId;
  int Amount = 0;
  std::optional<DateTime> NextRefill;          // when one more comes by itself
  std::optional<DateTime> LastDailyReplenish;  // when the day's share was last given
  DESCRIBE(PlayerResource, (Persistence::StringIdEntityBase), PlayerId, ResourceId, Amount, NextRefill,
           LastDailyReplenish)
};
using PlayerResourceRepository = Persistence::JsonFileRepository<std::string, PlayerResource>;

// A time during which a resource counts as infinite: it can't be spent.
class PlayerResourceMultiplier : public Persistence::GuidEntityBase {
 public:
  std::string PlayerId, ResourceId;
  int Multiplier = 0;
  DateTime ExpirationTime{};
  DESCRIBE(PlayerResourceMultiplier, (Persistence::GuidEntityBase), PlayerId, ResourceId, Multiplier, ExpirationTime)
};
using PlayerResourceMultiplierRepository = Persistence::JsonFileRepository<Guid, PlayerResourceMultiplier>;

struct PlayerResourceUpdate {
  std::string ResourceId;
  int NewValue;       // the balance
  int AdjustedValue;  // without what an animation is still to show
  int Delta;          // as it was asked for
};

// Why a balance changes.
struct ResourceChangeContext {
  std::string Source, EventId, InternalTransactionId;
};
// News of it, for resources that are tracked.
struct CurrencyChange {
  std::string CurrencyType, ChangeType;  // "Gained" or "Spent"
  int ChangeAmount = 0;
  std::string Source, TransactionId, EventId;
};

class PlayerResourceMultiplierHandler final : public virtual Service {
 public:
  bool IsInfinite(std::string_view resourceId, bool graceful = false) const {
    DateTime expirationTime;
    return IsInfinite(resourceId, expirationTime, graceful);
  }
  // nullptr when none is running.
  std::shared_ptr<const PlayerResourceMultiplier> TryGetMultiplier(std::string_view resourceId) const;
  // Stacking: longer by the duration, with the greater multiplier. Otherwise it replaces the one before.
  std::shared_ptr<const PlayerResourceMultiplier> AddMultiplier(std::string_view resourceId, int multiplier,
                                                                int durationInSeconds, bool stacking);
  // The same for one that an animation will show.
  std::shared_ptr<const MultiplierReceipt> PrepareMultiplier(std::string_view resourceId, int multiplier,
                                                             int durationInSeconds, bool stacking,
                                                             std::string receiptPayload);
  // Also tells when that ends or ended; the smallest date when it never was. Gracefully it counts for 10 seconds more.
  bool IsInfinite(std::string_view resourceId, DateTime& expirationTime, bool graceful = false) const;

  Event<const std::string&, int> MultiplierUpdated;  // a resource has a new one that no animation will show

 private:
  std::shared_ptr<const PlayerResourceMultiplier> Store(std::string_view resourceId, int multiplier,
                                                        int durationInSeconds, bool stacking);
  std::shared_ptr<PlayerResourceMultiplier> Find(std::string_view resourceId) const;

  Needs<PlayerResourceMultiplierRepository> multipliers;
  Needs<Players::LocalPlayerProvider> players;
  Needs<Utilities::IDateTimeProvider> clock;
  Needs<PendingReceipts> pendingReceipts;
};

class PlayerResourceHandler final : public virtual Service, public IInitializable {
 public:
  struct Options {
    bool needsConfirmation = false;  // an animation will show the change
    std::optional<ResourceChangeContext> changeContext;
    std::string payload;      // for the receipt
    bool fromSystem = false;  // a refill, not the player's doing
  };

  void Initialize() override;
  std::shared_ptr<const PlayerResource> GetPlayerResource(std::string_view resourceId) const;
  int GetAdjustedResourceAmount(std::string_view resourceId) const;

  // No receipt: there is no such resource, it is infinite at the moment, or it is one that isn't stored. A caller that
  // spends asks first whether there is enough.
  std::shared_ptr<const TransactionReceipt> Update(std::string_view resourceId, int delta, const Options& options);
  std::shared_ptr<const TransactionReceipt> Update(std::string_view resourceId, int delta) {
    return Update(resourceId, delta, Options{});
  }

  Event<const PlayerResourceUpdate&> PlayerResourceUpdated;

 private:
  std::shared_ptr<PlayerResource> Find(std::string_view resourceId) const;
  std::shared_ptr<const TransactionReceipt> Change(const Resource& resource, int delta, const Options& options);
  void SetRefill(PlayerResource& balance, const Resource& resource, int delta) const;

  Needs<PlayerResourceRepository> balances;
  Needs<Players::LocalPlayerProvider> players;
  Needs<IReadOnlyResourceRepository> resources;
  Needs<Utilities::IDateTimeProvider> clock;
  Needs<PendingReceipts> pendingReceipts;
  Needs<PlayerResourceMultiplierHandler> infiniteResources;
  Needs<News> news;
};

struct PlayerResourceBindings {
  static void Configure(Builder& builder);
};

}  // namespace Talvero::Commons::inline PlayerResources
