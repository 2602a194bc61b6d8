#include "commons/talvero.h"
#include "engine/data/describe.h"
#include "engine/drawing/particles.h"
#include "engine/scene/animation.h"

namespace Talvero::UI {

// Plays an animation whenever a particle arrives: the purse shakes for every coin.
class ParticleAttractionReactor : public Component {
 public:
  Ref<Animator> animator;
  std::string triggerName;
  Ref<ParticleSystem> particleAttractor;

  void OnCreated() override {
    if (particleAttractor) particleAttractor->arrived.Add(*this, [this] { animator->Play(triggerName); });
  }
  DESCRIBE(ParticleAttractionReactor, (Component), animator, triggerName, particleAttractor)
};
REGISTER(ParticleAttractionReactor)

}  // namespace Talvero::UI
