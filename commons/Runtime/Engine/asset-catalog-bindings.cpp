#include "commons/Runtime/Engine/asset-catalog-bindings.h"

#include "commons/Runtime/Engine/asset-loader.h"
#include "commons/Runtime/Engine/scene-loader.h"

namespace Talvero::Commons {

void RootAssetCatalogBindings::Configure(Builder& builder) {
  builder.Register<AddressableAssetLoader>();
  builder.Register<AddressableSceneLoader>();
}

}  // namespace Talvero::Commons
