// The tutorial's help with aiming.
#pragma once

#include "commons/talvero.h"
#include "engine/math.h"
#include "engine/scene/ref.h"
#include "engine/task.h"

namespace Talvero::Ottrel::Gameplay {

struct IGuideLineEvaluator {
  struct Guided {
    Vec2 aim{0};
    bool isCorrect = false;  // the player's aim comes close
  };
  virtual std::optional<Guided> TryGetGuidedAim(Vec2 aim) { return std::nullopt; }
  virtual std::optional<Vec2> TryGetForcedAim() { return std::nullopt; }
  virtual bool IsGuideActive() { return false; }  // its throw has just been made
  virtual void TryRemoveActiveGuide() {}
};

}  // namespace Talvero::Ottrel::Gameplay
