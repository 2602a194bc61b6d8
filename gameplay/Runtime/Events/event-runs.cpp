#include "gameplay/Runtime/Events/event-runs.h"

#include "engine/data/describe.h"
#include "engine/data/json.h"
#include "game-commons/Runtime/Stats/stat-ids.h"
#include "gameplay/Runtime/Rewards/run-rewards.h"
#include "gameplay/announce.h"
#include "metagame/Runtime/Commons/Gachas/resource-gacha.h"

namespace Talvero::Ottrel::Gameplay {

// --- rooms

StatModifierList GameplayEventTwist::ModifiersFor(const Deck& deck) const {
  StatModifierList all = modifiers;
  for (const Card& card : deck.Cards)
    for (const auto& modifier : heroModifiers) {
      const auto own = StatModifier::FromJson(modifier->ToJson());
      own->OwnerId = card.CharacterId;
      all.push_back(own);
    }
  return all;
}

const GameplayEventTwist* GameplayEventRunConfiguration::TwistInTurn(int number) const {
  return twists.empty() ? nullptr : &twists[number % twists.size()];
}

std::vector<EnemyDamage> GameplayEventRunConfiguration::EnemyDamageAt(int index, float scale) const {
  std::vector<EnemyDamage> damage;
  for (const EnemyDamageCurve& curve : enemyDamage) {
    const auto& values = curve.DamageValues;
    damage.push_back({curve.Type, values.at(std::clamp(index, 0, int(values.size()) - 1)) * scale});
  }
  return damage;
}

// What blocks are worth keeps up with attack, as it does from world to world.
static std::vector<StatAdjustmentCurve> WorthOfBlocks(float attack) {
  constexpr float attackOfFirstWorld = 11;
  std::vector<StatAdjustmentCurve> worth;
  for (const std::string_view stat :
       {StatIds::WOOD_SCORE_MULTIPLIER, StatIds::STONE_SCORE_MULTIPLIER, StatIds::ICE_SCORE_MULTIPLIER}) {
    StatAdjustmentCurve& adjustment = worth.emplace_back();
    adjustment.statId = stat;
    adjustment.operation = StatModifierOperation::AddPercent;
    adjustment.adjustmentCurve.keys = {{0, 100 * (attack / attackOfFirstWorld - 1)}};
  }
  return worth;
}

std::shared_ptr<WorldConfiguration> GameplayEventRunConfiguration::AsWorld(int turn, std::string displayName,
                                                                           int recommendedAttackPower) const {
  const auto world = std::make_shared<WorldConfiguration>();
  world->rooms = rooms;
  if (!places.empty()) {
    const GameplayEventPlace& place = places[turn % places.size()];
    const WorldConfiguration& borrowed = *place.world.Get();
    world->rooms = place.rooms;
    world->theme = borrowed.theme;
    world->backgrounds = borrowed.backgrounds;
    world->bossBackground = borrowed.bossBackground;
    world->enemies = borrowed.enemies;
    world->tune = borrowed.tune;
    world->way = borrowed.way;
  }
  if (!backgrounds.empty()) world->backgrounds = backgrounds;
  world->poolWeights = poolWeights;
  world->destructionSkillPool = destructionSkillPool;
  world->reviveConfiguration = reviveConfiguration;
  world->displayName = std::move(displayName);
  const float attack = float(recommendedAttackPower);
  world->recommendedAttackPowerCurve.keys = {{0, attack}, {1, attack}};
  world->statAdjustments = WorthOfBlocks(attack);
  world->statAdjustments.insert(world->statAdjustments.end(), statAdjustmentCurves.begin(), statAdjustmentCurves.end());
  return world;
}

// --- what a won run brings

class GameplayEventRunRewardHandler final : public virtual Service, public IRunTypeRewardHandler {
 public:
  std::optional<std::vector<ResourceAmount>> TryGetRewards(RunType type, bool win) override {
    if (type != RunType::GameplayEvent || !win || rewards.empty()) return std::nullopt;
    std::vector<ResourceAmount> amounts;
    const auto add = [&](const std::vector<ResourceReward>& won) {
      for (const ResourceReward& reward : won) amounts.push_back({reward.ResourceId, reward.Amount});
    };
    add(rewards.front()->Rewards.ResourceRewards);
    for (const GachaReward& gacha : rewards.front()->Rewards.GachaRewards) add(gachas->Resolve(gacha));
    return amounts;
  }

 private:
  NeedsAll<GameplayEventRewards> rewards;  // of the event that is played, or none
  Needs<ResourceGachaResolver> gachas;
};

class DeathAlleyRunRewardsListener final : public virtual Service, public IRunRewardsListener {
 public:
  void OnRunRewardsGranted(bool win) override {
    if (!win || events.empty()) return;
    const auto reached = progress->GetProgress(events.front()->DeathAlleyEventContext);
    ++reached->CurrentStageIndex;
    progress->SaveProgress(*reached);
  }

 private:
  NeedsAll<DeathAlleyInjectedRunObject> events;
  Needs<Events::DeathAlleyProgressProvider> progress;
};

ROOM_SERVICES(GameplayEventRunRewardHandler, DeathAlleyRunRewardsListener)
REGISTER(GameplayEventTwist)
REGISTER(GameplayEventPlace)
REGISTER(GameplayEventRunConfiguration)

}  // namespace Talvero::Ottrel::Gameplay
