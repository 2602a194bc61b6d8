/*
 * Runs a countdown as a coroutine that calls End after the wait, and End destroys the object or
 * switches it off.
 */
#include "commons/Runtime/Engine/delays.h"

#include "engine/data/describe.h"

namespace Talvero::Commons {

REGISTER(AfterDelay)
REGISTER(DestroyAfterDelay)
REGISTER(DisableAfterDelay)

void AfterDelay::SetDelay(float seconds) {
  delay = seconds;
  // A count that is still running would otherwise reach End at its old time, so it is stopped
  // before another begins.
  waiting.Stop();
  waiting = Wait();
}

Task<> AfterDelay::Wait() {
  co_await Seconds(delay);
  End();
}

void DisableAfterDelay::SetDelay(float seconds) {
  enabled = true;
  AfterDelay::SetDelay(seconds);
}

void DisableAfterDelay::End() {
  enabled = false;
  object->SetActive(false);
}

void DestroyAfterDelay::OnStart() {
  if (delay > 0) SetDelay(delay);
}

void DisableAfterDelay::Start(SceneObject& object, float seconds) {
  const Ref<DisableAfterDelay> present = object.Get<DisableAfterDelay>();
  (present ? *present : object.Add<DisableAfterDelay>()).SetDelay(seconds);
}

}  // namespace Talvero::Commons
