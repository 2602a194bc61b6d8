// Small pictures gathered in a few large textures, so that neighbours go to the graphics card in one call.
#pragma once

#include <span>

#include "engine/drawing/draw-list.h"

namespace Engine::Atlas {

// The place of a picture. A shelf that nobody has looked at for a while is filled anew when room is needed.
struct Spot {
  Picture picture;
  int page = -1, shelf = 0;
  int filling = 0;  // which filling of the shelf it belongs to
};

// Pixels are red, green, blue, alpha, multiplied by alpha, with the top row first.
Spot Add(int width, int height, const uint8_t* pixels);

// The same by itself, to be repeated without end and shown much smaller: with its pixels at half the size, a quarter
// and so on down to one. Graphics libraries would do that, too, but some take 50 ms for it.
Spot AddPattern(int width, int height, std::span<const std::vector<uint8_t>> halves);

// Whether it is still there; keeps its shelf from being emptied soon.
bool Touch(const Spot& spot);

}  // namespace Engine::Atlas
