// Lets game controllers tremble in the player's hands.
#pragma once

namespace Engine::Rumble {

void Open();                                       // gets to know them; takes a moment
void Play(float deep, float fine, float seconds);  // their two motors, 0..1 each; ends what played before

}  // namespace Engine::Rumble
