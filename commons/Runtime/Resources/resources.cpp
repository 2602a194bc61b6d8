/*
 * Looks up resources in the configured list, loads their icons and shortens large amounts for
 * display. Lookups go through Get, which takes the first entry with an id; OnLoaded relies on that
 * to report duplicates.
 */
#include "commons/Runtime/Resources/resources.h"

#include <fmt/core.h>

#include "engine/data/describe.h"
#include "engine/log.h"

namespace Talvero::Commons::inline Resources {

const Resource* ConfigAssetResourceRepository::Get(std::string_view id) const {
  // Disabled resources are found too; only Ids() leaves them out.
  for (const Resource& resource : resources)
    if (resource.Id == id) return &resource;
  return nullptr;
}

std::vector<std::string> ConfigAssetResourceRepository::Ids() const {
  std::vector<std::string> ids;
  for (const Resource& resource : resources)
    if (resource.Enabled) ids.push_back(resource.Id);
  return ids;
}

void ConfigAssetResourceRepository::OnLoaded() {
  // A repeated id leads Get to the earlier entry, so the addresses differ for the later one, which
  // stays unreachable by id.
  for (const Resource& resource : resources)
    if (Get(resource.Id) != &resource) Log::Warning("Do we have a duplicate resource for {}?", resource.Id);
}

std::shared_ptr<Sprite> ResourceIconLoader::LoadSprite(std::string_view resourceId) const {
  if (const Resource* resource = resources->Get(resourceId)) return resource->Icon;
  Log::Error("Trying to load icon for resource {} that doesn't exist.", resourceId);
  return nullptr;
}

std::string FormatCurrencyAmount(int64_t amount) {
  if (amount < 1'000'000) return fmt::format("{}", amount);
  // Rounds half up to hundredths of a million: 1'234'567 gives 123 and prints "1.23M", 1'995'000
  // gives 199 + 1 and prints "2.00M".
  const int64_t hundredths = amount / 10'000 + (amount % 10'000 >= 5'000);
  return fmt::format("{}.{:02}M", hundredths / 100, hundredths % 100);
}

REGISTER(Resource)
REGISTER(ConfigAssetResourceRepository)

}  // namespace Talvero::Commons::inline Resources
