// Throws: one in each physics step, the oldest first. What the player throws may come with copies of itself, later, and
// with more heroes fanned out beside it.
#pragma once

#include "gameplay/Runtime/Daraz/loading.h"

namespace Talvero::Ottrel::Gameplay {

// The aims of the heroes beside a throw: up, down, further up ...
Vec2 SplitShotAim(Vec2 aim, int index, float angleStep);

class DarazFireSystem final : public GameplaySystemBase {
 public:
  void FixedUpdate(float fixedDeltaTime) override;

 private:
  void Throw(const DarazShootContext& shot, const CharacterConfiguration& configuration);
  Character& HeroFor(const DarazShootContext& shot);  // on the launcher, aimed
  void FireOnSpawn(Character& hero, const CharacterConfiguration& configuration);
  void CheckForMultishot(const Character& hero, Vec2 aim);
  void CheckForSplitShot(const Character& hero, Vec2 aim);

  Needs<DarazShootQueue> shots;
  Needs<MultishotQueue> multishots;
  Needs<DarazContext> daraz;
  Needs<DarazGameplaySettings> settings;
  Needs<IDarazCharacterLoader> loader;
  Needs<ICharacterPool> pool;
  Needs<ICharacterCollection> characters;
  Needs<ICharacterProperties> properties;
  Needs<IStatProvider> stats;
  Needs<IParameterProvider> parameters;
  Needs<InFlightCharacterQueue> inFlight;
  Needs<AbilityActivationQueue> activations;
  Needs<IFeedbackController> feedback;
  NeedsAll<IGameplayEventListener> listeners;
};

// Throws the copies when their time has come.
class MultishotSystem final : public GameplaySystemBase {
 public:
  void Update(float deltaTime) override;

 private:
  Needs<MultishotQueue> multishots;
  Needs<DarazShootQueue> shots;
  Needs<DarazContext> daraz;
};

}  // namespace Talvero::Ottrel::Gameplay
