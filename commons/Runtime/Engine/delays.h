// Objects that go away by themselves after so many seconds of game time.
#pragma once

#include "commons/talvero.h"
#include "engine/scene/scene.h"

namespace Talvero::Commons {

class AfterDelay : public Component {
 public:
  float delay = 0;

  virtual void SetDelay(float seconds);  // begins to count, anew if it does already
  DESCRIBE(AfterDelay, (Component), delay)

 protected:
  virtual void End() = 0;

 private:
  Task<> Wait();
  Task<> waiting;
};

// Counts from the start, unless its delay is 0.
class DestroyAfterDelay : public AfterDelay {
 public:
  void OnStart() override;
  DESCRIBE(DestroyAfterDelay, (AfterDelay))

 private:
  void End() override { Destroy(*object); }
};

// Switches its object off, to be used again.
class DisableAfterDelay : public AfterDelay {
 public:
  static void Start(SceneObject& object, float seconds);
  void SetDelay(float seconds) override;
  DESCRIBE(DisableAfterDelay, (AfterDelay))

 private:
  void End() override;
};

}  // namespace Talvero::Commons
