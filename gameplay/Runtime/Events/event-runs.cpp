#include "gameplay/Runtime/Events/event-runs.h"

#include "engine/data/describe.h"
#include "gameplay/Runtime/Rewards/run-rewards.h"
#include "gameplay/Runtime/Turns/gameplay-events.h"
#include "gameplay/announce.h"
#include "metagame/Runtime/Commons/Gachas/resource-gacha.h"

namespace Talvero::Ottrel::Gameplay {

// --- rooms

std::vector<EnemyDamage> GameplayEventRunConfiguration::EnemyDamageAt(int index, float scale) const {
  std::vector<EnemyDamage> damage;
  for (const EnemyDamageCurve& curve : enemyDamage) {
    const auto& values = curve.DamageValues;
    damage.push_back({curve.Type, values.at(std::clamp(index, 0, int(values.size()) - 1)) * scale});
  }
  return damage;
}

std::shared_ptr<WorldConfiguration> GameplayEventRunConfiguration::AsWorld(std::string displayName,
                                                                           int recommendedAttackPower) const {
  const auto world = std::make_shared<WorldConfiguration>();
  world->rooms = rooms;
  world->backgrounds = backgrounds;
  world->poolWeights = poolWeights;
  world->statAdjustments = statAdjustmentCurves;
  world->destructionSkillPool = destructionSkillPool;
  world->reviveConfiguration = reviveConfiguration;
  world->displayName = std::move(displayName);
  const float attack = float(recommendedAttackPower);
  world->recommendedAttackPowerCurve.keys = {{0, attack}, {1, attack}};
  return world;
}

// --- what a won run brings

class GameplayEventRunRewardHandler final : public virtual Service, public IRunTypeRewardHandler {
 public:
  std::optional<std::vector<ResourceAmount>> TryGetRewards(RunType type, bool win) override {
    if (type != RunType::GameplayEvent || !win || rewards.empty()) return std::nullopt;
    if (drawn.empty()) Draw(rewards.front()->Rewards);
    return drawn;
  }

 private:
  void Draw(const Events::EventRewards& prize) {
    const auto add = [this](const std::vector<ResourceReward>& won) {
      for (const ResourceReward& reward : won) drawn.push_back({reward.ResourceId, reward.Amount});
    };
    add(prize.ResourceRewards);
    for (const GachaReward& gacha : prize.GachaRewards) add(gachas->Resolve(gacha));
  }

  NeedsAll<GameplayEventRewards> rewards;  // of the event that is played, or none
  Needs<ResourceGachaResolver> gachas;
  std::vector<ResourceAmount> drawn;  // once: what is in a pack is up to chance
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

// The entry of an event is used up by the first throw, or by the rewards of a run that ends without one.
class EventEntryUse final : public GameplayEventListenerBase, public IRunRewardsListener {
 public:
  void OnRunRewardsGranted(bool win) override { Use(); }

 private:
  void OnCharacterThrowInternal(const std::string& characterId) override { Use(); }
  void Use() {
    if (!entries.empty() && unplayed->Get()) unplayed->Delete();
  }

  NeedsAll<GameplayEventEntry> entries;  // of the event that is played, or none
  Needs<Events::UnplayedEntryRepository> unplayed;
};

ROOM_SERVICES(GameplayEventRunRewardHandler, DeathAlleyRunRewardsListener, EventEntryUse)
REGISTER(GameplayEventRunConfiguration)

}  // namespace Talvero::Ottrel::Gameplay
