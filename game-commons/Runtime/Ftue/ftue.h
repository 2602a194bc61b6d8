// First steps in the game: what a room brings for players who see it for the first time.
#pragma once

#include <functional>

#include "commons/talvero.h"
#include "engine/data/assets.h"
#include "engine/task.h"
#include "game-commons/names.h"

namespace Talvero::Ottrel::Commons::inline Ftue {

// The steps that analytics hear of.
BOOST_DEFINE_ENUM_CLASS(FtueDispatchReason, LevelStarted, EntryPopupShown, EntryPopupClicked, TutorialZonePopupShown,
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
  TutorialFlag popupIgnoreFlag;            // players with this flag see no popup
  AssetReference<SceneObject> introPopup;  // as the room begins
  std::vector<FtueAnalyticsDispatchContext> dispatches;
  DESCRIBE(RoomFtueConfiguration, (), ForcedCharacterIds, popupIgnoreFlag, introPopup, dispatches)
};

// Counts what is reported of a player's first steps. The count goes on in memory and is stored among the preferences
// when something is achieved.
struct IFtueStepProvider {
  virtual int Progress() = 0;  // the number of the present step; the next one follows
  virtual void Commit() = 0;
  virtual void Reset(int step = 1) = 0;  // where the next start of the game goes on
};
class FtueStepProvider final : public virtual Service, public IFtueStepProvider {
 public:
  FtueStepProvider();
  int Progress() override { return current++; }
  void Commit() override { Reset(current); }
  void Reset(int step) override;

 private:
  int current;
};

// What a new player is shown before a run begins.
struct IFtueController {
  virtual bool HasBeenShown() const = 0;
  virtual Task<> ShowFtueAsync() = 0;  // done when he has seen it
};

struct FtueStep {  // news
  int Number = 0;  // below 0: it doesn't count as one
  std::string Description;
};

// Tells the makers how far new players come. Rooms and the menu each know what is worth a report.
struct IFtueAnalyticsHandler {
  using Formatter = std::function<std::string(const std::string& name)>;
  // The formatter completes the step's name. Without one, "{0}" in it becomes the room's number.
  virtual void SendStep(FtueDispatchReason reason, const Formatter& formatter = nullptr) = 0;
};

}  // namespace Talvero::Ottrel::Commons::inline Ftue
