// How long something is shown that the player only looks at. A player who has seen enough taps. A tap in the first
// moment doesn't count: it was meant for what was there before.
//
//   co_await Until([glance = Glance(0.7f)]() mutable { return glance.IsOver(); });
//   co_await Watched(wheel->Turn());
#pragma once

#include "engine/input.h"
#include "engine/task.h"
#include "engine/time.h"

namespace Talvero::Commons::inline Utilities {

class Glance {
 public:
  explicit Glance(float seconds = 0) : end(begin + seconds) {}

  bool IsOver() {  // to be asked in each frame
    constexpr double FirstMoment = 0.3;
    const double now = Engine::Time::UnscaledNow();
    if (Engine::Input::Tapped() && now >= begin + FirstMoment) end = now;
    return now >= end;
  }

 private:
  double begin = Engine::Time::UnscaledNow(), end;  // seconds since the start
};

// Until `shown` has ended or the player has seen enough. It isn't stopped then: the caller brings it to its end.
inline Engine::Pause Watched(Engine::Task<> shown, float longest = 10) {
  return Engine::Until([shown, glance = Glance(longest)]() mutable { return shown.IsDone() || glance.IsOver(); });
}

}  // namespace Talvero::Commons::inline Utilities
