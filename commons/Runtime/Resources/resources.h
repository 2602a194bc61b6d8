// Everything countable that a player can own: gold, energy, keys, shards. content/resources tells what there is.
#pragma once

#include "commons/talvero.h"
#include "engine/data/assets.h"
#include "engine/drawing/render.h"

namespace Talvero::Commons::inline Resources {

// A currency has a balance, something not consumable is owned for good, and what is transient is told but never stored.
BOOST_DEFINE_ENUM_CLASS(ResourceType, Currency, NonConsumable, TransientResource)

struct Resource {
  std::string Id, Name, Description;
  ResourceType Type = ResourceType::Currency;
  bool Enabled = true;
  bool Tracked = true;                       // whether analytics hear of its changes
  std::shared_ptr<Sprite> Icon, RewardIcon;  // without the second, rewards show the first
  int64_t MaxAmount = 0;                     // 0: no cap
  int64_t FillRateSeconds = 0;               // for one more, up to the threshold; 0: it doesn't refill
  int64_t ReplenishThreshold = 0;
  int DailyReplenishAmount = 0, DailyReplenishThreshold = 0;
  std::string AnalyticsKey;  // how analytics call it; empty: by its Id
  DESCRIBE(Resource, (), Id, Name, Description, Type, Enabled, Tracked, Icon, RewardIcon, MaxAmount, FillRateSeconds,
           ReplenishThreshold, DailyReplenishAmount, DailyReplenishThreshold, AnalyticsKey)
};

struct IReadOnlyResourceRepository {
  virtual const Resource* Get(std::string_view id) const = 0;  // nullptr when there is none
  virtual const std::vector<Resource>& GetAll() const = 0;
  virtual bool Exists() const = 0;                   // whether they are stored anywhere
  virtual std::vector<std::string> Ids() const = 0;  // of the enabled ones
};

class ConfigAssetResourceRepository : public Settings, public IReadOnlyResourceRepository {
 public:
  std::vector<Resource> resources;
  const Resource* Get(std::string_view id) const override;
  const std::vector<Resource>& GetAll() const override { return resources; }
  bool Exists() const override { return true; }
  std::vector<std::string> Ids() const override;
  void OnLoaded() override;
  DESCRIBE(ConfigAssetResourceRepository, (), resources)
};

class ResourceIconLoader final : public virtual Service {
 public:
  std::shared_ptr<Sprite> LoadSprite(std::string_view resourceId) const;  // nullptr: no such resource

 private:
  Needs<IReadOnlyResourceRepository> resources;
};

struct CommonResourceBindings {
  static void Configure(Builder& builder) { builder.Register<ResourceIconLoader>(); }
};

// Plain digits below a million, then "1.23M".
std::string FormatCurrencyAmount(int64_t amount);

}  // namespace Talvero::Commons::inline Resources
