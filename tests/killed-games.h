// Games that are killed. Nothing but its files outlives a game, so all that matters is how many it has written by then.
#pragma once

namespace Talvero {

void KillAfterFiles(int count);  // this process, as soon as it writes another one

}  // namespace Talvero
