// Short words that pop up and are gone: "+50".
#pragma once

#include "commons/Runtime/Engine/object-factory.h"
#include "engine/scene/animation.h"
#include "ui/ui-root.h"

namespace Talvero::UI {

class PopText : public Component {
 public:
  Ref<Animator> animator;
  Ref<Text> textField;
  Task<> PopAsync(const std::string& text);  // done when its animation "Pop" is over
  DESCRIBE(PopText, (Component), animator, textField)
};

class PopTextController final : public virtual Service {
 public:
  void Show(const std::string& text, SceneObject& container, Vec2 localPosition);
  void ShowBeside(const std::string& text, SceneObject& counter);  // to the right of it
  void Show(const std::string& text, Vec2 worldPosition);          // at a place in the room, above all overlays

 private:
  Task<> Pop(std::string text, Ref<PopText> label);

  NeedsRef<UiRoot> root;
  Commons::TemplateObjectFactory<PopText> labels{Assets::Component<PopText>("pop-text"), CreateObject("PopTextPool")};
};

}  // namespace Talvero::UI
