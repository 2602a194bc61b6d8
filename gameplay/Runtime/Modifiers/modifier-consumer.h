// How modifiers come into a room. Most hold until its end; some do one thing and are gone.
#pragma once

#include "commons/Runtime/Gameplay/gameplay-systems.h"
#include "commons/Runtime/Utilities/Contexts/contexts.h"
#include "gameplay/Runtime/Blocks/fragments.h"
#include "gameplay/Runtime/Explosions/explosions.h"
#include "gameplay/Runtime/Modifiers/modifier-cache.h"
#include "gameplay/Runtime/Rooms/room-context.h"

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
  InstaKillSystem(std::shared_ptr<InstaKillQueue> kills, std::shared_ptr<IExplosionExecutor> explosions)
      : kills(std::move(kills)), explosions(std::move(explosions)) {}
  void Update(float deltaTime) override;

 private:
  const std::shared_ptr<InstaKillQueue> kills;
  const std::shared_ptr<IExplosionExecutor> explosions;
};

struct IModifierConsumer {
  virtual void ConsumeModifier(std::shared_ptr<const IModifier> modifier) = 0;
};
class ModifierConsumer final : public virtual Service, public IModifierConsumer {
 public:
  ModifierConsumer(std::shared_ptr<ModifierCache> cache, std::shared_ptr<InstaKillQueue> kills,
                   std::shared_ptr<RoomEnemyContext> enemies, std::shared_ptr<RoomBlockContext> blocks)
      : cache(std::move(cache)), kills(std::move(kills)), enemies(std::move(enemies)), blocks(std::move(blocks)) {}
  void ConsumeModifier(std::shared_ptr<const IModifier> modifier) override;

 private:
  void KillSomeEnemies(const InstaKillEnemies& modifier);
  void PopBalloons(const InstaKillBalloons& modifier);

  const std::shared_ptr<ModifierCache> cache;
  const std::shared_ptr<InstaKillQueue> kills;
  const std::shared_ptr<RoomEnemyContext> enemies;
  const std::shared_ptr<RoomBlockContext> blocks;
};

}  // namespace Talvero::Ottrel::Gameplay
