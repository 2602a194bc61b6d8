// Places and sizes on a canvas.
#pragma once

#include "commons/talvero.h"
#include "engine/ui.h"

namespace Talvero::Commons {

// Scrolls at once until a child stands at the view's pivot, or as near as the content's ends allow.
void SnapToChild(ScrollView& view, const SceneObject& target);

}  // namespace Talvero::Commons
