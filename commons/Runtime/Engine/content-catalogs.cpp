/*
 * A catalogue goes through a fixed order: GetNewlyAvailableCatalogs finds it, FetchCatalog copies
 * it to the persistent folder, and LoadCatalog reads that copy. LocationProvider then searches
 * whatever stands in LoadedCatalogs. The folders carry the feature and version, so reading and
 * building paths must agree on them.
 */
#include "commons/Runtime/Engine/content-catalogs.h"

#include <boost/lexical_cast.hpp>

#include "engine/application.h"
#include "engine/data/json.h"
#include "engine/log.h"

namespace Talvero::Commons {

Task<> AssetCatalogInitializer::InitializeAsync() {
  // The answer doesn't matter; asking makes Assets look through the content now.
  Assets::Exists("");
  co_return;
}

static Files::Path OfThisVersion(const Files::Path& base) {
  return base / "Content" / Application::Version() / "Android";
}

InstalledContentCatalogs::InstalledContentCatalogs(const Files::Path& installed, const Files::Path& persistent)
    : installed(OfThisVersion(installed)), persistent(OfThisVersion(persistent)) {}

static std::vector<CatalogInfo> ListCatalogs(const Files::Path& base) {
  std::vector<CatalogInfo> catalogs;
  for (const auto& entry : std::filesystem::recursive_directory_iterator(base)) {
    // Read from the end: heroes/3/heroes_catalog.json gives version 3 and feature heroes. A
    // catalogue in a folder that isn't a number makes lexical_cast throw.
    const Files::Path &file = entry.path(), version = file.parent_path(), feature = version.parent_path();
    if (file.string().ends_with("catalog.json"))
      catalogs.push_back({feature.filename(), boost::lexical_cast<int>(version.filename().string()), file.filename()});
  }
  return catalogs;
}

std::vector<CatalogInfo> InstalledContentCatalogs::GetExistingCatalogs() const {
  // The directory iterator throws for a missing folder, and this one may be missing until
  // something has been copied.
  return exists(persistent) ? ListCatalogs(persistent) : std::vector<CatalogInfo>();
}

std::vector<CatalogInfo> InstalledContentCatalogs::GetNewlyAvailableCatalogs() const {
  std::vector<CatalogInfo> catalogs = ListCatalogs(installed);
  std::erase_if(catalogs, [&](const CatalogInfo& info) { return exists(info.In(persistent)); });
  return catalogs;
}

void InstalledContentCatalogs::FetchCatalog(const CatalogInfo& info) {
  const Files::Path copy = info.In(persistent);
  // copy_file makes no folders, and it throws when the copy is already there.
  create_directories(copy.parent_path());
  copy_file(info.In(installed), copy);
}

ResourceLocator InstalledContentCatalogs::LoadCatalog(const CatalogInfo& info) {
  const Json catalog = Json::Parse(Files::Read(info.In(persistent)).value());
  ResourceLocator locator;
  // Only the catalogue was copied. The files it names stay beside the installed one, so knight.svg
  // is looked for in heroes/3 there.
  for (auto& [address, file] : catalog.AsObject()) locator[address] = info.In(installed).parent_path() / file.AsText();
  return locator;
}

Files::Path LocationProvider::GetLocation(std::string_view address) const {
  // Sorted with the highest version first, so begin() is the newest: of versions 2 and 3, 3 is
  // returned.
  std::map<int, std::vector<Files::Path>, std::greater<>> found;  // by version
  for (auto& [info, locator] : loaded->catalogs)
    if (const auto file = locator.find(address); file != locator.end())
      found[info.ContentVersion].push_back(file->second);
  if (found.empty()) throw std::out_of_range(fmt::format("No catalogue has \"{}\"", address));
  // A double in an older version is reported too. The search still succeeds, with the first one in
  // the order of loading.
  if (std::ranges::any_of(found, [](auto& version) { return version.second.size() > 1; }))
    Log::Error("Multiple locations with the same asset and version. Check the group settings for object with guid {}",
               address);
  return found.begin()->second.front();
}

}  // namespace Talvero::Commons
