// The room that is being played.
#pragma once

#include "game-commons/Runtime/Skills/skill-pool.h"
#include "game-commons/Runtime/Terrains/terrains.h"
#include "gameplay/Runtime/Physics/damageable.h"

namespace Talvero::Ottrel::Gameplay {

BOOST_DEFINE_ENUM_CLASS(RoomType, Normal, BossSubRoom, BossRoom, RewardRoom)

struct RoomContext {
  RoomType Type = RoomType::Normal;
  bool IsGameplayRoom() const { return Type != RoomType::RewardRoom; }
  std::optional<SkillPool> RewardRoomPool;
  RoomTerrainReference Terrain;
  Flags<Commons::TerrainType> TerrainType;
  int NumberOfAttempts = 0;
  int CameraFocusIndex = 0;                        // of the terrain's areas
  std::vector<std::string> UsedCharacterIds = {};  // heroes thrown here
};

// The parts of a room's scene that belong to no system.
class PlayArea : public Component {
 public:
  Ref<BoxCollider> levelVisibleBounds;  // goes with the camera
  Ref<SceneObject> darazParent;         // where the launcher stands
  float gravity = 19.62f;               // twice the earth's: what is small falls fast; throws are as much faster

  void OnEnabled() override;
  void OnDisabled() override;
  DESCRIBE(PlayArea, (Component), levelVisibleBounds, darazParent, gravity)

 private:
  Vec2 gravityOutside{0};
};

}  // namespace Talvero::Ottrel::Gameplay
