// A body that gets into the sea, the jam, the dark or the wind makes a sound, the louder the heavier and faster it is,
// and a splash where it went in.
#include "commons/Runtime/Feedback/feedback.h"
#include "commons/Runtime/Vfx/vfx.h"
#include "engine/data/describe.h"
#include "engine/drawing/render.h"
#include "engine/physics/physics.h"
#include "engine/scene/scene-scope.h"
#include "engine/time.h"

namespace Talvero::Ottrel::Gameplay {

// On a trigger, or on a drawn shape, which gets one as large as itself.
class EntryFeedback : public Component {
 public:
  FeedbackName feedback;
  EffectName effect;             // at its upper edge; none: nothing is seen
  LayerMask layers = AllLayers;  // of the bodies that count
  void OnCreated() override;
  void OnTriggerEnter(Collider& other) override;
  DESCRIBE(EntryFeedback, (Component), feedback, effect, layers)

 private:
  float last = -INFINITY;  // game time
};

void EntryFeedback::OnCreated() {
  const Ref<ShapeRenderer> shape = object->Get<ShapeRenderer>();
  if (!shape) return;
  const Box bounds = shape->LocalBounds();
  BoxCollider& area = object->Add<BoxCollider>();
  area.SetTrigger(true);
  area.SetSize(bounds.Size());
  area.SetOffset(bounds.Center());
}

void EntryFeedback::OnTriggerEnter(Collider& other) {
  constexpr float BetweenTwo = 0.15f;            // seconds: a tower that slides in is a few splashes, not a hundred
  constexpr float Softest = 0.8f, Hardest = 30;  // kilograms times metres a second
  const Ref<Body> body = other.GetBody();
  if (!body || !layers.Has(other.object->Layer()) || Time::Now() - last < BetweenTwo) return;
  const float force = body->Mass() * glm::length(body->Velocity());
  if (force < Softest) return;
  last = Time::Now();
  const float strength = std::sqrt(Clamp01(force / Hardest));
  Ask<IFeedbackController>(*this)->PlayFeedbackCustom(feedback, std::lerp(0.2f, 1.0f, strength));
  if (effect.empty()) return;
  const Vec2 place(other.object->Position().x, object->Get<Collider>()->Bounds().max.y);
  if (const Ref<PoolableVfx> splash = Ask<VfxPoolManager>(*this)->Show(effect, Vec3(place, -1)))
    splash->object->SetLocalScale(std::lerp(0.6f, 1.3f, strength));
}

REGISTER(EntryFeedback)

}  // namespace Talvero::Ottrel::Gameplay
