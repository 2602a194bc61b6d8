// The game's letters: how much room they take, and their pixels at the size in which they are shown.
#pragma once

#include "engine/drawing/atlas.h"

namespace Engine::Font {

// All lengths count in lines: text of size 1 is 1 high.
constexpr float CapitalHeight = 0.56f;

float Advance(char32_t letter, bool bold);  // from its pen position to that of the next one

struct Glyph {
  const Atlas::Spot& spot;  // white
  Box box;                  // around the pen, which stands on the base line; empty: nothing to see
};

// An outline is a solid shape, to be drawn below the letter itself. A shift moves the shape to the right by a part of a
// pixel, for a pen that must stand on a whole one.
Glyph Find(char32_t letter, bool bold, float pixelsPerLine, float outline, float shift);

void DrawWanted();  // after a text has found all of its letters: another thread draws those that are new

}  // namespace Engine::Font
