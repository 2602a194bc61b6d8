// Shows where a throw will go while it is aimed, and where the last one went.
#pragma once

#include "gameplay/Runtime/Daraz/loading.h"
#include "gameplay/Runtime/Ftue/guide-line.h"
#include "gameplay/rendering-stack.h"

namespace Talvero::Ottrel::Gameplay {

// Flies the throw ahead, step by step as physics would, until it meets something.
class DynamicAimLineSystem final : public GameplaySystemBase {
 public:
  static constexpr int MostLines = 4;  // the throw and three beside it

  DynamicAimLineSystem(std::shared_ptr<ActiveAimContext> aim, std::shared_ptr<DarazContext> daraz,
                       std::shared_ptr<DarazGameplaySettings> settings,
                       std::shared_ptr<ICharacterProperties> properties, std::shared_ptr<IStatProvider> stats,
                       std::shared_ptr<EnemyTurnQueue> enemyTurn, std::shared_ptr<IGuideLineEvaluator> guide,
                       Ref<RenderingStack> rendering);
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

  const std::shared_ptr<ActiveAimContext> aim;
  const std::shared_ptr<DarazContext> daraz;
  const std::shared_ptr<DarazGameplaySettings> settings;
  const std::shared_ptr<ICharacterProperties> properties;
  const std::shared_ptr<IStatProvider> stats;
  const std::shared_ptr<EnemyTurnQueue> enemyTurn;
  const std::shared_ptr<IGuideLineEvaluator> guide;
  const Ref<RenderingStack> rendering;
  const LayerMask met;  // what can end a flight

  std::array<Flight, MostLines> flights;
  int flightCount = 0;  // of the last physics step
};

// The player feels the band stretch: a tick for every bit of it.
class AimLineFeedbackSystem final : public GameplaySystemBase {
 public:
  AimLineFeedbackSystem(std::shared_ptr<ActiveAimContext> aim, std::shared_ptr<DarazGameplaySettings> settings,
                        std::shared_ptr<IFeedbackController> feedback)
      : aim(std::move(aim)), settings(std::move(settings)), feedback(std::move(feedback)) {}
  void Update(float deltaTime) override;

 private:
  const std::shared_ptr<ActiveAimContext> aim;
  const std::shared_ptr<DarazGameplaySettings> settings;
  const std::shared_ptr<IFeedbackController> feedback;
  float lastPull = 0;
};

// Draws the way of the last hero until the next one is thrown.
class InFlightCharacterTrackingSystem final : public GameplaySystemBase {
 public:
  static constexpr int MostPoints = 100;
  InFlightCharacterTrackingSystem(std::shared_ptr<InFlightCharacterQueue> inFlight,
                                  std::shared_ptr<DarazGameplaySettings> settings)
      : inFlight(std::move(inFlight)), settings(std::move(settings)) {}
  void Initialize() override;
  void Update(float deltaTime) override;

 private:
  const std::shared_ptr<InFlightCharacterQueue> inFlight;
  const std::shared_ptr<DarazGameplaySettings> settings;
  Ref<AimLine> line;
  float tracked = -1;  // when the hero that it follows was thrown
  float timer = 0;
  std::vector<Vec2> points;
};

}  // namespace Talvero::Ottrel::Gameplay
