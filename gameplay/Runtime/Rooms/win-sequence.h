// What happens between the win of a room and the next one: authored stages for each type of room, and in each some
// steps that are played one after the other. A step is a record; its executor, a class of its own, plays it:
//
//   class WinSequenceDelayExecutor final : public WinSequenceExecutor {
//     void Update(float deltaTime) override { elapsed += deltaTime; }
//     bool IsComplete() override { return elapsed >= step->duration; }
//     Needs<WinSequenceDelayStep> step;
//     float elapsed = 0;
//   };
//   WIN_SEQUENCE_STEP(WinSequenceDelayStep, WinSequenceDelayExecutor)
#pragma once

#include <deque>

#include "engine/container.h"
#include "engine/data/assets.h"
#include "engine/data/describe.h"
#include "gameplay/Runtime/Rooms/room-context.h"

namespace Talvero::Ottrel::Gameplay {

class WinSequenceStep : public Object {
 public:
  DESCRIBE(WinSequenceStep, ())
};

class WinSequenceExecutor : public virtual Service {
 public:
  virtual void Update(float deltaTime) {}  // once at least
  virtual bool IsComplete() { return true; }
  virtual void Cleanup() {}

  static bool Announce(const std::type_info& step, const ServiceType& executor);
};
#define WIN_SEQUENCE_STEP(Step, Executor) \
  REGISTER(Step)                          \
  static const bool Step##Announced = WinSequenceExecutor::Announce(typeid(Step), ServiceTypeOf<Executor>());

class WinSequenceController final : public virtual Service {
 public:
  void ExecuteWinSequence();  // from now on the player only watches
  bool IsPlaying() const { return !stages.empty(); }
  void Update(float deltaTime);

 private:
  struct Playing {
    std::shared_ptr<Scope> scope;
    std::shared_ptr<WinSequenceExecutor> executor;
  };
  Playing ExecutorFor(const std::shared_ptr<WinSequenceStep>& step) const;

  const std::weak_ptr<Scope> scope = Arguments::Innermost().scope.weak_from_this();
  std::deque<std::deque<Playing>> stages;  // what is left of them
};

}  // namespace Talvero::Ottrel::Gameplay
