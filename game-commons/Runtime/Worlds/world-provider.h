// The worlds in the order in which they are played. What a player has seen may put another one in the place of a world.
#pragma once

#include "game-commons/Runtime/Worlds/world-configuration.h"
#include "metagame/Runtime/Commons/Features/feature-access.h"

namespace Talvero::Ottrel::Commons::inline Worlds {

class WorldCollection : public Settings {
 public:
  std::vector<WorldConfigurationReference> worlds;
  DESCRIBE(WorldCollection, (), worlds)
};

struct WorldOverride {
  WorldConfigurationReference Override;
  TutorialFlag RequiredFlag;
  DESCRIBE(WorldOverride, (), Override, RequiredFlag)
};
struct WorldOverrides {
  int WorldIndex = 0;
  std::vector<WorldOverride> Overrides;  // the last one whose flag was seen counts
  DESCRIBE(WorldOverrides, (), WorldIndex, Overrides)
};
class WorldOverrideCollection : public Settings {
 public:
  std::vector<WorldOverrides> worldOverrides;
  DESCRIBE(WorldOverrideCollection, (), worldOverrides)
};

class WorldProvider final : public virtual Service {
 public:
  int WorldCount() const { return static_cast<int>(worlds->worlds.size()); }
  const WorldConfigurationReference& GetWorld(int index) const;

 private:
  Needs<FeatureAccessTracker> features;
  Needs<WorldCollection> worlds;
  Needs<WorldOverrideCollection> overrides;
};

struct RootWorldBindings {
  static void Configure(Builder& builder) { builder.Register<WorldProvider>(); }
};

}  // namespace Talvero::Ottrel::Commons::inline Worlds
