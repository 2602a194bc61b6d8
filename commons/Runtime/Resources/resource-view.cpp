/*
 * Switches a view's decorations to match the resource it shows.
 */
#include "commons/Runtime/Resources/resource-view.h"

#include "engine/data/describe.h"

namespace Talvero::Commons::inline Resources {

void ResourceView::ToggleResourceVisuals(std::string_view resourceId) {
  // The empty id hides every visual, even one whose own resourceId is empty and would match.
  for (const Ref<ResourceVisual>& visual : resourceVisuals)
    visual->object->SetActive(!resourceId.empty() && visual->resourceId == resourceId);
}

REGISTER(ResourceVisual)
REGISTER(ResourceView)

}  // namespace Talvero::Commons::inline Resources
