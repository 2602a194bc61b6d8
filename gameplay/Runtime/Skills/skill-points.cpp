#include "gameplay/Runtime/Skills/skill-points.h"

#include "game-commons/Runtime/Runs/active-run.h"
#include "gameplay/Runtime/Abilities/abilities.h"
#include "gameplay/Runtime/Rooms/win-sequence.h"
#include "gameplay/Runtime/Skills/UI/skill-selection-screen.h"
#include "gameplay/Runtime/UI/hud.h"
#include "gameplay/Runtime/UI/room-announcement.h"
#include "gameplay/announce.h"
#include "ui/ui-factory.h"

namespace Talvero::Ottrel::Gameplay {

// Added when a tier is full. Nothing adds one so far: the bar itself asks for the skill.
struct XpBarFilledContext {};
using XpBarFills = ReferenceContextCollectionBase<XpBarFilledContext>;

class XpVisualSettings : public Settings {
 public:
  float skillSelectionDelay = 1;  // seconds until the first skills are offered
  DESCRIBE(XpVisualSettings, (), skillSelectionDelay)
};

// Opens the cards of a pool.
class SkillOffers final : public virtual Service {
 public:
  // False, and logged, when there is nothing to offer.
  Task<bool> TrySelect(SkillPool pool, int count) {
    try {
      if (!lastLeft.IsDone()) co_await lastLeft;  // or new cards would cover the one that was just taken
      const auto screen = ui->CreateOverlay<SkillSelectionScreenPresenter>(SkillSelectionContext{pool, count});
      lastLeft = screen->WaitForCloseAsync();
      co_await screen->WaitForClose();
      co_return true;
    } catch (const std::exception& error) {
      Log::Error("Error consuming skill point from pool {}: {}", NameOf(pool), error.what());
      co_return false;
    }
  }

 private:
  Needs<UiFactory> ui;
  Task<> lastLeft;  // done when no screen is still leaving
};

// Lets the player spend what the run brings along as soon as he has seen the room, what a room gives that has no fight,
// and new ones as they come.
class SkillPointConsumptionSystem final : public GameplaySystemBase {
 public:
  GameplayTaskPtr OnGameplayStart() override {
    if (room->IsGameplayRoom() && run->SkillPoints.empty()) return nullptr;
    return std::make_shared<SequentialGameplayTask>(GameplayTasks{
        std::make_shared<DelayGameplayTask>(settings->skillSelectionDelay),
        std::make_shared<AsyncGameplayTask>([this] { return room->IsGameplayRoom() ? SpendStored() : TakeGift(); })});
  }

  void Update(float deltaTime) override {
    points->RemoveAll([](const auto& point) { return point.State == ConsumptionState::Consumed; });
    if (points->Any() && points->First()->State == ConsumptionState::Pending) ConsumeFirst();
  }

 private:
  // What can't be spent stays for a later room.
  Task<> SpendStored() {
    std::vector<SkillPoint>& stored = run->SkillPoints;
    for (size_t next = 0; next < stored.size();) {
      choices->Count = static_cast<int>(stored.size() - next);
      if (co_await offers->TrySelect(stored[next].Pool, stored[next].Count))
        stored.erase(stored.begin() + next);
      else
        ++next;
    }
    choices->Count = 0;
  }

  Task<> TakeGift() {
    hud->RequestedVisibility = false;
    choices->Count = 1;
    co_await offers->TrySelect(room->RewardRoomPool.value(), 1);
    choices->Count = 0;
  }

  // The first in the queue, which stays there meanwhile.
  Task<> ConsumeFirst() {
    points->First()->State = ConsumptionState::Consuming;
    announcements->MakeRoom();
    const SkillPool pool = points->First()->Pool;
    std::vector<SkillPoint>& stored = run->SkillPoints;
    const auto entry =
        std::ranges::find_if(stored, [&](const SkillPoint& point) { return point.Pool == pool && point.Count > 0; });
    const auto index = entry - stored.begin();
    if (entry == stored.end())
      Log::Error("Error consuming skill point from pool {}: the run has none", NameOf(pool));
    else if (co_await offers->TrySelect(pool, 1) && --stored[index].Count == 0)
      stored.erase(stored.begin() + index);
    points->First()->State = ConsumptionState::Consumed;
  }

  Needs<ActiveRun> run;
  Needs<RoomContext> room;
  Needs<XpVisualSettings> settings;
  Needs<SkillPointConsumes> points;
  Needs<ActiveSkillChoices> choices;
  Needs<HudVisibilityContext> hud;
  Needs<SkillOffers> offers;
  Lazy<RoomAnnouncementPresenter> announcements;
};

// A won room may bring skill points of its own. The next room waits until they are spent, and until what the skills set
// off is over.
class WinSequenceSkillAllocationStep : public WinSequenceStep {
 public:
  DESCRIBE(WinSequenceSkillAllocationStep, (WinSequenceStep))
};
class WinSequenceSkillAllocationExecutor final : public WinSequenceExecutor {
 public:
  void Update(float deltaTime) override {
    if (std::exchange(distributed, true)) return;
    const auto* range = dynamic_cast<const RoomRangeConfiguration*>(room.get());
    if (!range) return;
    hud->IsCovered = true;  // the room is over
    for (const SkillPool pool : range->skillPointAllocations) {
      run->SkillPoints.push_back({pool, 1});
      points->Create({.Pool = pool});
    }
  }
  bool IsComplete() override { return distributed && !points->Any() && !executions->Any(); }

 private:
  Needs<IRoomConfiguration> room;
  Needs<ActiveRun> run;
  Needs<HudVisibilityContext> hud;
  Needs<SkillPointConsumes> points;
  Needs<AbilityExecutionQueue> executions;
  bool distributed = false;
};

REGISTER(XpVisualSettings)
WIN_SEQUENCE_STEP(WinSequenceSkillAllocationStep, WinSequenceSkillAllocationExecutor)

ROOM_SYSTEMS(SkillPointConsumptionSystem)
ROOM_SERVICES(SkillOffers)
ROOM_CONTEXTS(ActiveSkillChoices)
ROOM_QUEUE(SkillPointConsumes, 4)
ROOM_QUEUE(XpBarFills, 6)

}  // namespace Talvero::Ottrel::Gameplay
