#include "gameplay/Runtime/Rooms/win-sequence.h"

#include <typeindex>

#include "engine/lists.h"
#include "gameplay/Runtime/Blocks/room-blocks.h"
#include "gameplay/Runtime/Characters/in-flight.h"
#include "gameplay/Runtime/Daraz/aiming.h"
#include "gameplay/Runtime/Rooms/room-outcome.h"
#include "gameplay/Runtime/UI/room-announcement.h"
#include "gameplay/announce.h"
#include "gameplay/rendering-stack.h"

namespace Talvero::Ottrel::Gameplay {

struct WinSequenceStage {
  std::vector<std::shared_ptr<WinSequenceStep>> steps;
  DESCRIBE(WinSequenceStage, (), steps)
};
struct RoomWinSequence {
  std::vector<RoomType> roomTypes;
  std::vector<WinSequenceStage> stages;
  DESCRIBE(RoomWinSequence, (), roomTypes, stages)
};
class WinSequenceSettings : public Settings {
 public:
  std::vector<RoomWinSequence> roomWinSequences;  // the first one for a type of room counts
  DESCRIBE(WinSequenceSettings, (), roomWinSequences)
};

static std::map<std::type_index, const ServiceType*>& Executors() {
  static std::map<std::type_index, const ServiceType*> executors;
  return executors;
}

bool WinSequenceExecutor::Announce(const std::type_info& step, const ServiceType& executor) {
  return Executors().emplace(step, &executor).second;
}

// --- the sequence

void WinSequenceController::ExecuteWinSequence() {
  Scope& room = *Living(scope);
  const Ref<InputHandler> input = room.GetComponent<InputHandler>();
  input->PointerExit.Raise({});
  input->SetEnabled(false);
  // Heroes that still fly can't fire any more: they only land.
  for (InFlightCharacterContext& hero : room.Get<InFlightCharacterQueue>()->Values()) {
    hero.SkillActivated = false;
    hero.SkillActivationCount = std::numeric_limits<int>::max();
  }

  const RoomType type = room.Get<RoomContext>()->Type;
  for (const RoomWinSequence& sequence : room.Get<WinSequenceSettings>()->roomWinSequences) {
    if (!IsIn(type, sequence.roomTypes)) continue;
    for (const WinSequenceStage& stage : sequence.stages) {
      auto& playing = stages.emplace_back();
      for (const auto& step : stage.steps) playing.push_back(ExecutorFor(step));
    }
    return;
  }
  throw std::logic_error("no win sequence is authored for a " + NameOf(type));
}

void WinSequenceController::Update(float deltaTime) {
  if (stages.empty()) return;
  if (stages.front().empty()) return stages.pop_front();
  const Playing now = stages.front().front();
  now.executor->Update(deltaTime);
  if (!now.executor->IsComplete()) return;
  now.executor->Cleanup();
  now.scope->Dispose();
  stages.front().pop_front();
}

WinSequenceController::Playing WinSequenceController::ExecutorFor(const std::shared_ptr<WinSequenceStep>& step) const {
  const WinSequenceStep& kind = *step;
  const ServiceType& service = *Executors().at(typeid(kind));
  const auto stepScope = Scope::Build(Living(scope), [&](Builder& builder) {
    builder.RegisterInstance(step);
    builder.Register(service);
  });
  return {stepScope, stepScope->Find(service.type).As(typeid(WinSequenceExecutor)).Shared<WinSequenceExecutor>()};
}

class RoomWinSequenceExecutionSystem final : public GameplaySystemBase {
 public:
  void Update(float deltaTime) override { winSequence->Update(deltaTime); }

 private:
  Needs<WinSequenceController> winSequence;
};

// --- steps

class WinSequenceDelayStep : public WinSequenceStep {
 public:
  float duration = 0;  // seconds
  DESCRIBE(WinSequenceDelayStep, (WinSequenceStep), duration)
};
class WinSequenceDelayExecutor final : public WinSequenceExecutor {
 public:
  void Update(float deltaTime) override { elapsed += deltaTime; }
  bool IsComplete() override { return elapsed >= step->duration; }

 private:
  Needs<WinSequenceDelayStep> step;
  float elapsed = 0;
};

// What still falls, falls fast: it all counts.
class WinSequenceFastForwardStep : public WinSequenceStep {
 public:
  float duration = 0;                          // seconds of game time, unless everything rests before
  Curve timeScaleCurve = Curve::Linear(0, 1);  // over the duration
  DESCRIBE(WinSequenceFastForwardStep, (WinSequenceStep), duration, timeScaleCurve)
};
class FastForwardDelayExecutor final : public WinSequenceExecutor {
 public:
  void Update(float deltaTime) override {
    constexpr float SlowestScale = 0.1f;  // game time has to go on, or the step would never end
    elapsed += deltaTime;
    ShowEffect(true);
    speed.Set(std::max(SlowestScale, step->timeScaleCurve(Clamp01(elapsed / step->duration))));
  }
  bool IsComplete() override { return elapsed >= step->duration || !blocks->AnyMoves; }
  void Cleanup() override {
    ShowEffect(false);
    speed.Set(1);
  }

 private:
  void ShowEffect(bool on) {
    if (rendering->FastForwardEffect) rendering->FastForwardEffect->SetActive(on);
  }

  Needs<WinSequenceFastForwardStep> step;
  Needs<RoomBlockContext> blocks;
  NeedsRef<RenderingStack> rendering;
  Time::Factor speed;
  float elapsed = 0;
};

// A banner tells how well the room was done.
class WinSequenceAnnouncementStep : public WinSequenceStep {
 public:
  DESCRIBE(WinSequenceAnnouncementStep, (WinSequenceStep))
};
class WinSequenceAnnouncementExecutor final : public WinSequenceExecutor {
 public:
  void Update(float deltaTime) override {
    if (!UsesAttempts(*room, *settings)) return;
    if (IsStrike(*room, *settings, *stats))
      announcements->ShowAnnouncement(RoomAnnouncementType::OneShot, "Strike!");
    else if (stats->TotalDamage <= 0 && stats->ShotsFired == room->NumberOfAttempts)
      announcements->ShowAnnouncement(
          room->NumberOfAttempts == 1 ? RoomAnnouncementType::OneShot : RoomAnnouncementType::TwoShot, "Spare!");
    else
      announcements->ShowAnnouncement(RoomAnnouncementType::RoomEnded, "Nice Try!");
  }

 private:
  Needs<RoomContext> room;
  Needs<RoomStats> stats;
  Needs<GameplaySettings> settings;
  Needs<RoomAnnouncementPresenter> announcements;
};

REGISTER(WinSequenceStep)
REGISTER(WinSequenceStage)
REGISTER(RoomWinSequence)
REGISTER(WinSequenceSettings)
WIN_SEQUENCE_STEP(WinSequenceDelayStep, WinSequenceDelayExecutor)
WIN_SEQUENCE_STEP(WinSequenceFastForwardStep, FastForwardDelayExecutor)
WIN_SEQUENCE_STEP(WinSequenceAnnouncementStep, WinSequenceAnnouncementExecutor)

ROOM_SYSTEMS(RoomWinSequenceExecutionSystem)
ROOM_SERVICES(WinSequenceController)

}  // namespace Talvero::Ottrel::Gameplay
