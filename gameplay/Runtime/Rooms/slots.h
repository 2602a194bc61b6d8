// Places in a room that are filled before it is shown: with towers, enemies and a pickup.
#pragma once

#include "game-commons/Runtime/Enemies/enemy-type.h"
#include "game-commons/Runtime/Towers/towers.h"
#include "game-commons/names.h"

namespace Talvero::Ottrel::Gameplay {

// Where something stands that is so high.
struct ISlot {
  virtual ~ISlot() = default;
  virtual Vec2 GetBottom() const = 0;
  virtual float GetHeight() const = 0;
  Vec2 GetCenter() const { return GetBottom() + Vec2(0, GetHeight() / 2); }
  Vec2 GetTop() const { return GetBottom() + Vec2(0, GetHeight()); }
};

class TowerSlot : public Component, public ISlot {
 public:
  std::shared_ptr<TowerSlotsConfiguration> slotsConfiguration;  // how large which tower may be
  Commons::TowerType towerType = Commons::TowerType::Medium;
  bool allowMechanics = true;         // whether something else may take the place of a tower
  bool prioritizedSpawn = false;      // gets its tower before others do
  std::vector<TowerTag> excludeTags;  // of towers that don't belong here

  const TowerSlotConfiguration& SelectedConfiguration() const;  // of its type
  Vec2 GetBottom() const override { return Flat(object->Position()); }
  float GetHeight() const override { return SelectedConfiguration().Size.y; }
  DESCRIBE(TowerSlot, (Component), slotsConfiguration, towerType, allowMechanics, prioritizedSpawn, excludeTags)
};

class EnemySlot : public Component {
 public:
  EnemyType type = EnemyType::Small;
  bool prioritySlot = false;
  static float GetEnemySize(EnemyType type);  // width and height
  Vec2 GetSpawnPosition() const { return Flat(object->Position()) + Vec2(0, GetEnemySize(type) / 2); }
  DESCRIBE(EnemySlot, (Component), type, prioritySlot)
};

class PickupSlot : public Component {
 public:
  DESCRIBE(PickupSlot, (Component))
};

}  // namespace Talvero::Ottrel::Gameplay
