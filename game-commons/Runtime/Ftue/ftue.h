// First steps in the game: what a room brings for players who see it for the first time.
#pragma once

#include "commons/talvero.h"
#include "engine/assets.h"
#include "game-commons/names.h"

namespace Talvero::Ottrel::Commons::inline Ftue {

// The steps that analytics hear of.
enum class FtueDispatchReason {
  LevelStarted,
  EntryPopupShown,
  EntryPopupClicked,
  TutorialZonePopupShown,
  TutorialZonePopupClicked,
  LevelFinished,
  SkillsPresented,
  SkillSelected,
  BossPlinkoEntered,
  AttackScreenShown,
  EnemyAttack,
  RoomLost,
  RewardClaimed,
  ForceOpenShown,
  ForceOpenClick,
  ForceOpenCollect,
  FeatureUnlocked,
  TalentCollected,
  HeroCollected,
  RouletteSpun,
  RunEnded
};
BOOST_DESCRIBE_ENUM(FtueDispatchReason, LevelStarted, EntryPopupShown, EntryPopupClicked, TutorialZonePopupShown,
                    TutorialZonePopupClicked, LevelFinished, SkillsPresented, SkillSelected, BossPlinkoEntered,
                    AttackScreenShown, EnemyAttack, RoomLost, RewardClaimed, ForceOpenShown, ForceOpenClick,
                    ForceOpenCollect, FeatureUnlocked, TalentCollected, HeroCollected, RouletteSpun, RunEnded)
struct FtueAnalyticsDispatchContext {
  FtueDispatchReason reason = FtueDispatchReason::LevelStarted;
  std::string description;  // what the step is called there
  DESCRIBE(FtueAnalyticsDispatchContext, (), reason, description)
};

struct RoomFtueConfiguration {
  std::vector<HeroName> ForcedCharacterIds;
  std::string popupIgnoreFlag;             // whoever has seen this, needs no popup
  AssetReference<SceneObject> introPopup;  // as the room begins
  std::vector<FtueAnalyticsDispatchContext> dispatches;
  DESCRIBE(RoomFtueConfiguration, (), ForcedCharacterIds, popupIgnoreFlag, introPopup, dispatches)
};

// The step that the player has reached; stored among the preferences.
struct IFtueStepProvider {
  virtual void Reset(int step = 1) = 0;
};
class FtueStepProvider final : public virtual Service, public IFtueStepProvider {
 public:
  void Reset(int step) override;
};

}  // namespace Talvero::Ottrel::Commons::inline Ftue
