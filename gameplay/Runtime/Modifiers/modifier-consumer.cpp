#include "gameplay/Runtime/Modifiers/modifier-consumer.h"

#include "engine/random.h"
#include "game-commons/Runtime/Modifiers/modifiers.h"
#include "gameplay/Runtime/Blocks/fragments.h"
#include "gameplay/Runtime/Enemies/enemy.h"
#include "gameplay/Runtime/Explosions/explosions.h"
#include "gameplay/Runtime/Modifiers/modifier-cache.h"
#include "gameplay/announce.h"

namespace Talvero::Ottrel::Gameplay {

// Whose time has come, whatever it can bear.
struct InstaKillContext {
  Ref<Gameplay::Damageable> Damageable;
  std::optional<ExplosionParameters> Explosion;  // that it goes off with
  float Delay = 0;                               // seconds
};

using InstaKillQueue = ReferenceContextCollectionBase<InstaKillContext>;

class InstaKillSystem final : public GameplaySystemBase {
 public:
  void Update(float deltaTime) override;

 private:
  Needs<InstaKillQueue> kills;
  Needs<IExplosionExecutor> explosions;
};

class ModifierConsumer final : public virtual Service, public IModifierConsumer {
 public:
  void ConsumeModifier(std::shared_ptr<const IModifier> modifier) override;

 private:
  void KillSomeEnemies(const InstaKillEnemies& modifier);
  void PopBalloons(const InstaKillBalloons& modifier);

  Needs<ModifierCache> cache;
  Needs<InstaKillQueue> kills;
  Needs<RoomEnemyContext> enemies;
  Needs<RoomBlockContext> blocks;
};

void InstaKillSystem::Update(float deltaTime) {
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

void ModifierConsumer::ConsumeModifier(std::shared_ptr<const IModifier> modifier) {
  if (const auto* someEnemies = dynamic_cast<const InstaKillEnemies*>(modifier.get())) {
    KillSomeEnemies(*someEnemies);
  } else if (const auto* balloons = dynamic_cast<const InstaKillBalloons*>(modifier.get())) {
    PopBalloons(*balloons);
  } else {
    cache->AddModifier(std::move(modifier));
  }
}

void ModifierConsumer::KillSomeEnemies(const InstaKillEnemies& modifier) {
  std::vector<Ref<Enemy>> living;
  for (const Ref<Enemy>& enemy : enemies->Enemies)
    if (enemy && !enemy->IsDead()) living.push_back(enemy);
  for (int i = 0; i < modifier.Count && !living.empty(); ++i) {
    const auto drawn = living.begin() + Random::Range(0, static_cast<int>(living.size()));
    InstaKillContext& kill = kills->Create({.Damageable = *drawn, .Delay = modifier.Delay});
    if (modifier.ExplosionParameters.IsValid()) kill.Explosion = modifier.ExplosionParameters;
    living.erase(drawn);
  }
}

void ModifierConsumer::PopBalloons(const InstaKillBalloons& modifier) {
  for (const Ref<Block>& block : blocks->Blocks)
    if (block && block->IsStatic()) kills->Create({.Damageable = block, .Delay = modifier.Delay});
}

ROOM_SYSTEMS(InstaKillSystem)
ROOM_SERVICES(ModifierConsumer)
ROOM_QUEUE(InstaKillQueue, 5)

}  // namespace Talvero::Ottrel::Gameplay
