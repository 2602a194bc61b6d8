// Groups of blocks that rooms are filled with.
#pragma once

#include "commons/talvero.h"
#include "engine/container.h"
#include "engine/data/assets.h"
#include "game-commons/Runtime/Blocks/block.h"
#include "game-commons/names.h"

namespace Talvero::Ottrel::Commons::inline Towers {

BOOST_DEFINE_ENUM_CLASS(TowerType, XSmall, Small, Medium, Large, XLarge, Floater, Boss, LForm, Tutorial)
BOOST_DEFINE_ENUM_CLASS(TowerShieldType, Physical, Bubble)

// The root of a tower template. TowerCollection repeats what rooms choose by, so that they needn't load them all.
class Tower : public Component {
 public:
  Commons::TowerType TowerType = Commons::TowerType::Medium;
  std::vector<TowerTag> tags;
  int difficulty = 3;

  const std::vector<Ref<IBlock>>& Blocks() const { return blocks; }
  void ToggleRenderers(bool enable);  // whether it is seen, with all that is in it
  void OnCreated() override;
  DESCRIBE(Tower, (Component), TowerType, tags, difficulty)

 private:
  std::vector<Ref<IBlock>> blocks;
};
using RoomTowerReference = AssetReference<Tower>;

struct TowerMetadata {
  std::string Name;
  TowerType Type = TowerType::Medium;
  int Difficulty = 3;
  std::vector<TowerTag> Tags;
  RoomTowerReference Template;
  DESCRIBE(TowerMetadata, (), Name, Type, Difficulty, Tags, Template)
};

class TowerCollection : public Settings {
 public:
  std::vector<TowerMetadata> towers;
  std::vector<std::string> predefinedTags;
  std::vector<const TowerMetadata*> GetTowersForType(TowerType type) const;
  DESCRIBE(TowerCollection, (), towers, predefinedTags)
};

// The place that a tower of each size takes.
struct TowerSlotConfiguration {
  TowerType Type = TowerType::Medium;
  float BaseWidth = 0;
  Vec2 Size{0};
  DESCRIBE(TowerSlotConfiguration, (), Type, BaseWidth, Size)
};
class TowerSlotsConfiguration : public Settings {
 public:
  std::vector<TowerSlotConfiguration> towerSlots;
  DESCRIBE(TowerSlotsConfiguration, (), towerSlots)
};

}  // namespace Talvero::Ottrel::Commons::inline Towers
