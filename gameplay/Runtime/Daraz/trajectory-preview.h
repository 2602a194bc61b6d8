// Shows where a throw will go while it is aimed, and where the last one went.
#pragma once

#include "game-commons/layer-constants.h"
#include "gameplay/Runtime/Daraz/loading.h"
#include "gameplay/Runtime/Ftue/guide-line.h"
#include "gameplay/rendering-stack.h"

namespace Talvero::Ottrel::Gameplay {

// Flies the throw ahead, step by step as physics would, until it meets something.
class DynamicAimLineSystem final : public GameplaySystemBase {
 public:
  static constexpr int MostLines = 4;  // the throw and three beside it

  void FixedUpdate(float fixedDeltaTime) override;
  void Update(float deltaTime) override;

 private:
  struct Flight {
    Vec2 aim{0};
    std::vector<Vec2> points;
    int end = 0;  // the point where it meets something
    Ref<AimLine> line;
  };
  void Simulate(Flight& flight, Vec2 aim);
  bool Passes(const Character& hero, Vec2 position, Vec2& velocity);  // false: something is in the way
  void Draw(Flight& flight, bool isMain);

  Needs<ActiveAimContext> aim;
  Needs<DarazContext> daraz;
  Needs<DarazGameplaySettings> settings;
  Needs<ICharacterProperties> properties;
  Needs<IStatProvider> stats;
  Needs<EnemyTurnQueue> enemyTurn;
  Needs<IGuideLineEvaluator> guide;
  NeedsRef<RenderingStack> rendering;
  const LayerMask met = LayerConstants::AimLineColliderMask();  // what can end a flight

  std::array<Flight, MostLines> flights;
  int flightCount = 0;  // of the last physics step
};

// The player feels the band stretch: a tick for every bit of it.
class AimLineFeedbackSystem final : public GameplaySystemBase {
 public:
  void Update(float deltaTime) override;

 private:
  Needs<ActiveAimContext> aim;
  Needs<DarazGameplaySettings> settings;
  Needs<IFeedbackController> feedback;
  float lastPull = 0;
};

// Draws the way of the last hero until the next one is thrown.
class InFlightCharacterTrackingSystem final : public GameplaySystemBase {
 public:
  static constexpr int MostPoints = 100;
  void Initialize() override;
  void Update(float deltaTime) override;

 private:
  Needs<InFlightCharacterQueue> inFlight;
  Needs<DarazGameplaySettings> settings;
  Ref<AimLine> line;
  float tracked = -1;  // when the hero that it follows was thrown
  float timer = 0;
  std::vector<Vec2> points;
};

}  // namespace Talvero::Ottrel::Gameplay
