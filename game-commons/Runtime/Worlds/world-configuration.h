// A world: its rooms in order, and what is special about playing there.
#pragma once

#include "engine/data/curve.h"
#include "engine/sound/sound.h"
#include "game-commons/Runtime/Gameplay/gameplay-settings.h"
#include "game-commons/Runtime/Rooms/room-configuration.h"
#include "game-commons/names.h"

namespace Talvero::Ottrel::Commons::inline Worlds {

// Noted as seen when a room is won.
struct RoomFtueFlags {
  int RoomNumber = 0;  // from 1; -1: the last one
  TutorialFlag Flag;
  DESCRIBE(RoomFtueFlags, (), RoomNumber, Flag)
};

// Offers that come in a fixed order, before chance decides.
struct CuratedSkillDraw {
  std::vector<SkillName> SkillIds;
  SkillName RecommendedSkill;
  DESCRIBE(CuratedSkillDraw, (), SkillIds, RecommendedSkill)
};
struct CuratedWorldSkills {
  SkillPool Pool = SkillPool::Xp;
  std::vector<CuratedSkillDraw> Draws;
  DESCRIBE(CuratedWorldSkills, (), Pool, Draws)
};

// A stat modifier whose value follows the room's number.
struct StatAdjustmentCurve {
  StatName statId;
  StatModifierOperation operation = StatModifierOperation::Additive;
  Curve adjustmentCurve;
  DESCRIBE(StatAdjustmentCurve, (), statId, operation, adjustmentCurve)
};

class WorldConfiguration : public Settings {
 public:
  Flags<Theme> theme;
  std::vector<AssetReference<SceneObject>> backgrounds;
  AssetReference<SceneObject> bossBackground, healBackground, specialBackground;  // none: those of all worlds
  std::vector<AssetReference<SceneObject>> enemies;  // who lives there; none: those that live everywhere
  std::shared_ptr<Sound> tune;                       // none: the one for runs everywhere
  std::vector<std::shared_ptr<IRoomConfiguration>> rooms;
  WorldPoolWeights poolWeights;
  std::string displayName;
  std::vector<HeroName> forcedRoster;  // heroes of every run; none: the player chooses
  int starterPoints = 1;
  std::vector<StatAdjustmentCurve> statAdjustments;
  SkillPool destructionSkillPool = SkillPool::Xp;
  Curve recommendedAttackPowerCurve;
  std::vector<RoomFtueFlags> ftueFlags;
  Commons::ReviveConfiguration reviveConfiguration;
  std::vector<CuratedWorldSkills> curatedSkills;
  AssetReference<Sprite> mainMenuMechanicGraphic;
  AssetReference<SceneObject> mainMenuBackgroundGraphic;  // behind the menu
  AssetReference<SceneObject> way;  // through its rooms, seen between two of them; none: plain paint
  std::vector<FtueAnalyticsDispatchContext> ftueDispatches;

  int RoomCount() const;        // a range counts all its rooms
  int VisualRoomCount() const;  // without rooms that only give something
  DESCRIBE(WorldConfiguration, (), theme, backgrounds, bossBackground, healBackground, specialBackground, enemies, tune,
           rooms, poolWeights, displayName, forcedRoster, starterPoints, statAdjustments, destructionSkillPool,
           recommendedAttackPowerCurve, ftueFlags, reviveConfiguration, curatedSkills, mainMenuMechanicGraphic,
           mainMenuBackgroundGraphic, way, ftueDispatches)
};
using WorldConfigurationReference = AssetReference<WorldConfiguration>;

class WorldRewardConfiguration : public Object {
 public:
  float failGoldMultiplier = 0.2f, winGoldMultiplier = 0.25f;
  std::vector<ResourceReward> winResources;
  DESCRIBE(WorldRewardConfiguration, (), failGoldMultiplier, winGoldMultiplier, winResources)
};
class WorldRewardConfigurations : public Settings {
 public:
  std::map<int, WorldRewardConfiguration> overrideConfigurations;  // by the world's index
  WorldRewardConfiguration defaultConfiguration;
  const WorldRewardConfiguration& GetRewards(int worldIndex) const;
  DESCRIBE(WorldRewardConfigurations, (), overrideConfigurations, defaultConfiguration)
};

}  // namespace Talvero::Ottrel::Commons::inline Worlds
