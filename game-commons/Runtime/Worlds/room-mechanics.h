// Mechanics that some rooms of some worlds have.
#pragma once

#include "commons/Runtime/Engine/config-documents.h"
#include "commons/Runtime/Engine/ranges.h"
#include "game-commons/Runtime/Towers/towers.h"

namespace Talvero::Ottrel::Commons::inline Worlds {

template <class T>
struct RoomMechanicConfiguration {
  IntRange RoomRange;  // from 1, both ends included
  T Configuration;
  bool AllowedInBossSubRooms = false;
  DESCRIBE(RoomMechanicConfiguration, (), RoomRange, Configuration, AllowedInBossSubRooms)
};
template <class T>
struct WorldMechanicConfiguration {
  std::vector<int> WorldNumbers;  // from 1
  std::vector<RoomMechanicConfiguration<T>> Rooms;
  DESCRIBE(WorldMechanicConfiguration, (), WorldNumbers, Rooms)
};
struct IMechanicConfigurationCollection {  // one of any kind of mechanic
  virtual ~IMechanicConfigurationCollection() = default;
  virtual const std::type_info& ConfigurationType() const = 0;
};
template <class T>
class MechanicConfigurationCollection : public ConfigAssetCollection<WorldMechanicConfiguration<T>>,
                                        public IMechanicConfigurationCollection {
 public:
  const std::type_info& ConfigurationType() const override { return typeid(T); }
  DESCRIBE(MechanicConfigurationCollection, (ConfigAssetCollection<WorldMechanicConfiguration<T>>))
};

// Towers that give way to something else.
struct ReplacementMechanicConfiguration {
  IntRange SpawnRange;
  std::vector<AssetReference<SceneObject>> ReplacementMechanics;
  DESCRIBE(ReplacementMechanicConfiguration, (), SpawnRange, ReplacementMechanics)
};
class ReplacementMechanicsConfigurationCollection
    : public MechanicConfigurationCollection<ReplacementMechanicConfiguration> {
 public:
  DESCRIBE(ReplacementMechanicsConfigurationCollection,
           (MechanicConfigurationCollection<ReplacementMechanicConfiguration>))
};

struct ShieldConfiguration {
  IntRange SpawnRange;
  std::vector<TowerType> AllowedTowerTypes;
  std::vector<TowerShieldType> AllowedShieldTypes;
  DESCRIBE(ShieldConfiguration, (), SpawnRange, AllowedTowerTypes, AllowedShieldTypes)
};
class ShieldConfigurationCollection : public MechanicConfigurationCollection<ShieldConfiguration> {
 public:
  DESCRIBE(ShieldConfigurationCollection, (MechanicConfigurationCollection<ShieldConfiguration>))
};

}  // namespace Talvero::Ottrel::Commons::inline Worlds
