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

int GachaPityTracker::AllTurns(Rarity rarity) const { return static_cast<int>(std::ceil(1 / Increment(rarity))); }

float GachaPityTracker::GetChance(Rarity rarity) const {
  const auto chance = chances->Get(Key(rarity));
  return chance ? chance->Amount : Increment(rarity);
}

int GachaPityTracker::RemainingTurns(Rarity rarity) const {
  const float increment = Increment(rarity);
  if (increment == 0) return -1;
  const auto chance = chances->Get(Key(rarity));
  return chance ? static_cast<int>(std::ceil((1 - chance->Amount) / increment - 0.01f)) + 1 : AllTurns(rarity);
}

// It is due when its turns are over. If it comes by chance before, they begin anew.
bool GachaPityTracker::CanBeDueIn(Rarity rarity, int turns) const {
  return turns == RemainingTurns(rarity) || turns > AllTurns(rarity);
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

std::optional<int> GachaPullController::GuaranteedIn(Rarity rarity) {
  FindOptions();
  const auto& ofRarity = options[rarity];
  const PityCounter* counter = FindBy(&PityCounter::Rarity, rarity, defaults->pityCounters);
  if (!counter || ofRarity.empty()) return std::nullopt;

  // What is certain already comes first, and counts for nothing else.
  std::vector<std::string_view> certain;
  if (const auto& drawn = Pulls().Drawn; drawn && ValidatePriority(drawn->Id)) certain.push_back(drawn->Id);
  for (const size_t i : PromisedPulls()) certain.push_back(forced->pulls[i].id);
  const auto fits =
      std::ranges::find_if(certain, [&](std::string_view id) { return FindBy(&GachaPullOption::Id, id, ofRarity); });
  if (fits != certain.end()) return static_cast<int>(fits - certain.begin()) + 1;

  int turns = std::max(pity.RemainingTurns(rarity), 1);
  for (const PityCounter* earlier = defaults->pityCounters.data(); earlier != counter; ++earlier)
    if (!options[earlier->Rarity].empty() && pity.CanBeDueIn(earlier->Rarity, turns)) ++turns;  // it goes first
  return static_cast<int>(certain.size()) + turns;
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

static constexpr std::string_view promises = "HeroPull";  // the feature whose flags they are, also those of talents
static std::string FlagOf(size_t promisedPull) { return fmt::format("pull_{}", promisedPull); }

std::vector<size_t> GachaPullController::PromisedPulls() const {
  std::vector<size_t> left;
  for (size_t i = 0; i < forced->pulls.size(); ++i)
    if (!features->TryGetFeatureFlag(promises, FlagOf(i)) && ValidatePriority(forced->pulls[i].id)) left.push_back(i);
  return left;
}

// Each promised pull is given once. It changes no rarity's pity counter.
std::optional<GachaPullResult> GachaPullController::PullForced() {
  const std::vector<size_t> left = PromisedPulls();
  if (left.empty()) return std::nullopt;
  const ForcedPull& pull = forced->pulls[left[0]];
  features->RecordFeatureFlag(promises, FlagOf(left[0]));
  return GachaPullResult{pull.id, Random::Range(pull.drawRange.Min, pull.drawRange.Max)};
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
