// For developers: with F3 a room shows, beside all outlines, what moves its bodies and what holds them, where belts
// take them, how much they can still bear, how far explosions reach and where enemies may stand.
#include "commons/Runtime/Engine/debug-draw.h"
#include "commons/Runtime/Utilities/Fps/frame-rate.h"
#include "engine/data/describe.h"
#include "game-commons/Runtime/Modifiers/modifiers.h"
#include "gameplay/Runtime/Explosions/explosions.h"
#include "gameplay/Runtime/Modifiers/modifier-cache.h"
#include "gameplay/Runtime/Physics/damageable.h"
#include "gameplay/Runtime/Rooms/slots.h"
#include "gameplay/announce.h"
#include "gameplay/rendering-stack.h"

namespace Talvero::Ottrel::Gameplay {

static constexpr Color Red{1, 0.2f, 0.2f}, Green{0, 1, 0}, Yellow{1, 0.92f, 0.016f}, White{};

class RoomDrawingSystem final : public GameplaySystemBase, public IExplosionListener {
 public:
  void LateUpdate(float deltaTime) override;
  void OnExplosion(const ExplosionParameters& parameters, Vec3 position) override;

 private:
  void ShowFigures(int bodies);

  Needs<ModifierCache> modifiers;
  Needs<FPSProvider> frameRate;
  NeedsRef<RenderingStack> rendering;
  Ref<Text> figures;
};

static void Show(const Body& body) {
  constexpr float SecondsAhead = 0.2f;  // where it will be then
  const Vec2 center = body.CenterOfMass();
  DebugDraw::DrawX(center, 0.08f, Yellow);
  if (glm::length(body.Velocity()) > 0.1f)
    DebugDraw::DrawDirectedLine(center, center + body.Velocity() * SecondsAhead, 0.2f, Yellow);
}

// Put on a belt the first time that it is drawn. Shows where the belt takes the bodies that lie on it.
class SlideRotationOrienter final : public Component {
 public:
  void OnContactStay(const Contact& contact) override {
    if (!Graphics::ShowsColliders() || !contact.otherBody) return;
    constexpr float Length = 2;
    const Vec2 along{contact.normal.y, -contact.normal.x};
    const float side = glm::dot(along, contact.otherBody->Velocity()) < 0 ? -1 : 1;
    for (const Vec2 point : std::span(contact.points).first(contact.pointCount))
      DebugDraw::DrawDirectedLine(point, point + along * (side * Length), 0.1f, Green);
  }
  DESCRIBE(SlideRotationOrienter, (Component))
};

static void Show(const SurfaceEffector& belt) {
  if (!belt.object->Get<SlideRotationOrienter>()) belt.object->Add<SlideRotationOrienter>();
}

static void Show(const Joint& joint) {
  const Vec2 end =
      joint.connected ? joint.connected->object->World().Point(joint.connectedAnchor) : joint.connectedAnchor;
  Graphics::DebugLine(joint.object->World().Point(joint.anchor), end, White);
  DebugDraw::DrawX(end, 0.12f, White);
}

// A bar above it, as long as what it can still bear.
static void Show(const Damageable& target) {
  constexpr float Width = 0.8f;
  const Vec2 left = Flat(target.object->Position()) + Vec2(-Width / 2, 0.3f);
  const Vec2 end = left + Vec2(Width * Clamp01(target.Hp() / target.hp), 0);
  Graphics::DebugLine(left, end, Green);
  Graphics::DebugLine(end, left + Vec2(Width, 0), Red);
}

static void Show(const EnemySlot& slot) {
  const float size = EnemySlot::GetEnemySize(slot.type);
  DebugDraw::DrawBox(slot.GetSpawnPosition(), Vec2(size), slot.prioritySlot ? Green : Red);
}

template <class T>
static int ShowAll() {
  const std::vector<Ref<T>> all = FindAll<T>();
  for (const Ref<T>& one : all) Show(*one);
  return static_cast<int>(all.size());
}

void RoomDrawingSystem::LateUpdate(float deltaTime) {
  if (figures) figures->object->SetActive(Graphics::ShowsColliders());
  if (!Graphics::ShowsColliders()) return;
  ShowAll<Joint>();
  ShowAll<SurfaceEffector>();
  ShowAll<Damageable>();
  ShowAll<EnemySlot>();
  ShowFigures(ShowAll<Body>());
}

void RoomDrawingSystem::ShowFigures(int bodies) {
  if (!figures) {
    SceneObject& line = CreateObject("Figures", &*rendering->UiCanvas->object);
    Rect& place = line.Add<Rect>();
    place.SetAnchors({1, 0});
    place.SetPivot({1, 0});
    place.SetPosition({-24, 16});
    place.SetSizeDelta({900, 60});
    figures = &line.Add<Text>();
    figures->size = 40;
    figures->align = Align::Right;
    figures->outline = {0, 0, 0, 1};
    figures->outlineWidth = 5;
  }
  figures->text =
      fmt::format("{} frames a second, {} draw calls, {} bodies", frameRate->Current(), Graphics::DrawCalls(), bodies);
}

void RoomDrawingSystem::OnExplosion(const ExplosionParameters& parameters, Vec3 position) {
  if (!Graphics::ShowsColliders()) return;
  const float wider = modifiers->GetFloatMultiplierValue<BoostAbilityRange>();
  DebugDraw::DrawCircle(Flat(position), parameters.Damage.Radius * wider, Red, 1);
  DebugDraw::DrawCircle(Flat(position), parameters.Impulse.Radius * wider, Yellow, 1);
}

REGISTER(SlideRotationOrienter)

ROOM_SYSTEMS(RoomDrawingSystem)

}  // namespace Talvero::Ottrel::Gameplay
