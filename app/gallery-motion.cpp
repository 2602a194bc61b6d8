// What moves on the gallery's pages.
#include "commons/talvero.h"
#include "engine/animation.h"
#include "engine/describe.h"
#include "engine/ui.h"

namespace Talvero {

// Its button plays a state of an animator, which is also the text on its label.
class Mover : public Component {
 public:
  Ref<Animator> animator;
  Ref<Text> label;
  std::string state;
  void OnStart() override {
    label->text = state;
    object->Get<Button>()->clicked.Add(*this, [this] { animator->Trigger(state); });
  }
  DESCRIBE(Mover, (Component), animator, label, state)
};
REGISTER(Mover)

}  // namespace Talvero
