// For tests in a room as players find it: Enter("1 5") builds the fifth room of the first world, and "1 5 77" the same
// one by another chance. The component TestRun reads it.
#pragma once

#include <gtest/gtest.h>

#include "engine/application.h"
#include "gameplay/gameplay-scope.h"
#include "tests/playing.h"

namespace Talvero::Ottrel::Gameplay {

struct InARoom : testing::Test {
  ~InARoom() override { Application::Close(); }

  // Done when the player may throw, or choose a gift.
  static void Enter(const std::string& room) {
    setenv("ROOM", room.c_str(), true);
    Application::Close();
    Application::StartHeadless();
    Scenes::Load("Gameplay");
    for (int frame = 0; frame < 600 && !HasBegun(); ++frame) Application::Frame();
    unsetenv("ROOM");
    ASSERT_TRUE(HasBegun()) << room;
  }
  static bool Is(GameplayState state) { return The<GameplayStateHandler>().State() == state; }

 private:
  static bool HasBegun() {
    const Ref<GameplayLifetimeScope> room = Find<GameplayLifetimeScope>();
    return room && room->GetScope() && (Is(GameplayState::Active) || Is(GameplayState::Paused));
  }
};

}  // namespace Talvero::Ottrel::Gameplay
