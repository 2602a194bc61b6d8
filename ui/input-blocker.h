// Takes every tap while something happens that the player must wait for.
#pragma once

#include "ui/ui-root.h"

namespace Talvero::UI {

class InputBlockerHandler final : public virtual Service, public ITickable {
 public:
  static constexpr float Timeout = 5;  // seconds of game time, after which it ends by itself

  void BlockInput();
  void AllowInput();
  void Tick() override;

 private:
  bool blocking = false;
  float blockTime = 0;  // when it began
  NeedsRef<UiRoot> root;
};

}  // namespace Talvero::UI
