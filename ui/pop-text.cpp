#include "ui/pop-text.h"

#include "engine/data/describe.h"

namespace Talvero::UI {

Task<> PopText::PopAsync(const std::string& text) {
  textField->text = text;
  return animator->PlayAndWait("Pop");
}

void PopTextController::Show(const std::string& text, SceneObject& container, Vec2 localPosition) {
  const Ref<PopText> label = labels.Spawn();
  label->object->SetParent(&container, Keep::Local);
  label->object->SetLocalPosition(localPosition);
  label->object->SetLocalScale(1);
  Pop(text, label);
}

void PopTextController::ShowBeside(const std::string& text, SceneObject& counter) {
  constexpr Vec2 Offset(84, -28);  // it rises
  const Box place = counter.Get<Rect>()->Local();
  Show(text, counter, Vec2(place.max.x, (place.min.y + place.max.y) / 2) + Offset);
}

void PopTextController::Show(const std::string& text, Vec2 worldPosition) {
  const Vec2 pixels = Camera::Main()->WorldToScreen(worldPosition);
  Show(text, *root->OverlayRoot, root->OverlayRoot->Get<Rect>()->FromScreen(pixels));
}

Task<> PopTextController::Pop(std::string text, Ref<PopText> label) {
  co_await label->PopAsync(text);
  labels.Return(label);
}

REGISTER(PopText)

}  // namespace Talvero::UI
