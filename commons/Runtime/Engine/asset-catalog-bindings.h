// Assets and scenes for all services of the application.
#pragma once

#include "commons/talvero.h"
#include "engine/container.h"

namespace Talvero::Commons {

struct RootAssetCatalogBindings {
  static void Configure(Builder& builder);
};

}  // namespace Talvero::Commons
