#include "engine/draw-list.h"

namespace Engine {

void DrawList::Clear(Vec2 newLowerLeft, float newWorldPerPixel) {
  vertices.clear();
  indices.clear();
  batches.clear();
  lowerLeft = newLowerLeft;
  worldPerPixel = newWorldPerPixel;
}

void DrawList::Add(Renderer& renderer, float opacity) {
  place = renderer.object->Drawn();
  color = renderer.color;
  color.a *= opacity;
  material = renderer.material.get();
  if (color.a <= 0) return;
  try {
    renderer.Draw(*this);
  } catch (...) {
    LogFailure(renderer);
  }
}

float DrawList::Pixel() const {
  const float area = std::abs(Cross(place.x, place.y));
  return worldPerPixel / std::sqrt(area);
}

Vec2 DrawList::OnPixel(Vec2 point) const {
  if (place.x.y != 0 || place.y.x != 0) return point;
  const Vec2 pixels = (place.Point(point) - lowerLeft) / worldPerPixel;
  return place.InversePoint(lowerLeft + glm::round(pixels) * worldPerPixel);
}

uint32_t DrawList::Packed(Color own) const {
  const Color mixed = own * color;
  const float alpha = Clamp01(mixed.a);
  auto byte = [](float value) { return uint32_t(Clamp01(value) * 255 + 0.5f); };
  return byte(mixed.r * alpha) | byte(mixed.g * alpha) << 8 | byte(mixed.b * alpha) << 16 | byte(alpha) << 24;
}

static bool SameLook(const Material* a, const Material* b) { return a == b || (a && b && *a == *b); }

std::span<DrawList::Vertex> DrawList::Add(const Texture* texture, size_t count,
                                          std::span<const uint32_t> pieceIndices) {
  Batch* last = batches.empty() ? nullptr : &batches.back();
  const bool joins = last && (last->texture == texture || !texture || !last->texture) && last->clip == clip &&
                     last->cut == cut && SameLook(last->material, material);
  if (!joins) last = &batches.emplace_back(Batch{texture, material, clip, cut, uint32_t(indices.size()), 0});
  if (texture) last->texture = texture;

  const size_t first = vertices.size(), firstIndex = indices.size();
  vertices.resize(first + count);
  indices.resize(firstIndex + pieceIndices.size());
  for (size_t i = 0; i < pieceIndices.size(); ++i) indices[firstIndex + i] = uint32_t(first) + pieceIndices[i];
  last->indexCount += uint32_t(pieceIndices.size());
  return std::span(vertices).subspan(first);
}

void DrawList::AddTriangles(const Picture& picture, std::span<const Corner> corners,
                            std::span<const uint32_t> indices) {
  const std::span<Vertex> added = Add(picture.texture, corners.size(), indices);
  const Vec2 size = picture.area.Size();
  for (size_t i = 0; i < corners.size(); ++i) {
    const Vec2 texturePoint = picture.texture ? picture.area.min + corners[i].texturePoint * size : NoTexture;
    added[i] = MakeVertex(corners[i].point, texturePoint, Packed(corners[i].color));
  }
}

// --- boxes

// A part of a picture over a patch, the square 0..1 after a placement. Outer edges are smooth: by the picture's clear
// margin, or else by fading out over a pixel.
void DrawList::AddPatch(const Picture& picture, Box part, const Placement& patch, Color own) {
  static constexpr uint32_t square[] = {0, 1, 2, 0, 2, 3};
  static constexpr uint32_t framed[] = {0, 1, 2, 0, 2, 3, 0, 4, 5, 0, 5, 1, 1, 5, 6,
                                        1, 6, 2, 2, 6, 7, 2, 7, 3, 3, 7, 4, 3, 4, 0};
  const Vec2 textureSize = picture.area.Size(), partSize = part.Size();
  const uint32_t packed = Packed(own);
  auto vertex = [&](Vec2 at, uint32_t color) {
    const Vec2 texturePoint = picture.area.min + (part.min + at * partSize) * textureSize;
    return MakeVertex(patch.Point(at), picture.texture ? texturePoint : NoTexture, color);
  };
  auto fill = [&](Vertex* out, Vec2 min, Vec2 max, uint32_t color) {
    out[0] = vertex(min, color);
    out[1] = vertex({max.x, min.y}, color);
    out[2] = vertex(max, color);
    out[3] = vertex({min.x, max.y}, color);
  };

  if (picture.margin.x > 0) {
    const Vec2 margin = picture.margin / partSize;
    const Vec2 min(part.min.x > 0 ? 0 : -margin.x, part.min.y > 0 ? 0 : -margin.y);
    const Vec2 max(part.max.x < 1 ? 1 : 1 + margin.x, part.max.y < 1 ? 1 : 1 + margin.y);
    fill(Add(picture.texture, 4, square).data(), min, max, packed);
  } else {
    const float half = Pixel() / 2;
    const Vec2 fade = glm::min(Vec2(half) / Vec2(glm::length(patch.x), glm::length(patch.y)), Vec2(0.5f));
    Vertex* out = Add(picture.texture, 8, framed).data();
    fill(out, fade, Vec2(1) - fade, packed);
    fill(out + 4, -fade, Vec2(1) + fade, 0);
  }
}

void DrawList::AddBox(const Picture& picture, Box part, Box box, Color own) {
  const Vec2 size = box.Size();
  AddPatch(picture, part, {{size.x, 0}, {0, size.y}, box.min}, own);
}

void DrawList::AddQuad(const Picture& picture, const Placement& square, Color own) {
  AddPatch(picture, {{0, 0}, {1, 1}}, {square.x, square.y, square.origin - (square.x + square.y) * 0.5f}, own);
}

// The middle part between two borders, which shrink together when there is no room for them.
static void Slice(float from, float to, float low, float high, float* places) {
  const float room = to - from, both = low + high;
  const float fit = both > room ? room / both : 1;
  places[0] = from;
  places[1] = from + low * fit;
  places[2] = to - high * fit;
  places[3] = to;
}

void DrawList::AddSprite(const Sprite& sprite, Box box, DrawMode mode, Box shown) {
  auto add = [&](const Picture& picture, Box part, Box piece) {
    const Box left{glm::max(piece.min, shown.min), glm::min(piece.max, shown.max)};
    if (left.min.x >= left.max.x || left.min.y >= left.max.y) return;
    const Vec2 scale = part.Size() / piece.Size();
    AddBox(picture, {part.min + (left.min - piece.min) * scale, part.max + (left.max - piece.max) * scale}, left);
  };

  const Box whole{{0, 0}, {1, 1}};
  if (mode == DrawMode::Simple || (mode == DrawMode::Sliced && sprite.border == Vec4(0)))
    return add(PictureOf(sprite, box.Size()), whole, box);
  if (mode == DrawMode::Tiled) return add(PatternOf(sprite), {{0, 0}, box.Size() / sprite.size}, box);

  const Picture picture = PictureOf(sprite, sprite.size);
  float x[4], y[4], u[4], v[4];
  Slice(box.min.x, box.max.x, sprite.border.x, sprite.border.z, x);
  Slice(box.min.y, box.max.y, sprite.border.y, sprite.border.w, y);
  Slice(0, 1, sprite.border.x / sprite.size.x, sprite.border.z / sprite.size.x, u);
  Slice(0, 1, sprite.border.y / sprite.size.y, sprite.border.w / sprite.size.y, v);
  for (int row = 0; row < 3; ++row)
    for (int column = 0; column < 3; ++column)
      add(picture, {{u[column], v[row]}, {u[column + 1], v[row + 1]}},
          {{x[column], y[row]}, {x[column + 1], y[row + 1]}});
}

}  // namespace Engine
