// What is heard in a room of a run. Whoever lets the player into one calls it: what plays already, goes on.
#pragma once

#include "commons/Runtime/Feedback/feedback.h"
#include "game-commons/Runtime/Worlds/world-configuration.h"

namespace Talvero::Ottrel::Commons::inline Runs {

void PlayMusicOfRoom(IMusicManager& music, const WorldConfiguration& world, int roomIndex);

}  // namespace Talvero::Ottrel::Commons::inline Runs
