// What every scene registers in which something is won or bought: the menu, the rooms, the gallery. A scene adds its
// own IMainMenuInfoProvider, and the template "purse-bar" to its canvas.
#pragma once

#include "commons/talvero.h"
#include "engine/container.h"

namespace Talvero::Metagame {

struct SceneBindings {
  static void Configure(Builder& builder);
};

}  // namespace Talvero::Metagame
