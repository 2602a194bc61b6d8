// What happens between the win of a room and the next one: authored steps for each type of room, played one after the
// other, or some side by side. A tap hurries what the player only looks at. A step is a record, and whoever plays it a
// class that is made for it:
//
//   class WinSequenceDelayExecutor final : public WinSequenceExecutor {
//     bool IsComplete() override { return glance.IsOver(); }
//     Needs<WinSequenceDelayStep> step;
//     Glance glance{step->duration};
//   };
//   WIN_SEQUENCE_STEP(WinSequenceDelayStep, WinSequenceDelayExecutor)
#pragma once

#include <deque>
#include <list>

#include "engine/container.h"
#include "engine/data/assets.h"
#include "engine/data/describe.h"
#include "gameplay/Runtime/Rooms/room-context.h"

namespace Talvero::Ottrel::Gameplay {

class WinSequenceStep : public Object {
 public:
  bool beside = false;  // the next step doesn't wait for this one
  DESCRIBE(WinSequenceStep, (), beside)
};

class WinSequenceExecutor : public virtual Service {
 public:
  virtual void Update(float deltaTime) {}  // once at least
  virtual bool IsComplete() { return true; }
  virtual void Cleanup() {}
  virtual void Hurry() {}  // the player has seen enough of it

  static bool Announce(const std::type_info& step, const ServiceType& executor);
};
#define WIN_SEQUENCE_STEP(Step, Executor) \
  REGISTER(Step)                          \
  static const bool Step##Announced = WinSequenceExecutor::Announce(typeid(Step), ServiceTypeOf<Executor>());

class WinSequenceController final : public virtual Service {
 public:
  void ExecuteWinSequence();  // from now on the player only watches
  bool IsPlaying() const { return !playing.empty() || !steps.empty(); }
  void Update(float deltaTime);

 private:
  struct Playing {
    std::shared_ptr<WinSequenceStep> step;
    std::shared_ptr<Scope> scope;
    std::shared_ptr<WinSequenceExecutor> executor;
  };
  bool MayBeginNext() const;
  bool BeginNext();
  bool Advance(float deltaTime, bool isTapped);
  Playing Begin(const std::shared_ptr<WinSequenceStep>& step);

  const std::weak_ptr<Scope> scope = Arguments::Innermost().scope.weak_from_this();
  std::deque<std::shared_ptr<WinSequenceStep>> steps;  // still to come
  std::list<Playing> playing;
};

}  // namespace Talvero::Ottrel::Gameplay
