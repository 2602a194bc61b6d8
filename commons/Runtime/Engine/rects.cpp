#include "commons/Runtime/Engine/rects.h"

namespace Talvero::Commons {

void SnapToChild(ScrollView& view, const SceneObject& target) {
  Ui::LayoutNow();
  const Vec2 away = Flat(view.object->ToLocal(target.Position()));
  SceneObject& content = *view.content->object;
  content.SetLocalPosition(Flat(content.LocalPosition()) -
                           Vec2(view.horizontal ? away.x : 0, view.vertical ? away.y : 0));
  view.SetNormalized(view.Normalized());  // not beyond the ends, and at rest
}

}  // namespace Talvero::Commons
