// A test fails when the game logs errors, unless the test takes them:
//
//   EXPECT_EQ(TakeErrors(), 1) << "there is no such coin";
#pragma once

#include "engine/log.h"

namespace Engine {

// How many were logged since the test began or took some.
inline int TakeErrors() {
  static int taken = 0;
  const int logged = Log::ErrorCount();
  return logged - std::exchange(taken, logged);
}

}  // namespace Engine
