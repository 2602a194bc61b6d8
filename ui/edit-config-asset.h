// For developers: F2 opens a panel over any scene that lists the settings in use. Their numbers, texts and choices can
// be changed while the game runs. Nothing is saved.
#pragma once

namespace Talvero::UI {

void WatchForEditing();  // until the game ends

}  // namespace Talvero::UI
