// The pegs of a board ring. The lower their row, the higher its note: a ball plays a scale on its way down, and one
// that is thrown back up begins anew.
#include "commons/Runtime/Feedback/feedback.h"
#include "engine/data/describe.h"
#include "engine/drawing/render.h"
#include "engine/physics/physics.h"
#include "engine/scene/animation.h"
#include "engine/scene/scene-scope.h"
#include "engine/time.h"

namespace Talvero::Ottrel::Gameplay {

// One row of pegs, all of one note.
class ChimeRow : public Component {
 public:
  Ref<SceneObject> peg;
  std::vector<float> pegs;  // where they stand along the row
  int note = 0;             // semitones above the lowest one
  Color light;

  void OnCreated() override;
  void OnContactBegin(const Contact& contact) override;
  DESCRIBE(ChimeRow, (Component), peg, pegs, note, light)

 private:
  static inline float sounded = -1;  // when any of them did: of many notes at once one hears only noise
};

void ChimeRow::OnCreated() {
  for (const float x : pegs) {
    SceneObject& one = Clone(*peg, object);
    one.SetLocalPosition(Vec2(x, 0));
    for (const char* part : {"Lit", "Glow", "Ring"}) {
      const Ref<SpriteRenderer> lit = one.Child(part)->Get<SpriteRenderer>();
      lit->color = light.WithAlpha(lit->color.a);
    }
  }
}

void ChimeRow::OnContactBegin(const Contact& contact) {
  const float speed = std::abs(glm::dot(contact.relativeVelocity, contact.normal));
  if (speed < 0.5f) return;
  contact.own->object->Get<Animator>()->Play("Hit");
  if (std::abs(Time::Now() - sounded) < 0.045f) return;
  sounded = Time::Now();
  const float pitch = std::exp2(static_cast<float>(note) / 12.0f);
  Ask<IFeedbackController>(*this)->PlayFeedbackCustom(
      "peg_note", std::min(0.35f + speed * 0.09f, 1.0f),
      [pitch](PlayableFeedback& chime) { chime.feedback.pitch = chime.feedback.pitchMax = pitch; });
}

REGISTER(ChimeRow)

}  // namespace Talvero::Ottrel::Gameplay
