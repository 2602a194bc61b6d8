/*
 * Turns sprites, pictures and triangles into one stream of vertices and indices, split into
 * batches that share their state. Clear starts a picture and sets its pixel grid; then Add takes
 * place, colour, material and fog from a renderer and calls its Draw, which comes back through the
 * other Add methods. They put points into the world and multiply colours at once, so the state
 * must be right before anything is added. The ones here get their room from the private Add, which
 * decides whether a new batch begins.
 */
#include "engine/drawing/draw-list.h"

#include "engine/drawing/surroundings.h"

namespace Engine {

void DrawList::Clear(Vec2 newLowerLeft, float newWorldPerPixel) {
  vertices.Clear();
  indices.Clear();
  batches.clear();
  lowerLeft = newLowerLeft;
  worldPerPixel = newWorldPerPixel;
}

void DrawList::ResetLook() {
  place = {};
  color = {};
  material = nullptr;
  cut = nullptr;
  fog = {0, 0, 0, 0};
}

void DrawList::Add(Renderer& renderer, float opacity) {
  place = renderer.object->Drawn();
  color = renderer.color;
  color.a *= opacity;
  // A material that changes nothing counts as none, so its renderer can share a batch with plain
  // ones and use AddPieces.
  const bool isPlain = !renderer.material || renderer.material->ShowsNothing();
  material = isPlain ? nullptr : renderer.material.get();
  fog = Graphics::Around().FogBefore(*renderer.object);
  if (color.a <= 0) return;
  CallHook(renderer, &Renderer::Draw, *this);
}

// Screens also go a bit beyond their size. What is much smaller or larger stays so.
float DrawList::Growth() const {
  // A restScale of 0 gives 0, which is out of range and so becomes 1. With 1 and a screen at 0.8
  // of its size it is 1.25.
  const float growth = restScale / glm::length(place.x);
  return growth > 0.85f && growth < 1.8f ? growth : 1;
}

float DrawList::Pixel() const {
  // The root of the area evens out unequal scales: with 0.01 per pixel in a space stretched 4 by
  // 1, a pixel counts as 0.01 / 2 = 0.005.
  const float area = std::abs(Cross(place.x, place.y));
  return worldPerPixel / std::sqrt(area);
}

Vec2 DrawList::OnPixel(Vec2 point) const {
  if (place.x.y != 0 || place.y.x != 0) return point;
  // Pixels count from the view's corner: with that at 0 and 0.01 per pixel, 1.234 is pixel 123.4,
  // which rounds to 123 and so to 1.23.
  const Vec2 pixels = (place.Point(point) - lowerLeft) / worldPerPixel;
  return place.InversePoint(lowerLeft + glm::round(pixels) * worldPerPixel);
}

uint32_t DrawList::Packed(Color own) const {
  const Color mixed = own * color;
  const float alpha = Clamp01(mixed.a);
  auto byte = [](float value) { return uint32_t(Clamp01(value) * 255 + 0.5f); };
  // White at alpha 0.5 becomes 128 in all four bytes. Colours are clamped after the
  // multiplication, so a red of 2 at alpha 0.5 still gives 255.
  return byte(mixed.r * alpha) | byte(mixed.g * alpha) << 8 | byte(mixed.b * alpha) << 16 | byte(alpha) << 24;
}

static bool SameLook(const Material* a, const Material* b) { return a == b || (a && b && *a == *b); }

std::span<DrawList::Vertex> DrawList::Add(const Texture* texture, size_t count, std::span<const uint32_t> pieceIndices,
                                          bool isPlain) {
  Batch* last = batches.empty() ? nullptr : &batches.back();
  // Only the last batch can be joined, or the order of covering would change. What has no texture
  // fits any: a plain box, a sprite and another box share one batch, which takes on the sprite's
  // texture below.
  const bool joins = last && last->isPlain == isPlain && (last->texture == texture || !texture || !last->texture) &&
                     last->clip == clip && last->cut == cut && last->fog == fog && SameLook(last->material, material);
  if (!joins)
    last = &batches.emplace_back(Batch{texture, material, clip, cut, fog, uint32_t(indices.View().size()), 0, isPlain});
  if (texture) last->texture = texture;

  const uint32_t first = uint32_t(vertices.View().size());
  const std::span<uint32_t> added = indices.Add(pieceIndices.size());
  for (size_t i = 0; i < added.size(); ++i) added[i] = first + pieceIndices[i];
  last->indexCount += uint32_t(added.size());
  // Valid until the next Add, which may move the memory. It can hold old data, so the caller must
  // fill all of it.
  return vertices.Add(count);
}

bool DrawList::Repeat(Copy& copy) {
  // Stored vertices are in the world with their colour mixed in, so both must match, and the view
  // too for what is fitted to its pixels. Clip, material and fog may differ, as Add takes the
  // present ones.
  if (copy.isWhole && copy.place == place && copy.color == color && copy.lowerLeft == lowerLeft &&
      copy.worldPerPixel == worldPerPixel) {
    if (!copy.vertices.empty())
      std::copy(copy.vertices.begin(), copy.vertices.end(),
                Add(copy.texture, copy.vertices.size(), copy.indices).begin());
    return true;
  }
  copy.place = place;
  copy.color = color;
  copy.lowerLeft = lowerLeft;
  copy.worldPerPixel = worldPerPixel;
  // Remember takes everything from here on as the copy's own, so nothing else may be added in
  // between.
  copy.firstVertex = vertices.View().size();
  copy.firstIndex = indices.View().size();
  return false;
}

void DrawList::Remember(Copy& copy) const {
  const auto newVertices = Vertices().subspan(copy.firstVertex);
  const auto newIndices = Indices().subspan(copy.firstIndex);
  // The last batch must have begun no later than the copy. For a copy from index 60, a batch from
  // 30 or 60 is fine; one from 66 means a split, and Repeat will then have everything added anew.
  copy.isWhole = newVertices.empty() || batches.back().firstIndex <= copy.firstIndex;
  copy.texture = batches.empty() ? nullptr : batches.back().texture;
  copy.vertices.assign(newVertices.begin(), newVertices.end());
  copy.indices.assign(newIndices.begin(), newIndices.end());
  for (uint32_t& index : copy.indices) index -= uint32_t(copy.firstVertex);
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

static constexpr uint32_t square[] = {0, 1, 2, 0, 2, 3};

// Two colours as vertices have them.
static uint32_t Multiplied(uint32_t a, uint32_t b) {
  uint32_t product = 0;
  for (int shift = 0; shift < 32; shift += 8) product |= ((a >> shift & 255) * (b >> shift & 255) + 127) / 255 << shift;
  return product;
}

// Without a graphics card: the same box of a patch as AddPatch would add. Its plain pieces come first and take one
// call together.
void DrawList::AddPieces(const Picture& picture, Box part, const Placement& patch, Box shown, uint32_t own) {
  const Vec2 scale = part.Size() * picture.area.Size(), start = picture.area.min + part.min * picture.area.Size();
  const Box seen{start + shown.min * scale, start + shown.max * scale};
  const bool isSilhouette = material && material->effect == MaterialEffect::Silhouette;
  for (const bool isPlain : {true, false})
    for (float y = std::floor(seen.min.y); y < seen.max.y; ++y)
      for (float x = std::floor(seen.min.x); x < seen.max.x; ++x)
        for (const auto& [area, color] : picture.texture->pieces) {
          // The texture repeats every whole unit: what is seen from 0.25 to 2.5 goes through tiles
          // 0, 1 and 2.
          const Vec2 tile(x, y);
          const Box piece = Box{area.min + tile, area.max + tile}.Within(seen);
          if (color.has_value() != isPlain || piece.IsEmpty()) continue;
          // A silhouette takes just the alpha, copied here into all four bytes: 0x80 becomes
          // 0x80808080.
          const uint32_t shade = isPlain ? Multiplied(own, isSilhouette ? (*color >> 24) * 0x01010101u : *color) : own;
          const std::span<Vertex> added = Add(isPlain ? nullptr : picture.texture, 4, square, isPlain);
          const Vec2 corners[] = {piece.min, {piece.max.x, piece.min.y}, piece.max, {piece.min.x, piece.max.y}};
          for (int i = 0; i < 4; ++i)
            added[i] = MakeVertex(patch.Point((corners[i] - start) / scale), isPlain ? NoTexture : corners[i], shade);
        }
}

// A part of a picture over a patch, the square 0..1 after a placement. Outer edges are smooth: by the picture's clear
// margin, or else by fading out over a pixel.
void DrawList::AddPatch(const Picture& picture, Box part, const Placement& patch, Color own) {
  // Vertices 0 to 3 are the inner square, 4 to 7 the outer one. The first six indices fill the
  // middle, the rest the frame between the squares.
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

  // Most effects need the texture everywhere, and edges of turned pieces might let the background through.
  const bool isUpright = place.x.y == 0 && place.y.x == 0 && patch.x.y == 0 && patch.y.x == 0;
  const bool hasPieces = picture.texture && !picture.texture->pieces.empty() && isUpright &&
                         (!material || material->effect == MaterialEffect::Silhouette);
  const auto addMiddle = [&](Vec2 min, Vec2 max) {
    hasPieces ? AddPieces(picture, part, patch, {min, max}, packed)
              : fill(Add(picture.texture, 4, square).data(), min, max, packed);
  };

  if (picture.margin.x > 0) {
    // From a share of the picture to a share of the patch: 0.02 is 0.04 when half the picture's
    // width is shown. A side where the part was cut gets none, since more of the picture lies
    // there and no clear pixels.
    const Vec2 margin = picture.margin / partSize;
    const Vec2 min(part.min.x > 0 ? 0 : -margin.x, part.min.y > 0 ? 0 : -margin.y);
    const Vec2 max(part.max.x < 1 ? 1 : 1 + margin.x, part.max.y < 1 ? 1 : 1 + margin.y);
    addMiddle(min, max);
  } else {
    const float half = Pixel() / 2;
    // Half a pixel on both sides of the edge: 0.0025 for a pixel of 0.01 and a patch 2 wide. The
    // limit of 0.5 keeps the inner square from turning inside out when the patch is thinner than a
    // pixel.
    const Vec2 fade = glm::min(Vec2(half) / Vec2(glm::length(patch.x), glm::length(patch.y)), Vec2(0.5f));
    if (hasPieces) addMiddle(fade, Vec2(1) - fade);
    const std::span triangles(framed);
    Vertex* out = Add(picture.texture, 8, hasPieces ? triangles.subspan(6) : triangles).data();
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

namespace {

// Along one axis of a sliced sprite: its borders in the box and in the picture.
struct Slices {
  float at[4], part[4];

  // Borders shrink together when there is no room for them.
  Slices(float from, float to, float low, float high, float whole) {
    // Borders of 1 and 1 in a box 1 wide give 0.5, so they meet in the middle.
    const float fit = std::min((to - from) / std::max(low + high, 1e-6f), 1.0f);
    at[0] = from;
    at[1] = from + low * fit;
    at[2] = to - high * fit;
    at[3] = to;
    part[0] = 0;
    part[1] = low / whole;
    part[2] = 1 - high / whole;
    part[3] = 1;
  }

  float PartAt(float place) const {
    int i = 0;
    while (i < 2 && place > at[i + 1]) ++i;
    const float length = at[i + 1] - at[i];
    return length > 0 ? Lerp(part[i], part[i + 1], (place - at[i]) / length) : part[i];
  }

  // Nothing before and behind these places. An end that is left whole goes on into the picture's clear margin.
  void Cut(float from, float to, float margin) {
    const Slices whole = *this;
    for (int i = 0; i < 4; ++i) {
      at[i] = std::clamp(at[i], from, to);
      part[i] = whole.PartAt(at[i]);
    }
    if (at[0] == whole.at[0]) Widen(0, 1, -margin);
    if (at[3] == whole.at[3]) Widen(3, -1, margin);
  }

 private:
  void Widen(int end, int step, float margin) {
    int next = end + step;  // where there is no border, its two lines go together
    while (part[next] == part[end] && next != 3 - end) next += step;
    if (part[next] == part[end]) return;
    // The margin at the scale of the stretch beside it: where 0.25 of the picture takes 1, a
    // margin of 0.1 takes 0.4.
    const float length = margin * (at[next] - at[end]) / (part[next] - part[end]);
    for (int i = end; i != next; i += step) {
      at[i] += length;
      part[i] += margin;
    }
  }
};

}  // namespace

// Nine parts that share their corners.
void DrawList::AddSliced(const Sprite& sprite, Box box, Box left) {
  // Four rows of four points; 0 1 5 4 goes around one part. The last part starts at 10 and gives
  // 10 11 15, 10 15 14.
  static constexpr auto parts = [] {
    std::array<uint32_t, 54> indices{};
    size_t next = 0;
    for (uint32_t row = 0; row < 3; ++row)
      for (uint32_t column = 0; column < 3; ++column)
        for (const uint32_t corner : {0, 1, 5, 0, 5, 4}) indices[next++] = row * 4 + column + corner;
    return indices;
  }();
  const Picture picture = PictureOf(sprite, sprite.size);
  Slices x(box.min.x, box.max.x, sprite.border.x, sprite.border.z, sprite.size.x);
  Slices y(box.min.y, box.max.y, sprite.border.y, sprite.border.w, sprite.size.y);
  x.Cut(left.min.x, left.max.x, picture.margin.x);
  y.Cut(left.min.y, left.max.y, picture.margin.y);
  const uint32_t packed = Packed({});
  const Vec2 size = picture.area.Size();
  const std::span<Vertex> added = Add(picture.texture, 16, parts);
  for (int row = 0; row < 4; ++row)
    for (int column = 0; column < 4; ++column)
      added[row * 4 + column] =
          MakeVertex({x.at[column], y.at[row]}, picture.area.min + Vec2(x.part[column], y.part[row]) * size, packed);
}

void DrawList::AddSprite(const Sprite& sprite, Box box, DrawMode mode, Box shown) {
  const Box left = box.Within(shown);
  if (left.IsEmpty()) return;
  if (mode == DrawMode::Sliced && sprite.border != Vec4(0)) return AddSliced(sprite, box, left);
  const bool isTiled = mode == DrawMode::Tiled;
  // Tiled parts count in sprites: a box 5 wide with a sprite 2 wide ends at 2.5. Otherwise the
  // whole box is 1, and 3 of 4 shown ends at 0.75.
  const Vec2 scale = (isTiled ? box.Size() / sprite.size : Vec2(1)) / box.Size();
  AddBox(isTiled ? PatternOf(sprite) : PictureOf(sprite, box.Size()),
         {(left.min - box.min) * scale, (left.max - box.min) * scale}, left);
}

}  // namespace Engine
