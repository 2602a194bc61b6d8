// What the end of a won room does with its score: it is counted, thrown at the room's bar, and taken from it.
#include "engine/random.h"
#include "gameplay/Runtime/Rooms/room-outcome.h"
#include "gameplay/Runtime/Rooms/win-sequence.h"
#include "gameplay/Runtime/Score/UI/room-bar.h"
#include "gameplay/Runtime/Score/UI/score-display.h"
#include "gameplay/Runtime/Score/xp-tiers.h"

namespace Talvero::Ottrel::Gameplay {

class WinSequenceScoreAnimationStep : public WinSequenceStep {
 public:
  DESCRIBE(WinSequenceScoreAnimationStep, (WinSequenceStep))
};
class WinSequenceScoreAnimationExecutor final : public WinSequenceExecutor {
 public:
  void Update(float deltaTime) override { score->CanGenerateScore = false; }
  bool IsComplete() override { return !display->IsVisualising(); }

 private:
  Needs<RoomScoreContext> score;
  Needs<RoomScorePresenter> display;
};

// Some rooms bring what their author wants, whatever was broken.
class WinSequenceForceScoreStep : public WinSequenceStep {
 public:
  float delay = 0;  // seconds to read it
  DESCRIBE(WinSequenceForceScoreStep, (WinSequenceStep), delay)
};
class WinSequenceForceScoreExecutor final : public WinSequenceExecutor {
 public:
  void Update(float deltaTime) override {
    if (!std::exchange(begun, true))
      Force();
    else
      left -= deltaTime;
  }
  bool IsComplete() override { return left <= 0; }

 private:
  void Force() {
    const RoomScoreConfiguration& forced = configuration->ScoreConfiguration();
    if (!forced.ForceScore || !room->IsGameplayRoom()) return;
    const int value = Random::Range(forced.Value.Min, forced.Value.Max + 1);
    (room->Type == RoomType::BossSubRoom ? score->CollectedScore : score->CollectedXpScore) = value;
    display->ShowTotal(value);
    left = step->delay;
  }

  Needs<WinSequenceForceScoreStep> step;
  Needs<IRoomConfiguration> configuration;
  Needs<RoomContext> room;
  Needs<RoomScoreContext> score;
  Needs<RoomScorePresenter> display;
  bool begun = false;
  float left = 0;
};

class WinSequenceScoreToBarStep : public WinSequenceStep {
 public:
  float hitDelay = 0, focusDelay = 0;  // seconds for a hit, and for the one that empties the bar
  DESCRIBE(WinSequenceScoreToBarStep, (WinSequenceStep), hitDelay, focusDelay)
};
class WinSequenceScoreToBarExecutor final : public WinSequenceExecutor {
 public:
  void Update(float deltaTime) override {
    if (!std::exchange(begun, true))
      Hit();
    else
      left -= deltaTime;
  }
  bool IsComplete() override { return left <= 0; }

 private:
  void Hit() {
    if (!bar->view->IsActive() || std::max(score->CollectedScore, score->CollectedXpScore) <= 0) return;
    const bool empties = collector->EmptiesBar();
    display->FlyTo(bar->HitPosition());
    bar->Hit(empties);
    left = empties ? step->focusDelay : step->hitDelay;
  }

  Needs<WinSequenceScoreToBarStep> step;
  Needs<RoomScoreContext> score;
  Needs<RoomScoreCollector> collector;
  Needs<RoomScorePresenter> display;
  Needs<RoomBarPresenter> bar;
  bool begun = false;
  float left = 0;
};

class WinSequenceScoreCollectionStep : public WinSequenceStep {
 public:
  DESCRIBE(WinSequenceScoreCollectionStep, (WinSequenceStep))
};
class WinSequenceScoreCollectionExecutor final : public WinSequenceExecutor {
 public:
  void Update(float deltaTime) override {
    if (std::exchange(begun, true)) return;
    keeper->KeepWonRoom();
    collecting = collector->Collect();
  }
  bool IsComplete() override { return collecting.IsDone(); }

 private:
  Needs<RoomScoreCollector> collector;
  Needs<IWonRoomKeeper> keeper;
  Task<> collecting;
  bool begun = false;
};

WIN_SEQUENCE_STEP(WinSequenceScoreAnimationStep, WinSequenceScoreAnimationExecutor)
WIN_SEQUENCE_STEP(WinSequenceForceScoreStep, WinSequenceForceScoreExecutor)
WIN_SEQUENCE_STEP(WinSequenceScoreToBarStep, WinSequenceScoreToBarExecutor)
WIN_SEQUENCE_STEP(WinSequenceScoreCollectionStep, WinSequenceScoreCollectionExecutor)

}  // namespace Talvero::Ottrel::Gameplay
