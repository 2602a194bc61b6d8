#include "gameplay/Runtime/Modifiers/modifier-consumer.h"

#include "engine/random.h"
#include "game-commons/Runtime/Modifiers/modifiers.h"
#include "gameplay/Runtime/Blocks/room-blocks.h"
#include "gameplay/Runtime/Enemies/enemy.h"
#include "gameplay/Runtime/Explosions/explosions.h"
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
};

class ModifierBlockingSystem final : public GameplaySystemBase {
 public:
  void Update(float deltaTime) override;

 private:
  Needs<ConsumeModifiers> pending;
  NeedsAll<IEmissionAttractorSelector> selectors;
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

void ModifierConsumer::ConsumeModifier(std::shared_ptr<const IModifier> modifier) {
  for (const auto& consumer : consumers)
    if (consumer->CanHandleModifier(*modifier)) {
      if (!consumer->ConsumesDestructively()) break;
      pending->Create({std::move(modifier), consumer});
      return;
    }
  cache->AddModifier(std::move(modifier));
}

void ModifierBlockingSystem::Update(float deltaTime) {
  for (const ConsumeModifierContext& context : pending->Values()) {
    const auto selector = std::find_if(selectors.begin(), selectors.end(),
                                       [&](const auto& one) { return one->SelectsFor(*context.Modifier); });
    if (selector != selectors.end()) (*selector)->BlockRelevantSystem();
  }
}

void ConsumeModifiersSystem::Consume(bool ofPhysics) {
  for (ConsumeModifierContext& context : pending->Values()) {
    if (context.Consumer->AffectsPhysics() != ofPhysics) continue;
    context.Consumer->ConsumeModifier(*context.Modifier);
    pending->SafeRemove(context);
  }
}

void InstaKillEnemiesConsumer::Consume(const InstaKillEnemies& modifier) {
  if (modifier.Chance < 1 && Random::Range(0.0f, 1.0f) >= modifier.Chance) return;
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

void InstaKillBalloonsConsumer::Consume(const InstaKillBalloons& modifier) {
  for (const Ref<Block>& block : blocks->Blocks)
    if (block && block->IsStatic()) kills->Create({.Damageable = block, .Delay = modifier.Delay});
}

ROOM_SYSTEMS(ModifierBlockingSystem, ConsumeModifiersSystem, InstaKillSystem)
ROOM_SERVICES(ModifierConsumer, InstaKillEnemiesConsumer, InstaKillBalloonsConsumer, InstaKillSystemBlocker)
ROOM_QUEUE(InstaKillQueue, 5)
ROOM_QUEUE(ConsumeModifiers, 3)

}  // namespace Talvero::Ottrel::Gameplay
