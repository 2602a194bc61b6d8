// What moves and changes on the gallery's pages about drawing.
#include <cmath>

#include "commons/talvero.h"
#include "engine/data/describe.h"
#include "engine/time.h"
#include "engine/ui/ui.h"

namespace Talvero::Ottrel {

// Goes round an ellipse.
class Circling : public Component {
 public:
  Vec2 radius{1, 1};
  float seconds = 2, start = 0;  // the start is a part of the whole way
  void OnStart() override { middle = Flat(object->LocalPosition()); }
  void Update() override {
    const float angle = (Time::Now() / seconds + start) * 2 * Pi;
    object->SetLocalPosition(middle + radius * Vec2(std::cos(angle), std::sin(angle)));
  }
  DESCRIBE(Circling, (Component), radius, seconds, start)

 private:
  Vec2 middle{0};
};
REGISTER(Circling)

// Takes a number of its renderer's material through a curve, again and again.
class ChangingNumber : public Component {
 public:
  std::string number;
  Curve curve = Curve::Linear(0, 1);
  void Update() override {
    object->Get<Renderer>()->OwnMaterial().SetFloat(number, curve(std::fmod(Time::Now(), curve.Duration())));
  }
  DESCRIBE(ChangingNumber, (Component), number, curve)
};
REGISTER(ChangingNumber)

// Takes the colours out of the whole frame and gives them back.
class FadingWorld : public Component {
 public:
  Curve saturation;
  void OnCreated() override { effect->effect = MaterialEffect::Saturation; }
  void OnEnabled() override { Graphics::SetScreenEffect(effect); }
  void OnDisabled() override { Graphics::SetScreenEffect(nullptr); }
  void Update() override { effect->SetFloat("_Saturation", saturation(std::fmod(Time::Now(), saturation.Duration()))); }
  DESCRIBE(FadingWorld, (Component), saturation)

 private:
  std::shared_ptr<Material> effect = std::make_shared<Material>();
};
REGISTER(FadingWorld)

// Grows from nothing to its size and begins anew.
class Pulsing : public Component {
 public:
  float size = 1, seconds = 1;
  void Update() override { object->SetLocalScale(size * std::fmod(Time::Now(), seconds) / seconds); }
  DESCRIBE(Pulsing, (Component), size, seconds)
};
REGISTER(Pulsing)

// Shows on images what the camera of a studio sees, far away from the room.
class Portraits : public Component {
 public:
  Ref<SceneObject> studio;
  std::vector<Ref<TextureImage>> images;
  void OnCreated() override {
    built = &Clone(*studio);
    const Ref<Camera> camera = built->GetInChildren<Camera>();
    camera->target = Texture::Target(1024, 512);
    for (const Ref<TextureImage>& image : images) image->texture = camera->target;
  }
  void OnDestroyed() override {
    if (built) Destroy(*built);
  }
  DESCRIBE(Portraits, (Component), studio, images)

 private:
  Ref<SceneObject> built;
};
REGISTER(Portraits)

}  // namespace Talvero::Ottrel
