// What the gallery's page about physics is made of.
#include "commons/talvero.h"
#include "engine/data/describe.h"
#include "engine/drawing/render.h"
#include "engine/physics/physics.h"
#include "engine/time.h"

namespace Talvero::Ottrel {

// Gives its object the shape of its collider, and draws over it the thin line that others touch.
class ShapeOfCollider : public Component {
 public:
  std::shared_ptr<Surface> surface;  // none: only the line
  Color line{1, 1, 1, 0.9f};
  float width = 0.035f;

  void OnCreated() override {
    const Collider& collider = *object->Get<Collider>();
    if (surface) {
      auto& shape = object->Add<ShapeRenderer>();
      shape.paths = collider.Outline();
      shape.surface = surface;
    }
    for (std::vector<Vec2>& path : collider.Outline()) AddLine(path);
  }
  DESCRIBE(ShapeOfCollider, (Component), surface, line, width)

 private:
  void AddLine(std::vector<Vec2>& path) {
    auto& outline = object->Add<LineRenderer>();
    if (!object->Get<EdgeCollider>()) path.insert(path.end(), {path[0], path[1]});
    outline.points = std::move(path);
    outline.color = line;
    outline.width = width;
    outline.order = 1;
  }
};
REGISTER(ShapeOfCollider)

// Lights up when something comes into its trigger, and goes out slowly.
class LitByVisitors : public Component {
 public:
  Ref<SpriteRenderer> light;
  float seconds = 1;

  void OnTriggerEnter(Collider&) override { brightness = 1; }
  void Update() override {
    light->color.a = brightness;
    brightness = MoveTowards(brightness, 0, Time::Delta() / seconds);
  }
  DESCRIBE(LitByVisitors, (Component), light, seconds)

 private:
  float brightness = 0;
};
REGISTER(LitByVisitors)

}  // namespace Talvero::Ottrel
