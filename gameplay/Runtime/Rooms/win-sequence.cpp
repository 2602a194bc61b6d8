#include "gameplay/Runtime/Rooms/win-sequence.h"

#include <typeindex>

#include "commons/Runtime/Utilities/glance.h"
#include "engine/lists.h"
#include "game-commons/Runtime/Rooms/room-stats.h"
#include "gameplay/Runtime/Blocks/room-blocks.h"
#include "gameplay/Runtime/Camera/close-up.h"
#include "gameplay/Runtime/Characters/in-flight.h"
#include "gameplay/Runtime/Daraz/aiming.h"
#include "gameplay/Runtime/Rewards/earned-resources.h"
#include "gameplay/Runtime/Rewards/room-rewards.h"
#include "gameplay/Runtime/Rooms/room-outcome.h"
#include "gameplay/Runtime/UI/room-announcement.h"
#include "gameplay/announce.h"
#include "gameplay/rendering-stack.h"

namespace Talvero::Ottrel::Gameplay {

struct RoomWinSequence {
  std::vector<RoomType> roomTypes;
  std::vector<std::shared_ptr<WinSequenceStep>> steps;
  DESCRIBE(RoomWinSequence, (), roomTypes, steps)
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
    steps.assign(sequence.steps.begin(), sequence.steps.end());
    return;
  }
  throw std::logic_error("no win sequence is authored for a " + NameOf(type));
}

bool WinSequenceController::MayBeginNext() const {
  return !steps.empty() && std::ranges::all_of(playing, [](auto& one) { return one.step->beside; });
}

// Whether one has begun that doesn't keep the one after it waiting.
bool WinSequenceController::BeginNext() {
  if (!MayBeginNext()) return false;
  const auto step = steps.front();
  steps.pop_front();
  playing.push_back(Begin(step));
  return step->beside;
}

// Steps that take no time take no frame, either.
void WinSequenceController::Update(float deltaTime) {
  bool mayGoOn = BeginNext(), hasEnded = Advance(deltaTime, Input::Tapped());
  while (mayGoOn || hasEnded) {
    mayGoOn = BeginNext();
    hasEnded = Advance(0, false);
  }
}

// Whether any step is over.
bool WinSequenceController::Advance(float deltaTime, bool isTapped) {
  const size_t before = playing.size();
  for (auto one = playing.begin(); one != playing.end();) {
    const Playing now = *one;
    if (isTapped) now.executor->Hurry();
    now.executor->Update(deltaTime);
    if (!now.executor->IsComplete()) {
      ++one;
      continue;
    }
    now.executor->Cleanup();
    one = playing.erase(one);
    now.scope->Dispose();
  }
  return playing.size() < before;
}

WinSequenceController::Playing WinSequenceController::Begin(const std::shared_ptr<WinSequenceStep>& step) {
  const WinSequenceStep& kind = *step;
  const ServiceType& service = *Executors().at(typeid(kind));
  const auto stepScope = Scope::Build(Living(scope), [&](Builder& builder) {
    builder.RegisterInstance(step);
    builder.Register(service);
  });
  return {step, stepScope, stepScope->Find(service.type).As(typeid(WinSequenceExecutor)).Shared<WinSequenceExecutor>()};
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
  bool IsComplete() override { return glance.IsOver(); }

 private:
  Needs<WinSequenceDelayStep> step;
  Glance glance{step->duration};
};

// What still falls, falls fast. It all counts, so a tap doesn't end it: it falls even faster.
class WinSequenceFastForwardStep : public WinSequenceStep {
 public:
  float duration = 0;                          // seconds of game time, unless everything rests before
  Curve timeScaleCurve = Curve::Linear(1, 3);  // over the duration
  DESCRIBE(WinSequenceFastForwardStep, (WinSequenceStep), duration, timeScaleCurve)
};
class FastForwardDelayExecutor final : public WinSequenceExecutor {
 public:
  void Update(float deltaTime) override {
    constexpr float SlowestScale = 0.1f;  // game time has to go on, or the step would never end
    elapsed += deltaTime;
    ShowEffect(true);
    speed.Set(hurry * std::max(SlowestScale, step->timeScaleCurve(Clamp01(elapsed / step->duration))));
  }
  bool IsComplete() override { return elapsed >= step->duration || !blocks->AnyMoves; }
  void Hurry() override { hurry = 2; }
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
  float elapsed = 0, hurry = 1;
};

// Says how well it was done, once the last one has burst.
class WinSequenceAnnouncementStep : public WinSequenceStep {
 public:
  DESCRIBE(WinSequenceAnnouncementStep, (WinSequenceStep))
};
class WinSequenceAnnouncementExecutor final : public WinSequenceExecutor {
 public:
  void Update(float deltaTime) override {
    if (!closeUp->IsShowing()) Announce();
  }
  bool IsComplete() override { return !closeUp->IsShowing(); }

 private:
  void Announce() {
    if (!UsesAttempts(*room, *settings)) return;
    const int attemptsLeft = room->NumberOfAttempts - stats->ShotsFired;
    if (stats->TotalDamage > 0 || attemptsLeft < 0) {
      announcements->ShowAnnouncement(RoomAnnouncementType::RoomEnded, "Nice Try!");
    } else if (attemptsLeft == 0) {
      announcements->ShowAnnouncement(
          room->NumberOfAttempts == 1 ? RoomAnnouncementType::OneShot : RoomAnnouncementType::TwoShot, "Spare!");
    } else {
      announcements->ShowAnnouncement(RoomAnnouncementType::OneShot, "Strike!");
      for (const ResourceAmount& reward : rewards->roomRewards) accumulator->Update(reward);
    }
  }

  Needs<RoomContext> room;
  Needs<RoomStats> stats;
  Needs<GameplaySettings> settings;
  Needs<RewardConfigurations> rewards;
  Needs<ResourceAccumulator> accumulator;
  Needs<RoomAnnouncementPresenter> announcements;
  Needs<CloseUp> closeUp;
};

REGISTER(WinSequenceStep)
REGISTER(RoomWinSequence)
REGISTER(WinSequenceSettings)
WIN_SEQUENCE_STEP(WinSequenceDelayStep, WinSequenceDelayExecutor)
WIN_SEQUENCE_STEP(WinSequenceFastForwardStep, FastForwardDelayExecutor)
WIN_SEQUENCE_STEP(WinSequenceAnnouncementStep, WinSequenceAnnouncementExecutor)

ROOM_SYSTEMS(RoomWinSequenceExecutionSystem)
ROOM_SERVICES(WinSequenceController)

}  // namespace Talvero::Ottrel::Gameplay
