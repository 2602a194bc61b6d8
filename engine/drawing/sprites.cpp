// What all renderers share, and those of single pictures.
#include "engine/data/describe.h"
#include "engine/drawing/draw-list.h"

namespace Engine {

Box Renderer::Bounds() const { return object->World().Around(LocalBounds()); }

Material& Renderer::OwnMaterial() {
  if (!own || own != material)
    own = material = material ? std::make_shared<Material>(*material) : std::make_shared<Material>();
  return *own;
}

Box SpriteRenderer::LocalBounds() const {
  if (!sprite) return {};
  const Vec2 whole = mode == DrawMode::Simple ? sprite->size : size;
  return {-sprite->pivot * whole, (Vec2(1) - sprite->pivot) * whole};
}

void SpriteRenderer::Draw(DrawList& list) {
  if (!sprite) return;
  if (flipX) list.place.x = -list.place.x;
  if (flipY) list.place.y = -list.place.y;
  list.AddSprite(*sprite, LocalBounds(), mode);
}

REGISTER(Renderer)
REGISTER(SortingGroup)
REGISTER(SpriteRenderer)
REGISTER(CutMask)

}  // namespace Engine
