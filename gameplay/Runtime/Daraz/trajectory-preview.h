// Shows where a throw will go while it is aimed, and where the last one went.
#pragma once

#include "commons/Runtime/Gameplay/gameplay-systems.h"
#include "game-commons/Runtime/Stats/stat-provider.h"
#include "game-commons/layer-constants.h"
#include "gameplay/Runtime/Characters/character-properties.h"
#include "gameplay/Runtime/Daraz/daraz.h"
#include "gameplay/Runtime/Enemies/enemy-turn.h"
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

}  // namespace Talvero::Ottrel::Gameplay
