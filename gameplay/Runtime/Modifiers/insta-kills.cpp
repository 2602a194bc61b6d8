// Some skills kill at once: enemies, or balloons.
#include "commons/Runtime/Gameplay/gameplay-systems.h"
#include "engine/random.h"
#include "game-commons/Runtime/Modifiers/modifiers.h"
#include "gameplay/Runtime/Blocks/room-blocks.h"
#include "gameplay/Runtime/Enemies/enemy.h"
#include "gameplay/Runtime/Explosions/explosions.h"
#include "gameplay/Runtime/Mechanics/balloons.h"
#include "gameplay/Runtime/Modifiers/modifier-consumer.h"
#include "gameplay/Runtime/Skills/skill-flights.h"
#include "gameplay/Runtime/Turns/delayed-execution.h"
#include "gameplay/announce.h"

namespace Talvero::Ottrel::Gameplay {

// Something that is to be killed, however many hit points it has.
struct InstaKillContext {
  Ref<Gameplay::Damageable> Damageable;
  std::optional<ExplosionParameters> Explosion;  // that it goes off with
  float Delay = 0;                               // seconds
};

using InstaKillQueue = ReferenceContextCollectionBase<InstaKillContext>;

// While it is set, nothing is killed; what is due then dies afterwards.
class InstaKillSystem;
class InstaKillSystemBlocker final : public GameplaySystemBlocker<InstaKillSystem> {};

class InstaKillSystem final : public GameplaySystemBase {
 public:
  void Update(float deltaTime) override;

 private:
  Needs<InstaKillQueue> kills;
  Needs<IExplosionExecutor> explosions;
  Needs<InstaKillSystemBlocker> blocker;
};

class InstaKillEnemiesConsumer final : public SpecializedModifierConsumer<InstaKillEnemies> {
 protected:
  void Consume(const InstaKillEnemies& modifier) override;

 private:
  Needs<InstaKillQueue> kills;
  Needs<RoomEnemyContext> enemies;
};

class InstaKillBalloonsConsumer final : public SpecializedModifierConsumer<InstaKillBalloons> {
 protected:
  void Consume(const InstaKillBalloons& modifier) override;

 private:
  Needs<InstaKillQueue> kills;
  Needs<RoomBlockContext> blocks;
  Needs<DelayedExecutionQueue> delayed;
};

// No enemy is killed while the skill that does it still flies from its card.
class InstaKillAttractorSelector final : public virtual Service, public IEmissionAttractorSelector, public ITickable {
 public:
  bool SelectsFor(const IModifier& modifier) const override {
    return dynamic_cast<const InstaKillEnemies*>(&modifier) != nullptr;
  }
  void BlockRelevantSystem() override { blocker->Blocked = isHolding = true; }
  void Tick() override {
    if (isHolding && !flights->IsOnItsWay()) blocker->Blocked = isHolding = false;
  }

 private:
  Needs<InstaKillSystemBlocker> blocker;
  Needs<SkillFlights> flights;
  bool isHolding = false;
};

void InstaKillSystem::Update(float deltaTime) {
  if (blocker->Blocked) return;
  for (InstaKillContext& kill : kills->Values()) {
    kill.Delay -= deltaTime;
    if (kill.Damageable && kill.Delay > 0) continue;
    kills->SafeRemove(kill);
    if (!kill.Damageable) continue;
    const Vec3 place = kill.Damageable->object->Position();
    const Ref<Body> body = kill.Damageable->GetBody();
    kill.Damageable->InstaKill();
    if (kill.Explosion) explosions->Execute(*kill.Explosion, place, body);
  }
}

void InstaKillEnemiesConsumer::Consume(const InstaKillEnemies& modifier) {
  std::vector<Ref<Enemy>> living;
  for (const Ref<Enemy>& enemy : enemies->Enemies)
    if (enemy && !enemy->IsDead() && enemy->type != EnemyType::Boss) living.push_back(enemy);
  for (int i = 0; i < modifier.Count && !living.empty(); ++i) {
    const auto drawn = living.begin() + Random::Range(0, static_cast<int>(living.size()));
    InstaKillContext& kill = kills->Create({.Damageable = *drawn, .Delay = modifier.Delay});
    if (modifier.ExplosionParameters.IsValid()) kill.Explosion = modifier.ExplosionParameters;
    living.erase(drawn);
  }
}

// Those that hold up a tower, which are blocks, and those with something in them.
void InstaKillBalloonsConsumer::Consume(const InstaKillBalloons& modifier) {
  for (const Ref<Block>& block : blocks->Blocks)
    if (block && block->IsStatic()) kills->Create({.Damageable = block, .Delay = modifier.Delay});
  for (const Ref<Balloon>& balloon : FindAll<Balloon>())
    delayed->Create({.Delay = modifier.Delay, .Action = [balloon] {
                       if (balloon) balloon->Pop();
                     }});
}

ROOM_SYSTEMS(InstaKillSystem)
ROOM_SERVICES(InstaKillEnemiesConsumer, InstaKillBalloonsConsumer, InstaKillSystemBlocker, InstaKillAttractorSelector)
ROOM_QUEUE(InstaKillQueue, 5)

}  // namespace Talvero::Ottrel::Gameplay
