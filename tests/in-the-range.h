// For tests that play in the scene "Range".
#pragma once

#include <gtest/gtest.h>

#include "engine/application.h"
#include "engine/sound/audio.h"
#include "gameplay/Runtime/Decks/deck-controller.h"
#include "gameplay/gameplay-scope.h"
#include "tests/playing.h"

namespace Talvero::Ottrel::Gameplay {

struct InTheRange : testing::Test {
  InTheRange() {
    Application::Close();
    Application::StartHeadless();
    Scenes::Load("Range");
    Application::Frame();
    Application::Frame();
    The<DeckController>().Select(The<ActiveRun>().Deck.Cards[0]);
    Application::Frame();
  }
  ~InTheRange() override { Application::Close(); }
};

}  // namespace Talvero::Ottrel::Gameplay
