#include "ui/text-links.h"

#include "engine/data/describe.h"
#include "engine/input.h"

namespace Talvero::UI {

void TextLinks::OnPointerClick(const Pointer& pointer) {
  const SceneObject& text = *object->Parent();
  const std::string link = text.Get<Text>()->LinkAt(text.Get<Rect>()->FromScreen(pointer.position));
  if (!link.empty()) clicked.Raise(link);
}

REGISTER(TextLinks)

}  // namespace Talvero::UI
