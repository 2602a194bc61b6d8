#include "game-commons/Runtime/Talents/talent-cards.h"

#include "engine/data/describe.h"
#include "engine/lists.h"

namespace Talvero::Ottrel::Commons::inline Talents {

const std::vector<int>& TalentCard::Thresholds(const TalentCardDefaults& defaults) const {
  return LevelCosts.empty() ? defaults.upgradeCosts.at(Rarity) : LevelCosts;
}

int TalentCard::GetLevel(int count, const TalentCardDefaults& defaults) const {
  const std::vector<int>& own = Thresholds(defaults);
  if (Rarity != Rarity::Mythical || count < own.front())
    return static_cast<int>(std::upper_bound(own.begin(), own.end(), count) - own.begin());
  // These come at one level and stay there.
  const std::vector<int>& all = defaults.upgradeCosts.at(Rarity);
  const auto level = std::ranges::find(all, own.front());
  return level == all.end() ? 0 : static_cast<int>(level - all.begin()) + 1;
}

GachaCardState TalentCard::GetState(int count, const TalentCardDefaults& defaults) const {
  const std::vector<int>& own = Thresholds(defaults);
  if (count == 0) return GachaCardState::Hidden;
  if (count < own.front()) return GachaCardState::Discovered;
  return count < own.back() ? GachaCardState::Unlocked : GachaCardState::Max;
}

TalentCard::Progress TalentCard::GetProgress(int count, const TalentCardDefaults& defaults) const {
  const std::vector<int>& steps = Thresholds(defaults);
  const auto next = std::upper_bound(steps.begin(), steps.end(), count);
  const auto step = next == steps.end() ? next - 1 : next;
  const int before = step == steps.begin() ? 0 : step[-1], way = *step - before;
  return {next == steps.end() ? way : count - before, way};
}

// Parts of a whole are read in percent.
static std::string ToFormattedTalentFloat(float value) {
  return value < 1 ? fmt::format("{}%", RoundToInt(value * 10'000) / 100.0) : fmt::format("{:.0f}", value);
}

std::string TalentCard::Description(int level) const {
  const StatValue value = TalentLevels->ToStatModifier(level)->GetValue();
  const int* const whole = std::get_if<int>(&value);
  return fmt::format(fmt::runtime(DisplayName),
                     whole ? std::to_string(*whole) : ToFormattedTalentFloat(std::get<float>(value)));
}

const TalentCard* TalentCards::Get(std::string_view id) const { return FindBy(&TalentCard::Id, id, configurations); }

REGISTER(TalentLevels)
REGISTER(TypedTalentLevels<int>)
REGISTER(TypedTalentLevels<float>)
REGISTER(IntTalentLevels)
REGISTER(FloatTalentLevels)
REGISTER(TalentCardDefaults)
REGISTER(TalentCard)
REGISTER(TalentCards)

}  // namespace Talvero::Ottrel::Commons::inline Talents
