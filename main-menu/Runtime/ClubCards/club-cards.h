// Memberships that bring gems each day. A card is the player's while what the shop sells under its name is: for good,
// or for as long as its price says. There is no other record of it.
#pragma once

#include "commons/Runtime/Purchasing/InApp/in-app-controller.h"
#include "game-commons/Runtime/GameFeatures/game-features.h"
#include "game-commons/Runtime/Stats/timed-stat-modifiers.h"
#include "metagame/Runtime/Commons/Resources/resource-settings.h"
#include "metagame/Runtime/Commons/Rewards/reward-claimer.h"

namespace Talvero::Ottrel::MainMenu {

namespace ClubCardsConstants {
constexpr std::string_view FeatureKey = "privilege_cards";
}

struct ClubCardConfig {
  std::string id;  // also of what the shop sells
  int dailyGems = 0;
  std::vector<std::string> effectDescriptions;                                // what it brings, line by line
  AssetReference<SceneObject> shopItemAddress;                                // how it looks in the club
  std::vector<std::shared_ptr<TimedStatModifierReward>> statModifierRewards;  // that the buyer gets
  DESCRIBE(ClubCardConfig, (), id, dailyGems, effectDescriptions, shopItemAddress, statModifierRewards)
};

class ClubCardSettings : public Object {  // a document
 public:
  std::vector<ClubCardConfig> cards;  // in the order in which they are shown
  int baseDailyGems = 0, claimSpanSeconds = 86400;
  std::map<std::string, std::string> purchaseSources;  // what the makers call the gifts of each card
  TimeSpan ClaimSpan() const { return std::chrono::seconds(claimSpanSeconds); }
  const ClubCardConfig& Get(std::string_view cardId) const;  // fails when there is none
  std::string SourceOf(const std::string& cardId) const;
  DESCRIBE(ClubCardSettings, (), cards, baseDailyGems, claimSpanSeconds, purchaseSources)
};

class DailyGemsHistory : public StringIdEntityBase {  // by the card
 public:
  DateTime LastClaimed{};
  DESCRIBE(DailyGemsHistory, (StringIdEntityBase), LastClaimed)
};
using DailyGemsHistoryRepository = JsonFileRepository<std::string, DailyGemsHistory>;

enum class DailyGemsClaimStatus { NotClaimable, Claimable, Claimed };  // NotClaimable: it isn't the player's

class ClubCardsStatusProvider final : public virtual Service {
 public:
  DailyGemsClaimStatus GetClaimStatus(std::string_view cardId) const;
  TimeSpan GetRemainingTime(std::string_view cardId) const;             // until its next gems; 0: they wait
  std::optional<DateTime> TryGetExpiry(std::string_view cardId) const;  // of a card that is his for a time
  int GetGemsToClaim() const;                                           // on all cards

 private:
  bool IsOwned(std::string_view cardId) const;

  Needs<ClubCardSettings> settings;
  Needs<ShopItemCollection> items;
  Needs<InAppPurchaseHistoryProvider> purchases;
  Needs<DailyGemsHistoryRepository> claims;
  Needs<IDateTimeProvider> clock;
  Needs<ScheduleProvider> schedule;
};

class DailyGemsController final : public virtual Service {
 public:
  // Once in each period. The gems set out from this place in the world.
  void Claim(const std::string& cardId, Vec3 from);

 private:
  Needs<ClubCardSettings> settings;
  Needs<ClubCardsStatusProvider> status;
  Needs<DailyGemsHistoryRepository> claims;
  Needs<IDateTimeProvider> clock;
  Needs<ResourceSettings> resources;
  Needs<RewardClaimer> claimer;
};

struct RootClubCardBindings {
  static void Configure(Builder& builder);
};
struct ScopedClubCardBindings {
  static void Configure(Builder& builder);
};

}  // namespace Talvero::Ottrel::MainMenu
