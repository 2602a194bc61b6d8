// Throws: one in each physics step, the oldest first. What the player throws may come with copies of itself, later, and
// with more heroes fanned out beside it.
#pragma once

#include "gameplay/Runtime/Daraz/loading.h"

namespace Talvero::Ottrel::Gameplay {

// The aims of the heroes beside a throw: up, down, further up ...
Vec2 SplitShotAim(Vec2 aim, int index, float angleStep);

class DarazFireSystem final : public GameplaySystemBase {
 public:
  DarazFireSystem(std::shared_ptr<DarazShootQueue> shots, std::shared_ptr<MultishotQueue> multishots,
                  std::shared_ptr<DarazContext> daraz, std::shared_ptr<DarazGameplaySettings> settings,
                  std::shared_ptr<IDarazCharacterLoader> loader, std::shared_ptr<ICharacterPool> pool,
                  std::shared_ptr<ICharacterCollection> characters, std::shared_ptr<ICharacterProperties> properties,
                  std::shared_ptr<IStatProvider> stats, std::shared_ptr<IParameterProvider> parameters,
                  std::shared_ptr<InFlightCharacterQueue> inFlight, std::shared_ptr<AbilityActivationQueue> activations,
                  std::shared_ptr<IFeedbackController> feedback,
                  std::vector<std::shared_ptr<IGameplayEventListener>> listeners);
  void FixedUpdate(float fixedDeltaTime) override;

 private:
  void Throw(const DarazShootContext& shot, const CharacterConfiguration& configuration);
  Character& HeroFor(const DarazShootContext& shot);  // on the launcher, aimed
  void FireOnSpawn(Character& hero, const CharacterConfiguration& configuration);
  void CheckForMultishot(const Character& hero, Vec2 aim);
  void CheckForSplitShot(const Character& hero, Vec2 aim);

  const std::shared_ptr<DarazShootQueue> shots;
  const std::shared_ptr<MultishotQueue> multishots;
  const std::shared_ptr<DarazContext> daraz;
  const std::shared_ptr<DarazGameplaySettings> settings;
  const std::shared_ptr<IDarazCharacterLoader> loader;
  const std::shared_ptr<ICharacterPool> pool;
  const std::shared_ptr<ICharacterCollection> characters;
  const std::shared_ptr<ICharacterProperties> properties;
  const std::shared_ptr<IStatProvider> stats;
  const std::shared_ptr<IParameterProvider> parameters;
  const std::shared_ptr<InFlightCharacterQueue> inFlight;
  const std::shared_ptr<AbilityActivationQueue> activations;
  const std::shared_ptr<IFeedbackController> feedback;
  const std::vector<std::shared_ptr<IGameplayEventListener>> listeners;
};

// Throws the copies when their time has come.
class MultishotSystem final : public GameplaySystemBase {
 public:
  MultishotSystem(std::shared_ptr<MultishotQueue> multishots, std::shared_ptr<DarazShootQueue> shots,
                  std::shared_ptr<DarazContext> daraz)
      : multishots(std::move(multishots)), shots(std::move(shots)), daraz(std::move(daraz)) {}
  void Update(float deltaTime) override;

 private:
  const std::shared_ptr<MultishotQueue> multishots;
  const std::shared_ptr<DarazShootQueue> shots;
  const std::shared_ptr<DarazContext> daraz;
};

}  // namespace Talvero::Ottrel::Gameplay
