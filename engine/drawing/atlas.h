// Small pictures gathered in a few large textures, so that neighbours go to the graphics card in one call.
#pragma once

#include <span>

#include "engine/drawing/draw-list.h"

namespace Engine::Atlas {

// The place of a picture. A picture that wasn't drawn for a while makes room for others.
struct Spot {
  Picture picture;
  std::weak_ptr<int64_t> lastSeen = {};  // the frame; none: something else is there
};

// Pixels are red, green, blue, alpha, multiplied by alpha, with the top row first.
struct Raster {
  int width = 0, height = 0;
  std::vector<uint32_t> pixels;
  std::vector<Texture::Piece> pieces = {};  // once it is framed
};

// Room for a picture. It must be filled before the frame is drawn.
Spot Add(int width, int height);

// A texture of its own for a picture that repeats without end, also much smaller. So it is filled with several sizes of
// it, each half as large as the one before, down to a single pixel: graphics libraries may take 50 ms to make them.
Spot AddPattern(int width, int height);

// Pixels as the texture wants them: the lowest row first, and clear ones around. Any thread may do that.
Raster Framed(const Spot& spot, const Raster& raster);
void Fill(const Spot& spot, std::span<const Raster> framedSizes);

// Whether it is still there; keeps others from taking its place soon.
bool Touch(const Spot& spot);

// To be called before a texture takes so many bytes: frees others that aren't drawn when memory gets scarce.
void MakeRoom(size_t bytes);

}  // namespace Engine::Atlas
