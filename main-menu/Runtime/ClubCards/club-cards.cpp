#include "main-menu/Runtime/ClubCards/club-cards.h"

#include "commons/Runtime/Json/json-bindings.h"
#include "engine/data/describe.h"
#include "engine/lists.h"
#include "game-commons/Runtime/Notifications/reminders.h"
#include "metagame/Runtime/Purchasing/purchase-consumer.h"

namespace Talvero::Ottrel::MainMenu {

const ClubCardConfig& ClubCardSettings::Get(std::string_view cardId) const {
  if (const ClubCardConfig* card = FindBy(&ClubCardConfig::id, cardId, cards)) return *card;
  throw std::invalid_argument(fmt::format("The club has no card \"{}\"", cardId));
}

std::string ClubCardSettings::SourceOf(const std::string& cardId) const {
  const auto source = purchaseSources.find(cardId);
  return source == purchaseSources.end() ? cardId : source->second;
}

// --- whose they are

// For how long one purchase lasts; none: for good.
static std::optional<TimeSpan> SpanOf(const Cost& price) {
  if (!price.Limits || !price.Limits->TimedLimits) return {};
  return price.Limits->TimedLimits->Duration;
}

std::optional<DateTime> ClubCardsStatusProvider::TryGetExpiry(std::string_view cardId) const {
  const RealMoneyCost* const price = items->Get(cardId).StorePrice();
  const std::optional<TimeSpan> span = price ? SpanOf(*price) : std::nullopt;
  const auto bought = span ? purchases->GetLatestPurchase(price->StoreProductId) : nullptr;
  if (!bought || bought->PurchaseDate + *span <= clock->UtcNow()) return {};
  return bought->PurchaseDate + *span;
}

bool ClubCardsStatusProvider::IsOwned(std::string_view cardId) const {
  const ShopItemConfig& item = items->Get(cardId);
  const RealMoneyCost* const price = item.StorePrice();
  if (!price) return dynamic_cast<const FreeCost*>(item.Cost.get());
  return SpanOf(*price) ? TryGetExpiry(cardId).has_value() : purchases->HasPlayerPurchased(price->StoreProductId);
}

// --- the gems of each period

TimeSpan ClubCardsStatusProvider::GetRemainingTime(std::string_view cardId) const {
  const auto claim = claims->Get(std::string(cardId));
  const DateTime start = schedule->GetScheduleStartTime(settings->ClaimSpan());
  if (!claim || claim->LastClaimed < start) return TimeSpan(0);
  return start + settings->ClaimSpan() - clock->UtcNow();
}

DailyGemsClaimStatus ClubCardsStatusProvider::GetClaimStatus(std::string_view cardId) const {
  if (!IsOwned(cardId)) return DailyGemsClaimStatus::NotClaimable;
  return GetRemainingTime(cardId) > TimeSpan(0) ? DailyGemsClaimStatus::Claimed : DailyGemsClaimStatus::Claimable;
}

int ClubCardsStatusProvider::GetGemsToClaim() const {
  int gems = 0;
  for (const ClubCardConfig& card : settings->cards)
    if (GetClaimStatus(card.id) == DailyGemsClaimStatus::Claimable) gems += card.dailyGems;
  return gems;
}

// All that could fail comes before the claim is noted.
void DailyGemsController::Claim(const std::string& cardId, Vec3 from) {
  if (status->GetClaimStatus(cardId) != DailyGemsClaimStatus::Claimable) return;
  const ClaimRewardContext gift{.ResourceRewards = {{resources->gemsResourceId, settings->Get(cardId).dailyGems}},
                                .Source = settings->SourceOf(cardId),
                                .Title = "Daily Gems!"};
  claimer->Check(gift);
  auto claim = claims->Get(cardId);
  if (!claim) claim = std::make_shared<DailyGemsHistory>();
  claim->Id = cardId;
  claim->LastClaimed = clock->UtcNow();
  claims->Update(claim);
  claimer->ClaimRewards(gift, from);
}

// --- what a bought card brings at once

class ClubCardsShopRewardContextProvider final : public virtual Service, public IShopRewardContextProvider {
 public:
  bool CanHandle(const ConsumePurchaseContext& context) const override {
    return context.Shop == ShopType::ClubCardShop;
  }
  ClaimRewardContext GetRewardContext(const ConsumePurchaseContext& context) const override {
    const ShopItemConfig& item = items->Get(context.ShopItemId);
    const auto& modifiers = settings->Get(item.Id).statModifierRewards;
    return {.ResourceRewards = item.ResourceRewards,
            .TimedRewards = item.TimedRewards,
            .GachaRewards = item.GachaRewards,
            .CostLimitMultipliers = item.CostLimitMultipliers,
            .ExternalRewards = {modifiers.begin(), modifiers.end()},
            .TapToClaim = true,
            .Source = settings->SourceOf(item.Id)};
  }

 private:
  Needs<ShopItemCollection> items;
  Needs<ClubCardSettings> settings;
};

// --- while the player is away

// One for each card that has paid: its next gems are there.
class ClubCardsClaimRefreshScheduler final : public virtual Service, public IFeatureNotificationScheduler {
 public:
  bool NeedsSchedule() const override {
    return features->GetState(ClubCardsConstants::FeatureKey).state == GameFeatureState::Unlocked &&
           std::ranges::any_of(cards->cards, [this](const ClubCardConfig& card) { return HasPaid(card); });
  }
  void ScheduleNotification() override {
    for (const ClubCardConfig& card : cards->cards)
      if (HasPaid(card))
        reminders->ScheduleNotification(settings->reminderCategory, settings->clubCardReadyReminderId,
                                        clock->UtcNow() + status->GetRemainingTime(card.id));
  }

 private:
  bool HasPaid(const ClubCardConfig& card) const {
    return status->GetClaimStatus(card.id) == DailyGemsClaimStatus::Claimed;
  }

  Needs<GameFeatureController> features;
  Needs<ClubCardSettings> cards;
  Needs<ClubCardsStatusProvider> status;
  Needs<NotificationSettings> settings;
  Needs<LocalNotificationScheduler> reminders;
  Needs<IDateTimeProvider> clock;
};

void RootClubCardBindings::Configure(Builder& builder) {
  builder.Register<ClubCardsClaimRefreshScheduler>();
  builder.Register<ClubCardsStatusProvider>();
  RegisterPrivateRepository<DailyGemsHistoryRepository>(builder);
  RegisterJsonConfig<ClubCardSettings>(builder);
}

void ScopedClubCardBindings::Configure(Builder& builder) {
  builder.Register<DailyGemsController>();
  builder.Register<ClubCardsShopRewardContextProvider>();
}

REGISTER(ClubCardConfig)
REGISTER(ClubCardSettings)
REGISTER(DailyGemsHistory)

}  // namespace Talvero::Ottrel::MainMenu
