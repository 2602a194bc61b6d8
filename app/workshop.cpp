// Tools for making the game, each with a scene of its own: how many bodies a machine can bear, and how effects look
// side by side.
#include "commons/talvero.h"
#include "engine/data/assets.h"
#include "engine/data/describe.h"
#include "engine/input.h"
#include "engine/physics/physics.h"
#include "engine/random.h"
#include "engine/ui/ui.h"

namespace Talvero::Ottrel {

class StressTestSpawner : public Component {
 public:
  std::vector<Ref<Body>> templates;
  Ref<BoxCollider> spawnArea;
  int batchCount = 50;
  float force = 10;
  Ref<Button> cycleButton, spawnButton, clearButton, applyForceButton;
  Ref<Text> cycleText, spawnedText;

  void OnStart() override {
    cycleButton->clicked.Add(*this, [this] { Choose((current + 1) % templates.size()); });
    spawnButton->clicked.Add(*this, [this] { Spawn(); });
    clearButton->clicked.Add(*this, [this] { Clear(); });
    applyForceButton->clicked.Add(*this, [this] { ApplyForce(); });
    Choose(0);
    ShowCount();
  }
  DESCRIBE(StressTestSpawner, (Component), templates, spawnArea, batchCount, force, cycleButton, spawnButton,
           clearButton, applyForceButton, cycleText, spawnedText)

 private:
  void Choose(size_t index) {
    current = index;
    cycleText->text = templates[current]->object->name;
  }

  void Spawn() {
    const Box area = spawnArea->Bounds();
    for (int i = 0; i < batchCount; ++i) {
      const Vec2 place{Random::Range(area.min.x, area.max.x), Random::Range(area.min.y, area.max.y)};
      bodies.push_back(&Clone(*templates[current], Vec3(place, 0), 0));
    }
    ShowCount();
  }

  void Clear() {
    for (const Ref<Body>& body : bodies)
      if (body) Destroy(*body->object);
    bodies.clear();
    ShowCount();
  }

  void ApplyForce() {
    for (const Ref<Body>& body : bodies)
      if (body) body->Push(Random::InCircle() * force, Force::Impulse);
  }

  void ShowCount() { spawnedText->text = fmt::format("Count: {}", bodies.size()); }

  std::vector<Ref<Body>> bodies;
  size_t current = 0;
};

// The space key shows them all, again and again.
class VfxTest : public Component {
 public:
  std::vector<Ref<SceneObject>> effects;
  void Update() override {
    if (!Input::WasPressed("Space")) return;
    for (const Ref<SceneObject>& old : created)
      if (old) Destroy(*old);
    created.clear();
    constexpr float First = -15, Apart = 10;
    for (const Ref<SceneObject>& effect : effects)
      created.push_back(&Clone(*effect, Vec3(First + Apart * static_cast<float>(created.size()), 0, 0), 0));
  }
  DESCRIBE(VfxTest, (Component), effects)

 private:
  std::vector<Ref<SceneObject>> created;
};

REGISTER(StressTestSpawner)
REGISTER(VfxTest)

}  // namespace Talvero::Ottrel
