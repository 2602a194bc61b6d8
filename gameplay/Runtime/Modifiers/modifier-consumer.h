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
  void Update(float deltaTime) override;

 private:
  Needs<InstaKillQueue> kills;
  Needs<IExplosionExecutor> explosions;
};

struct IModifierConsumer {
  virtual void ConsumeModifier(std::shared_ptr<const IModifier> modifier) = 0;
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

}  // namespace Talvero::Ottrel::Gameplay
