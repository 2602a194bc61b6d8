#include "commons/talvero.h"
#include "engine/data/describe.h"
#include "engine/ui/ui.h"

namespace Talvero::UI {

// Squarer windows have room above and below. Where its parent is at least this high, an element stands here, in place
// of where its Rect says.
class PlaceWhenHigh : public Component {
 public:
  float height = 0;  // of the parent
  Vec2 anchorMin{0.5f, 0.5f}, anchorMax{0.5f, 0.5f}, position{0, 0}, sizeDelta{100, 100};
  float scale = 1;

  void OnCreated() override { Update(); }
  void Update() override {
    const bool isHigh = object->Parent()->Get<Rect>()->Size().y >= height;
    if (std::exchange(standsHere, isHigh) != isHigh) ChangePlaces();
  }
  DESCRIBE(PlaceWhenHigh, (Component), height, anchorMin, anchorMax, position, sizeDelta, scale, standsHere)

 private:
  // The other place is kept here meanwhile.
  void ChangePlaces() {
    Rect& rect = *object->Get<Rect>();
    const std::tuple present(rect.AnchorMin(), rect.AnchorMax(), rect.Position(), rect.SizeDelta());
    rect.SetAnchors(anchorMin, anchorMax);
    rect.SetPosition(position);
    rect.SetSizeDelta(sizeDelta);
    std::tie(anchorMin, anchorMax, position, sizeDelta) = present;
    const float before = object->LocalScale().x;
    object->SetLocalScale(std::exchange(scale, before));
  }

  bool standsHere = false;
};
REGISTER(PlaceWhenHigh)

}  // namespace Talvero::UI
