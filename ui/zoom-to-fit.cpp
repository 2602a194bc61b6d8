#include "commons/talvero.h"
#include "engine/data/describe.h"
#include "engine/ui/ui.h"

namespace Talvero::UI {

// Fills its parent, and is drawn larger where that is higher than it needs: in squarer windows. What it holds isn't
// laid out anew, but seen from nearer.
class ZoomToFit : public Component {
 public:
  float height = 0;  // that it needs
  float most = 1.5f;

  void OnCreated() override { Update(); }
  void Update() override {
    const Vec2 room = object->Parent()->Get<Rect>()->Size();
    const float zoom = std::clamp(room.y / height, 1.0f, most);
    if (object->LocalScale().x != zoom) object->SetLocalScale(zoom);
    object->Get<Rect>()->SetSize(room / zoom);
  }
  DESCRIBE(ZoomToFit, (Component), height, most)
};
REGISTER(ZoomToFit)

}  // namespace Talvero::UI
