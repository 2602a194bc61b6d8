// Shows how the tutorial wants a throw, while it is aimed.
#include "gameplay/Runtime/Ftue/guide-line.h"

#include "gameplay/Runtime/Characters/character-properties.h"
#include "gameplay/Runtime/Daraz/daraz.h"
#include "gameplay/Runtime/Ftue/tutorial.h"
#include "gameplay/announce.h"
#include "gameplay/rendering-stack.h"

namespace Talvero::Ottrel::Gameplay {

class GuideLineSystem final : public GameplaySystemBase {
 public:
  void FixedUpdate(float fixedDeltaTime) override {
    const bool aims = aim->ActiveAim && daraz->LoadedCharacter;
    const auto guided = aims ? tutorial->TryGetGuidedAim(*aim->ActiveAim) : std::nullopt;
    tutorial->ShowStatus(guided ? std::optional(guided->isCorrect) : std::nullopt);
    if (guided)
      Draw(guided->aim);
    else if (line)
      line->SetEnabled(false);
  }

 private:
  // Only as far as the middle of the view: that is enough to aim by.
  void Draw(Vec2 wanted) {
    if (!line) line = &Clone(settings->GuideLineTemplate.Get());
    const Body& hero = *daraz->LoadedCharacter->characterRigidbody;
    const Vec2 gravity = Physics::Gravity() * hero.GravityScale();
    const float step = settings->SimulationDeltaTime, middle = rendering->GameCamera->ViewportToWorld({0.5f, 0.5f}).x;
    const int ticksPerPoint = std::max(RoundToInt(settings->TickDeltaTime / step), 1);
    Vec2 place = hero.Position(), velocity = wanted * properties->GetFiringSpeed();
    points.clear();
    for (int tick = 1; tick <= settings->MaxTickCount && place.x < middle; ++tick) {
      velocity += gravity * step;
      place += velocity * step;
      if (tick % ticksPerPoint == 0) points.push_back(place);
    }
    line->SetEnabled(true);
    line->SetPositions(points, static_cast<int>(points.size()) - 1);
  }

  Needs<Tutorial> tutorial;
  Needs<ActiveAimContext> aim;
  Needs<DarazContext> daraz;
  Needs<DarazGameplaySettings> settings;
  Needs<ICharacterProperties> properties;
  NeedsRef<RenderingStack> rendering;
  Ref<AimLine> line;
  std::vector<Vec2> points;
};

ROOM_SYSTEMS(GuideLineSystem)

}  // namespace Talvero::Ottrel::Gameplay
