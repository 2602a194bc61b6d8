// What is heard in a room of a run. Called before each room; a tune that plays already goes on.
#pragma once

#include "commons/Runtime/Feedback/feedback.h"
#include "game-commons/Runtime/Worlds/world-configuration.h"

namespace Talvero::Ottrel::Commons::inline Runs {

void PlayMusicOfRoom(IMusicManager& music, const WorldConfiguration& world, int roomIndex);

}  // namespace Talvero::Ottrel::Commons::inline Runs
