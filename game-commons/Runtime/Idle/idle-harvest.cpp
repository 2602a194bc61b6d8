#include "game-commons/Runtime/Idle/idle-harvest.h"

#include "commons/Runtime/Json/json-bindings.h"
#include "engine/data/describe.h"
#include "engine/log.h"
#include "engine/math.h"

namespace Talvero::Ottrel::Commons::inline Idle {

const std::string& IdleHarvestFeatureConfiguration::FeatureId() const {
  static const std::string id = "idle_harvest";
  return id;
}

// --- how full the cart is

int64_t IdleHarvestController::WholeIntervals() const {
  const auto harvest = harvests->Get();
  const TimeSpan interval = configuration->IntervalSettings.Interval;
  if (!harvest || interval <= TimeSpan(0)) return 0;
  return std::max<int64_t>((clock->UtcNow() - harvest->LastHarvestTime) / interval, 0);
}

int IdleHarvestController::GetAccumulatedCount() const {
  return static_cast<int>(std::min<int64_t>(WholeIntervals(), std::max(GetMaxAccumulatedCount(), 0)));
}

TimeSpan IdleHarvestController::GetMaxHarvestDuration() const {
  return configuration->IntervalSettings.Interval * GetMaxAccumulatedCount();
}

std::optional<TimeSpan> IdleHarvestController::GetCurrentHarvestDuration() const {
  const auto harvest = harvests->Get();
  return harvest ? std::optional(clock->UtcNow() - harvest->LastHarvestTime) : std::nullopt;
}

std::optional<TimeSpan> IdleHarvestController::GetTimeUntilNextClaim() const {
  const auto harvest = harvests->Get();
  const TimeSpan interval = configuration->IntervalSettings.Interval;
  const int64_t whole = WholeIntervals();
  if (!harvest || interval <= TimeSpan(0) || whole >= GetMaxAccumulatedCount()) return {};
  return harvest->LastHarvestTime + interval * (whole + 1) - clock->UtcNow();
}

// --- what it brings

static int Scaled(float amount, float multiplier) { return RoundToInt(amount * multiplier); }

IdleHarvestRewards IdleHarvestController::RewardsOf(int intervals, float multiplier) const {
  const IdleIntervalSettings& each = configuration->IntervalSettings;
  IdleHarvestRewards rewards{.ResourceRewards = each.Rewards};
  for (ResourceReward& reward : rewards.ResourceRewards)
    reward.Amount = Scaled(static_cast<float>(intervals * reward.Amount), multiplier);
  for (const auto& formula : each.RewardFormulas)
    if (const int amount = Scaled(static_cast<float>(formulas->AmountOf(*formula) * intervals), multiplier))
      AddTo(rewards.ResourceRewards, {formula->ResourceId, amount});
  for (const auto& formula : each.GachaRewardFormulas) {
    const int pulls = Scaled(formulas->PullsOf(*formula) * static_cast<float>(intervals), multiplier);
    if (pulls < 1) continue;
    GachaReward& reward = rewards.GachaRewards.emplace_back();
    reward.Id = configuration->FeatureId() + "_" + formula->GachaId;
    reward.TableId = formula->GachaId;
    reward.Pulls = pulls;
    reward.IconAddress = formula->IconAddress;
  }
  return rewards;
}

IdleHarvestRewards IdleHarvestController::GetAccumulatedRewards() const {
  const int count = GetAccumulatedCount();
  return count > 0 ? RewardsOf(count, 1) : IdleHarvestRewards();
}

IdleHarvestRewards IdleHarvestController::GetQuickHarvestRewards() const {
  if (!harvests->Get()) return {};
  return RewardsOf(1, configuration->QuickHarvestSettings.IntervalRewardMultiplier);
}

// Loads that found no room are lost.
IdleHarvestRewards IdleHarvestController::ClaimAccumulatedRewards() {
  const auto harvest = harvests->Get();
  if (!harvest) {
    Log::Error("Idle harvest progress not found. Cannot claim rewards.");
    return {};
  }
  IdleHarvestRewards rewards = GetAccumulatedRewards();
  harvest->LastHarvestTime += configuration->IntervalSettings.Interval * WholeIntervals();
  harvests->CreateOrUpdate(harvest);
  return rewards;
}

bool IdleHarvestController::IsQuickHarvestAvailable() const {
  const auto canBePaid = [this](const CostPtr& cost) {
    return dynamic_cast<const CurrencyCost*>(cost.get()) && costs->CanAfford(*cost) &&
           !limits->IsCostLimited(*cost, configuration->FeatureId());
  };
  return harvests->Get() && std::ranges::any_of(GetQuickHarvestCosts(), canBePaid);
}

// --- the feature

void IdleHarvestController::OnFeatureActivated(std::string_view featureId) {
  if (!CanHandleFeature(featureId) || harvests->Get()) return;
  const auto harvest = std::make_shared<IdleHarvestProgress>();
  harvest->Id = Guid::New();
  harvest->LastHarvestTime = clock->UtcNow();
  harvests->CreateOrUpdate(harvest);
}

const IdleHarvestFeatureConfiguration* IdleHarvestController::ActiveFeature() const {
  return harvests->Get() ? configuration.get() : nullptr;
}

void RootIdleBindings::Configure(Builder& builder) {
  RegisterJsonConfig<IdleHarvestFeatureConfiguration>(builder);
  builder.Register<IdleHarvestController>();
  RegisterPrivateRepository<IdleHarvestRepository>(builder);
}

REGISTER(IdleIntervalSettings)
REGISTER(QuickHarvestSettings)
REGISTER(IdleHarvestFeatureConfiguration)
REGISTER(IdleHarvestProgress)

}  // namespace Talvero::Ottrel::Commons::inline Idle
