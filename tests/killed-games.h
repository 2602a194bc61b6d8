// Games that are killed. Nothing but its files outlives a game, so all that matters is how many it has written by then.
#pragma once

#include <functional>

namespace Talvero {

void KillAfterFiles(int count);  // this process, as soon as it writes another one

// Called before each file that is written: what is stored by then is what a game finds that was killed there.
void BeforeEachFile(std::function<void()> look);

}  // namespace Talvero
