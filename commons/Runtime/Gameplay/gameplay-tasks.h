// Work spread over frames before a room can be played: towers appear, a prize wheel spins. The caller runs a task by
// calling Process once a frame until it is done; time comes in through Process alone.
#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "commons/talvero.h"
#include "engine/math.h"
#include "engine/scene/animation.h"
#include "engine/task.h"
#include "engine/time.h"

namespace Talvero::Commons::inline Gameplay {

class IGameplayTask {
 public:
  virtual ~IGameplayTask() = default;
  virtual bool IsDone() const = 0;
  virtual void Process(float deltaTime) = 0;  // in seconds
};
using GameplayTaskPtr = std::shared_ptr<IGameplayTask>;
using GameplayTasks = std::vector<GameplayTaskPtr>;

// One that makes something.
template <class TResult>
class IGameplayTaskOf : public IGameplayTask {
 public:
  virtual TResult Result() const = 0;  // once it is done
};

// Takes the first one a step further, and out when it is done.
void ProcessFirst(GameplayTasks& tasks, float deltaTime);

// --- made of others; one that fails is logged and counts as done

// One after the other. Each takes one call at least, also when it is done at once.
class SequentialGameplayTask final : public IGameplayTask {
 public:
  explicit SequentialGameplayTask(GameplayTasks tasks) : tasks(std::move(tasks)) {}
  bool IsDone() const override { return tasks.empty(); }
  void Process(float deltaTime) override { ProcessFirst(tasks, deltaTime); }

 private:
  GameplayTasks tasks;
};

// All at the same time; those that are done go on being processed.
class ParallelGameplayTask final : public IGameplayTask {
 public:
  explicit ParallelGameplayTask(GameplayTasks tasks) : tasks(std::move(tasks)) {}
  bool IsDone() const override;
  void Process(float deltaTime) override;

 private:
  GameplayTasks tasks;
};

// One that is only made when its time has come.
class DeferredGameplayTask final : public IGameplayTask {
 public:
  explicit DeferredGameplayTask(std::function<GameplayTaskPtr()> taskSpawner) : taskSpawner(std::move(taskSpawner)) {}
  bool IsDone() const override { return currentTask && currentTask->IsDone(); }
  void Process(float deltaTime) override;

 private:
  const std::function<GameplayTaskPtr()> taskSpawner;
  GameplayTaskPtr currentTask;
};

// --- single ones

class ActionExecutionTask final : public IGameplayTask {
 public:
  explicit ActionExecutionTask(std::function<void()> action, float delay = 0)
      : action(std::move(action)), delay(delay) {}
  bool IsDone() const override { return done; }
  void Process(float deltaTime) override;

 private:
  const std::function<void()> action;
  const float delay;
  float elapsedTime = 0;
  bool done = false;
};

class DelayGameplayTask final : public IGameplayTask {
 public:
  explicit DelayGameplayTask(float delay) : delay(delay) {}
  bool IsDone() const override { return delay <= 0; }
  void Process(float deltaTime) override { delay -= deltaTime; }

 private:
  float delay;
};

// A flow. One that fails is logged and counts as done.
class AsyncGameplayTask final : public IGameplayTask {
 public:
  explicit AsyncGameplayTask(std::function<Task<>()> taskRunner) : taskRunner(std::move(taskRunner)) {}
  bool IsDone() const override { return started && task.IsDone(); }
  void Process(float deltaTime) override;

 private:
  const std::function<Task<>()> taskRunner;
  Task<> task;
  bool started = false;
};

class PredicateGameplayTask final : public IGameplayTask {
 public:
  explicit PredicateGameplayTask(std::function<bool()> predicate) : predicate(std::move(predicate)) {}
  bool IsDone() const override { return predicate(); }
  void Process(float deltaTime) override {}

 private:
  const std::function<bool()> predicate;
};

// Reports the way from one value to another, and holds the end for a while before it is done.
template <class T>
class ValueTask final : public IGameplayTask {
 public:
  ValueTask(T startValue, T endValue, float duration, std::function<void(T)> onUpdate, float startDelay = 0,
            float endDelay = 0, Ease ease = Ease::Linear)
      : startValue(startValue),
        endValue(endValue),
        duration(duration),
        endDelay(endDelay),
        ease(ease),
        onUpdate(std::move(onUpdate)),
        startDelay(startDelay) {}

  bool IsDone() const override { return elapsedTime >= duration + endDelay; }
  void Process(float deltaTime) override {
    if (startDelay > 0) {
      startDelay -= deltaTime;
      return;
    }
    elapsedTime += deltaTime;
    const float t = duration > 0 ? Clamp01(elapsedTime / duration) : 1;
    onUpdate(startValue + (endValue - startValue) * Eased(ease, t));
  }

 private:
  const T startValue, endValue;
  const float duration, endDelay;
  const Ease ease;
  const std::function<void(T)> onUpdate;
  float startDelay, elapsedTime = 0;
};
using FloatActionTask = ValueTask<float>;
using VectorUpdateTaskWithTime = ValueTask<Vec3>;

// From 0 to 1, also while game time stands still.
class TweenGameplayTask final : public IGameplayTask {
 public:
  TweenGameplayTask(float seconds, Ease ease, std::function<void(float)> step, bool unscaled = false)
      : tween(0, 1, seconds, std::move(step), 0, 0, ease), unscaled(unscaled) {}
  bool IsDone() const override { return tween.IsDone(); }
  void Process(float deltaTime) override { tween.Process(unscaled ? Time::UnscaledDelta() : deltaTime); }

 private:
  FloatActionTask tween;
  const bool unscaled;
};

// The same at so many units a second.
class VectorUpdateTaskWithSpeed final : public IGameplayTask {
 public:
  VectorUpdateTaskWithSpeed(Vec3 startValue, Vec3 endValue, float speed, std::function<void(Vec3)> onUpdate,
                            float delay = 0)
      : endValue(endValue), speed(speed), onUpdate(std::move(onUpdate)), delay(delay), current(startValue) {}
  bool IsDone() const override { return done; }
  void Process(float deltaTime) override;

 private:
  const Vec3 endValue;
  const float speed;
  const std::function<void(Vec3)> onUpdate;
  float delay;
  Vec3 current;
  bool done = false;
};

}  // namespace Talvero::Commons::inline Gameplay
