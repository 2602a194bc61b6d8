/*
 * Registers the loaders for assets and scenes together with the catalogue services, whose sources
 * are the null ones, so that LocationProvider gets nothing to search from them.
 */
#include "commons/Runtime/Engine/asset-catalog-bindings.h"

#include "commons/Runtime/Engine/asset-loader.h"
#include "commons/Runtime/Engine/content-catalogs.h"
#include "commons/Runtime/Engine/scene-loader.h"
#include "engine/log.h"

namespace Talvero::Commons {

void RootAssetCatalogBindings::Configure(Builder& builder) {
  builder.Register<AddressableAssetLoader>();
  builder.Register<AddressableSceneLoader>();
  builder.Register<AssetCatalogInitializer>();
  builder.Register<LoadedCatalogs>();
  builder.Register<LocationProvider>();
  builder.Register<VersionedAssetLoader>();
  Log::Info("Null catalogue providers are used: no content that came after the build will be available");
  // These two list nothing and load empty catalogues. InstalledContentCatalogs implements both of
  // their interfaces with real files.
  builder.Register<NullCatalogProvider>();
  builder.Register<NullCatalogFetcher>();
}

}  // namespace Talvero::Commons
