// A resource on a screen: its icon, how many, and decorations that only some resources have.
#pragma once

#include "commons/names.h"
#include "commons/talvero.h"
#include "engine/ui/ui.h"

namespace Talvero::Commons::inline Resources {

class ResourceVisual : public Component {
 public:
  ResourceName resourceId;
  DESCRIBE(ResourceVisual, (Component), resourceId)
};

class ResourceView : public Component {
 public:
  Ref<Image> icon;
  Ref<Text> count;
  std::vector<Ref<ResourceVisual>> resourceVisuals;  // hidden at first

  void SetIcon(std::shared_ptr<Sprite> sprite) { icon->sprite = std::move(sprite); }
  void SetCount(int value) { count->text = std::to_string(value); }
  void ToggleResourceVisuals(std::string_view resourceId);  // shows those of this resource, hides the others
  void OnCreated() override { ToggleResourceVisuals(""); }
  DESCRIBE(ResourceView, (Component), icon, count, resourceVisuals)
};

}  // namespace Talvero::Commons::inline Resources
