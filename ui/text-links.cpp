#include "ui/text-links.h"

#include "engine/data/describe.h"
#include "engine/input.h"

namespace Talvero::UI {

void TextLinks::OnPointerClick(const Pointer& pointer) {
  const SceneObject& text = *object->Parent();
  const Vec2 place = Ui::CanvasOf(*object)->camera->ScreenToWorld(pointer.position);
  const std::string link = text.Get<Text>()->LinkAt(text.ToLocal(Vec3(place, 0)));
  if (!link.empty()) clicked.Raise(link);
}

REGISTER(TextLinks)

}  // namespace Talvero::UI
