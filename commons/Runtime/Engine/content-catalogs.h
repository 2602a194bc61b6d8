// Content that comes after the build. A catalogue names files by address, and is itself a file below the folder of its
// feature and version:
//
//   heroes/3/heroes_catalog.json      {"knight": "knight.svg"}
//
// Installed catalogues are copied to the player's data before they are loaded; of several that have an asset, the one
// with the highest version counts. So far the game comes with all it needs: nothing is installed or loaded this way.
#pragma once

#include "commons/talvero.h"
#include "engine/data/assets.h"
#include "engine/data/files.h"

namespace Talvero::Commons {

// Looks through the content that the game came with. Otherwise the first one who asks for some of it waits for that.
class AssetCatalogInitializer final : public virtual Service {
 public:
  Task<> InitializeAsync();
};

struct CatalogInfo {
  std::string Feature;
  int ContentVersion = 0;
  std::string Name;  // ends in "catalog.json"

  bool operator==(const CatalogInfo&) const = default;
  Files::Path In(const Files::Path& base) const { return base / Feature / std::to_string(ContentVersion) / Name; }
};

using ResourceLocator = std::map<std::string, Files::Path, std::less<>>;  // the files of a catalogue by address

struct ICatalogProvider {
  virtual std::vector<CatalogInfo> GetExistingCatalogs() const = 0;        // copied before
  virtual std::vector<CatalogInfo> GetNewlyAvailableCatalogs() const = 0;  // installed, but not yet copied
};
struct ICatalogFetcher {
  virtual void FetchCatalog(const CatalogInfo& info) = 0;  // copies it; fails when it was copied before
  virtual ResourceLocator LoadCatalog(const CatalogInfo& info) = 0;
};

struct NullCatalogProvider final : virtual Service, ICatalogProvider {
  std::vector<CatalogInfo> GetExistingCatalogs() const override { return {}; }
  std::vector<CatalogInfo> GetNewlyAvailableCatalogs() const override { return {}; }
};
struct NullCatalogFetcher final : virtual Service, ICatalogFetcher {
  void FetchCatalog(const CatalogInfo& info) override {}
  ResourceLocator LoadCatalog(const CatalogInfo& info) override { return {}; }
};

// Below both folders they lie under the version of the game: Content/1.0.0/Android.
class InstalledContentCatalogs final : public virtual Service, public ICatalogProvider, public ICatalogFetcher {
 public:
  explicit InstalledContentCatalogs(const Files::Path& installed = Files::Content().parent_path(),
                                    const Files::Path& persistent = Files::Data());

  std::vector<CatalogInfo> GetExistingCatalogs() const override;
  std::vector<CatalogInfo> GetNewlyAvailableCatalogs() const override;
  void FetchCatalog(const CatalogInfo& info) override;
  ResourceLocator LoadCatalog(const CatalogInfo& info) override;

 private:
  const Files::Path installed, persistent;
};

struct LoadedCatalogs final : virtual Service {
  std::vector<std::pair<CatalogInfo, ResourceLocator>> catalogs;
};

class LocationProvider final : public virtual Service {
 public:
  Files::Path GetLocation(std::string_view address) const;  // fails when no loaded catalogue has the asset

 private:
  Needs<LoadedCatalogs> loaded;
};

// Loads the newest copy of what a reference names.
class VersionedAssetLoader final : public virtual Service {
 public:
  template <class T>
  std::shared_ptr<T> Load(const AssetReference<T>& reference) const {
    return std::dynamic_pointer_cast<T>(Assets::LoadFile(locations->GetLocation(reference.address), typeid(T)));
  }

 private:
  Needs<LocationProvider> locations;
};

}  // namespace Talvero::Commons
