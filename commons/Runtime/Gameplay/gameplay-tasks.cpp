#include "commons/Runtime/Gameplay/gameplay-tasks.h"

#include <algorithm>

namespace Talvero::Commons::inline Gameplay {

enum class Progress { Running, Done, Failed };

static Progress Advance(IGameplayTask& task, float deltaTime) {
  try {
    task.Process(deltaTime);
    return task.IsDone() ? Progress::Done : Progress::Running;
  } catch (...) {
    Log::Caught(SimpleNameOf(typeid(task)));
    return Progress::Failed;
  }
}

void ProcessFirst(GameplayTasks& tasks, float deltaTime) {
  if (tasks.empty()) return;
  const GameplayTaskPtr first = tasks[0];
  if (Advance(*first, deltaTime) != Progress::Running) tasks.erase(tasks.begin());
}

bool ParallelGameplayTask::IsDone() const {
  return std::ranges::all_of(tasks, [](auto& task) { return task->IsDone(); });
}
void ParallelGameplayTask::Process(float deltaTime) {
  std::erase_if(tasks, [=](auto& task) { return Advance(*task, deltaTime) == Progress::Failed; });
}

void DeferredGameplayTask::Process(float deltaTime) {
  if (!currentTask) currentTask = taskSpawner();
  currentTask->Process(deltaTime);
}

void ActionExecutionTask::Process(float deltaTime) {
  if (done) return;
  elapsedTime += deltaTime;
  if (elapsedTime < delay) return;
  done = true;
  action();
}

void AsyncGameplayTask::Process(float deltaTime) {
  if (std::exchange(started, true)) return;
  task = taskRunner();
}

void VectorUpdateTaskWithSpeed::Process(float deltaTime) {
  if (delay > 0) {
    delay -= deltaTime;
    return;
  }
  const Vec3 way = endValue - current;
  const float distance = glm::length(way), step = speed * deltaTime;
  done = distance <= step;
  current = done ? endValue : current + way / distance * step;
  onUpdate(current);
}

}  // namespace Talvero::Commons::inline Gameplay
