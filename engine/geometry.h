// Outlines: cleaning, cutting, filling with triangles; and noise.
#pragma once

#include <cstdint>

#include "engine/math.h"

namespace Engine {

bool IsFinite(Vec2 point);

float SignedArea(const Path& path);  // positive when counter-clockwise
bool Contains(const Path& path, Vec2 point);
void AddArc(Path& path, Vec2 center, float radius, float from, float to, int steps);  // degrees; both ends included

// Without points closer than a distance to the one before, without straight-line points and values that aren't finite;
// empty when nothing solid is left.
Path Cleaned(const Path& path, float closest = 0.01f);

// Outlines turned counter-clockwise, and those of holes clockwise: the solid lies to the left of every edge.
Paths Wound(Paths paths);

// What is left of the subjects outside the clips (non-zero fill, two decimals). Holes come clockwise.
Paths Difference(const Paths& subjects, const Paths& clips);

// Triangles that fill the outlines, holes left open, as indices into the points of all paths in order.
std::vector<uint32_t> Triangulate(const Paths& paths);

// Convex pieces of at most `corners` corners that together fill the outlines.
Paths ConvexPieces(const Paths& paths, int corners);

// Simplex noise in -1..1.
float Noise(Vec2 point);
float Noise(Vec3 point);

}  // namespace Engine
