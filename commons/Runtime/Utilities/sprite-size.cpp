#include "commons/Runtime/Utilities/sprite-size.h"

#include "engine/data/describe.h"

namespace Talvero::Commons::inline Utilities {

REGISTER(SpriteScaler)
REGISTER(WorldSpaceSprite)

static bool HasSizeOfItsOwn(const SpriteRenderer& renderer) { return renderer.mode != DrawMode::Simple; }

void SpriteScaler::OnCreated() {
  renderer = object->Get<SpriteRenderer>();
  initialSize = Size();
}

Vec2 SpriteScaler::Size() const { return HasSizeOfItsOwn(*renderer) ? renderer->size : Flat(object->LocalScale()); }

void SpriteScaler::GrowRelative(Vec2 sizeDelta) {
  const Vec2 size = Size() + sizeDelta * initialSize;
  if (HasSizeOfItsOwn(*renderer))
    renderer->size = size;
  else
    object->SetLocalScale(Vec3(size, 1));
}

void WorldSpaceSprite::SetSize(Vec2 newSize) {
  size = newSize;
  if (HasSizeOfItsOwn(*Renderer)) {
    Renderer->object->SetLocalScale(1);
    Renderer->size = size;
  } else if (Renderer->sprite) {
    Renderer->object->SetLocalScale(Vec3(size / Renderer->sprite->size, 1));
  }
}

}  // namespace Talvero::Commons::inline Utilities
