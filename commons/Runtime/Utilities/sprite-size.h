// Sprites whose size counts: those that grow with their collider, and those that are authored in world units.
#pragma once

#include "commons/talvero.h"
#include "engine/drawing/render.h"

namespace Talvero::Commons::inline Utilities {

// On the object of the sprite's renderer. The size is that of a sliced or tiled sprite, and the scale of any other.
class SpriteScaler : public Component {
 public:
  Vec2 Size() const;
  void GrowRelative(Vec2 sizeDelta);  // by so many of its first sizes

  void OnCreated() override;
  DESCRIBE(SpriteScaler, (Component))

 private:
  Ref<SpriteRenderer> renderer;
  Vec2 initialSize{0};
};

class WorldSpaceSprite : public Component {
 public:
  Vec2 size{1, 1};  // change it with SetSize
  Ref<SpriteRenderer> Renderer;

  void SetSize(Vec2 newSize);

  void OnStart() override { SetSize(size); }
  DESCRIBE(WorldSpaceSprite, (Component), size, Renderer)
};

}  // namespace Talvero::Commons::inline Utilities
