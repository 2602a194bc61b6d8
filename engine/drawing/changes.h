// Which parts of the window look different than in the frame before: in a menu or a calm room a quarter and less.
//
// It is asked where no graphics card is (graphics.cpp), since pixels then take nearly all of a frame's time.
#pragma once

#include "engine/drawing/draw-list.h"

namespace Engine {

class Changes {
 public:
  struct Area {  // in pixels from the lower left
    int x, y, width, height;
  };

  void Begin(Vec2 windowSize);
  // What a camera shows over those before it, from an index of its list on; its background has an alpha of 0 when they
  // shine through. The textures are those that were drawn into in this frame.
  void Add(const DrawList& list, uint32_t firstIndex, Box view, Color background,
           std::span<const Texture* const> newTextures);
  std::span<const Area> Find();

 private:
  void AddEverywhere(uint64_t what);

  // For each tile of the window a number made of all that was drawn there.
  std::vector<uint64_t> before, now;
  std::vector<Area> areas;
  Vec2 size{0};
  int columns = 0, rows = 0;
  int64_t frame = -1;
};

}  // namespace Engine
