#include "game-commons/Runtime/GachaPulls/gacha-pulls.h"

#include "commons/Runtime/Json/json-bindings.h"
#include "commons/Runtime/Utilities/random-choice.h"
#include "engine/data/describe.h"
#include "engine/lists.h"

namespace Talvero::Ottrel::Commons::inline GachaPulls {

float GachaPityTracker::Increment(Rarity rarity) const {
  const PityCounter* counter = FindBy(&PityCounter::Rarity, rarity, defaults->pityCounters);
  return counter ? counter->Increment : 0;
}

float GachaPityTracker::GetChance(Rarity rarity) const {
  const auto chance = chances->Get(Key(rarity));
  return chance ? chance->Amount : Increment(rarity);
}

int GachaPityTracker::RemainingTurns(Rarity rarity) const {
  const float increment = Increment(rarity);
  if (increment == 0) return -1;
  const auto chance = chances->Get(Key(rarity));
  return chance ? static_cast<int>(std::ceil((1 - chance->Amount) / increment - 0.01f)) + 1
                : static_cast<int>(std::ceil(1 / increment));
}

void GachaPityTracker::Increase(Rarity rarity) {
  auto chance = chances->Get(Key(rarity));
  if (!chance) {
    chance = std::make_shared<GachaPityEntity>();
    chance->Id = Key(rarity);
    chance->Amount = Increment(rarity);
    chances->Create(chance);
  }
  chance->Amount += Increment(rarity);
}

void GachaPityTracker::Reset(Rarity rarity) {
  if (const auto chance = chances->Get(Key(rarity))) chance->Amount = Increment(rarity);
}

std::optional<GachaPullResult> GachaPullController::Pull() {
  if (auto promised = PullForced()) return promised;
  FindOptions();
  auto reward = PullOverdue();
  if (!reward) reward = PullByChance();
  pity.Store();
  if (!reward) return std::nullopt;
  ++Pulls().Amount;
  tracked->PersistChanges();
  return reward;
}

void GachaPullController::FindOptions() {
  for (auto& [rarity, ofRarity] : options) ofRarity.clear();
  AddOptions(Pulls().Amount);
}

bool GachaPullController::CanPull() {
  FindOptions();
  return std::ranges::any_of(options, [](auto& ofRarity) { return !ofRarity.second.empty(); });
}

bool GachaPullController::MustCome(Rarity rarity) {
  FindOptions();
  return FindBy(&PityCounter::Rarity, rarity, defaults->pityCounters) && !options[rarity].empty();
}

std::optional<GachaPullResult> GachaPullController::Draw() {
  TrackedGachaPulls& pulls = Pulls();
  if (!pulls.Drawn || !ValidatePriority(pulls.Drawn->Id)) pulls.Drawn = Pull();
  tracked->PersistChanges();
  return pulls.Drawn;
}

void GachaPullController::Given() {
  Pulls().Drawn.reset();
  tracked->PersistChanges();
}

// Each promised pull is given once. It changes no rarity's pity counter.
std::optional<GachaPullResult> GachaPullController::PullForced() {
  constexpr std::string_view feature = "HeroPull";  // of talents, too
  for (size_t i = 0; i < forced->pulls.size(); ++i) {
    const ForcedPull& pull = forced->pulls[i];
    const std::string flag = fmt::format("pull_{}", i);
    if (features->TryGetFeatureFlag(feature, flag) || !ValidatePriority(pull.id)) continue;
    features->RecordFeatureFlag(feature, flag);
    return GachaPullResult{pull.id, Random::Range(pull.drawRange.Min, pull.drawRange.Max)};
  }
  return std::nullopt;
}

// One rarity at a time; others that are due wait for the next pull.
std::optional<GachaPullResult> GachaPullController::PullOverdue() {
  std::optional<GachaPullResult> reward;
  for (const auto& [rarity, increment] : defaults->pityCounters) {
    if (options[rarity].empty()) continue;
    if (!reward && pity.GetChance(rarity) >= 1) {
      reward = Choose(rarity);
      pity.Reset(rarity);
    } else {
      pity.Increase(rarity);
    }
  }
  return reward;
}

std::optional<GachaPullResult> GachaPullController::PullByChance() {
  std::vector<std::pair<Rarity, float>> left;
  for (const auto& [rarity, weight] : defaults->drawWeight)
    if (weight > 0 && !options[rarity].empty()) left.emplace_back(rarity, weight);
  if (left.empty()) return std::nullopt;
  const auto weightOf = [](auto& rarity) { return rarity.second; };
  const Rarity rarity = left.size() == 1 ? left[0].first : WeightedChoice(*random, left, weightOf)->first;
  GachaPullResult reward = Choose(rarity);
  pity.Reset(rarity);
  return reward;
}

GachaPullResult GachaPullController::Choose(Rarity rarity) {
  const auto& chosen =
      *WeightedChoice(*random, options[rarity], [](const GachaPullOption& option) { return option.DrawWeight; });
  const IntRange amount = chosen.DrawRange.Min ? chosen.DrawRange : defaults->drawCounts.at(rarity);
  return {std::string(chosen.Id), random->Next(amount.Min, amount.Max)};
}

TrackedGachaPulls& GachaPullController::Pulls() {
  if (const auto pulls = tracked->Get(NameOf(type))) return *pulls;
  const auto pulls = std::make_shared<TrackedGachaPulls>();
  pulls->Id = NameOf(type);
  return *tracked->Create(pulls);
}

void RootGachaPullBindings::Configure(Builder& builder) {
  RegisterJsonConfig<ForcedGachaPulls>(builder);
  RegisterPrivateRepository<GachaPityRepository>(builder);
  RegisterPrivateRepository<GachaPullTrackingRepository>(builder);
}

REGISTER(PityCounter)
REGISTER(GachaPullDefaults)
REGISTER(GachaPullBias)
REGISTER(GachaPullResult)
REGISTER(ForcedPull)
REGISTER(ForcedGachaPulls)
REGISTER(TrackedGachaPulls)
REGISTER(GachaPityEntity)

}  // namespace Talvero::Ottrel::Commons::inline GachaPulls
