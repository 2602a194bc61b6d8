/*
 * Draws the textures, sprites, plain boxes and color gradients of interface elements. Each Draw
 * takes its box from the Rect on the same object and hands boxes, sprites or triangles to the draw
 * list; Image first works out how much of its box is filled, then picks a pie, a sprite or a plain
 * box.
 */
#include <cmath>

#include "engine/data/describe.h"
#include "engine/drawing/draw-list.h"
#include "engine/ui/ui.h"

namespace Engine {

REGISTER(Graphic)
REGISTER(Image)
REGISTER(TextureImage)
REGISTER(Shade)

static constexpr Box Whole{{0, 0}, {1, 1}};

Box Graphic::LocalBounds() const { return object->Get<Rect>()->Local(); }

void TextureImage::Draw(DrawList& list) {
  if (texture) list.AddBox({texture.get(), area}, Whole, LocalBounds());
}

// The largest box of the sprite's own shape in the middle of another.
static Box KeepShape(const Sprite& sprite, Box box) {
  // A sprite of 100 by 50 in a box of 200 by 200 gives the ratios 2 and 4; the smaller one keeps
  // it inside, at 200 by 100.
  const Vec2 fitting = box.Size() / sprite.size;
  return Box::Around(box.Center(), sprite.size * std::min(fitting.x, fitting.y));
}

static Box FilledPart(Box box, Fill fill, float amount) {
  if (fill == Fill::Horizontal) box.max.x = Lerp(box.min.x, box.max.x, amount);
  if (fill == Fill::Vertical) box.max.y = Lerp(box.min.y, box.max.y, amount);
  return box;
}

// A fan around the middle, from the top through the corners it passes.
static void AddPie(DrawList& list, const Picture& picture, Box box, float amount) {
  // Room for a nearly full turn: the middle, the top, four box corners and the end make 7 corners
  // and 5 triangles. An amount of 0.3 passes just the corner at 0.125 and makes 2 triangles.
  std::array<Corner, 7> corners;
  std::array<uint32_t, 15> triangles;
  int count = 0;
  auto add = [&](Vec2 part) { corners[count++] = {.point = box.min + part * box.Size(), .texturePoint = part}; };
  auto addEdge = [&](float turn) {
    const Vec2 way = Rotated({0, 1}, -360 * turn);
    // Dividing by the longer part pushes the direction out to the edge of a unit square, which add
    // then stretches to the box.
    add(Vec2(0.5f) + way * 0.5f / std::max(std::abs(way.x), std::abs(way.y)));
  };
  add(Vec2(0.5f));
  addEdge(0);
  for (float corner = 0.125f; corner < amount; corner += 0.25f) addEdge(corner);
  addEdge(amount);

  for (int i = 2; i < count; ++i) {
    uint32_t* triangle = &triangles[3 * (i - 2)];
    triangle[0] = 0, triangle[1] = i - 1, triangle[2] = i;
  }
  list.AddTriangles(picture, std::span(corners).first(count), std::span(triangles).first(3 * (count - 2)));
}

void Image::Draw(DrawList& list) {
  const Box box = sprite && keepShape ? KeepShape(*sprite, LocalBounds()) : LocalBounds();
  const float amount = fill == Fill::None ? 1 : Clamp01(fillAmount);
  if (amount <= 0) return;
  if (fill == Fill::Radial && amount < 1) {
    AddPie(list, sprite ? list.PictureOf(*sprite, box.Size()) : Picture{}, box, amount);
  } else if (sprite) {
    // A sliced one keeps its round end, others are cut off.
    const Box shown = FilledPart(box, fill, amount);
    const bool grows = mode == DrawMode::Sliced && sprite->border != Vec4(0);
    list.AddSprite(*sprite, grows ? shown : box, mode, shown);
    if (!sprite->over) return;
    // The sprite on top isn't tinted, but it fades with the image.
    list.color = {1, 1, 1, list.color.a};
    list.AddSprite(*sprite->over, grows ? shown : box, mode, shown);
  } else {
    list.AddBox({}, Whole, FilledPart(box, fill, amount));
  }
}

void Shade::Draw(DrawList& list) {
  const Box box = LocalBounds();
  const Corner corners[] = {{.point = box.min, .color = bottom},
                            {.point = {box.max.x, box.min.y}, .color = bottom},
                            {.point = box.max, .color = top},
                            {.point = {box.min.x, box.max.y}, .color = top}};
  static constexpr uint32_t triangles[] = {0, 1, 2, 0, 2, 3};
  list.AddTriangles({}, corners, triangles);
}

// In a box from -50 to 50 a fillAmount of 0.25 gives x = -50 + 0.25 * 100 = -25, at half the
// height.
Vec3 Image::FillEdge() const {
  const Box box = LocalBounds();
  return object->ToWorld({Lerp(box.min.x, box.max.x, fillAmount), box.Center().y, 0});
}

}  // namespace Engine
