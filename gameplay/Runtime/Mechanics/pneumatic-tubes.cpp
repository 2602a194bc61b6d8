#include "gameplay/Runtime/Mechanics/pneumatic-tubes.h"

#include "commons/Runtime/Engine/message-bus.h"
#include "commons/Runtime/Trajectories/trajectories.h"
#include "commons/Runtime/Vfx/vfx.h"
#include "engine/data/describe.h"
#include "engine/random.h"
#include "gameplay/Runtime/Mechanics/held-bodies.h"
#include "gameplay/Runtime/Physics/damageable.h"
#include "gameplay/Runtime/Turns/delayed-execution.h"
#include "gameplay/announce.h"

namespace Talvero::Ottrel::Gameplay {

struct PneumaticTubeCollisionContext {
  Ref<PneumaticTube> Tube;
  Ref<Engine::Body> Body;
};

// On its way to the mouth. A hero's ability runs on meanwhile.
struct PneumaticTubeCaptureContext {
  Ref<PneumaticTube> Tube;
  Ref<Engine::Body> Body;
  Vec2 StartPoint{0};
  Vec3 OwnScale{1}, ShownScale{1};
  float ElapsedTime = 0;  // seconds
};

class PneumaticTubeCaptureQueue final : public HeldBodies<PneumaticTubeCaptureContext> {
 public:
  using HeldBodies::HeldBodies;

 protected:
  void LeaveNoTrace(const PneumaticTubeCaptureContext& held) override {
    HeldBodies::LeaveNoTrace(held);
    held.Body->object->SetLocalScale(held.OwnScale);
  }
};

// Inside.
struct PneumaticTubeContext {
  Ref<PneumaticTube> Tube;
  Ref<Engine::Body> Body;
  float ElapsedTime = 0;  // seconds since its turn came
};

class PneumaticTubeQueue final : public HeldBodies<PneumaticTubeContext> {
 public:
  using HeldBodies::HeldBodies;
  bool StopsRunningAbilities() const override { return true; }
};

class PneumaticTubeSystem final : public GameplaySystemBase {
 public:
  void Initialize() override;
  void Update(float deltaTime) override;

 private:
  void Take(const PneumaticTubeCollisionContext& caught);
  void SuckIn(PneumaticTubeCaptureContext& caught, float deltaTime);
  void Travel(PneumaticTubeContext& inside, float deltaTime);
  void BlowOut(const PneumaticTubeContext& inside);
  void LetPassWalls(const PneumaticTube& tube, const Body& body);

  Needs<PneumaticTubeCaptureQueue> captures;
  Needs<PneumaticTubeQueue> queue;
  Needs<DelayedExecutionQueue> delayed;
  Needs<VfxPoolManager> vfxPools;
};

// On the trigger at a tube's mouth.
class PneumaticTubeCapture : public Component {
 public:
  Ref<PneumaticTube> tube;
  LayerMask instaKillLayer;  // of what dies in there
  void OnTriggerEnter(Collider& other) override;
  DESCRIBE(PneumaticTubeCapture, (Component), tube, instaKillLayer)
};

// --- the tube

// A few authored points become a smooth line.
static std::vector<Vec2> Smooth(const std::vector<Vec2>& path) {
  constexpr int Steps = 12;
  std::vector<Vec2> smooth;
  const int last = static_cast<int>(path.size()) - 1;
  const auto at = [&](int i) {  // beyond its ends it goes straight on
    if (i < 0) return path[0] * 2.0f - path[1];
    if (i > last) return path[last] * 2.0f - path[last - 1];
    return path[i];
  };
  for (int i = 0; i < last; ++i)
    for (int step = 0; step < Steps; ++step)
      smooth.push_back(CatmullRomCurve{at(i - 1), at(i), at(i + 1), at(i + 2)}.GetPoint(float(step) / Steps));
  smooth.push_back(path[last]);
  return smooth;
}

void PneumaticTube::OnCreated() {
  if (path.size() < 2) throw std::invalid_argument("A tube needs a path");
  const std::vector<Vec2> line = Smooth(path);
  for (const Ref<LineRenderer>& look : looks) look->points = line;
  const auto close = [&](SceneObject& end, Vec2 place, Vec2 before) {
    end.SetLocalPosition(place);
    end.SetRight(object->World().Direction(place - before));
  };
  close(*mouth, line[0], line[1]);
  close(*exitPoint, line.back(), line[line.size() - 2]);
}

void PneumaticTube::ShowLoad(float travelled, bool othersWait) {
  travelling.place = travelled;
  travelling.target = bulgePower;
  waiting.target = othersWait ? bulgePower : 0;
}

void PneumaticTube::Update() {
  constexpr float Smallest = 0.001f, HalfLength = 0.12f;
  if (std::max({travelling.size, travelling.target, waiting.size, waiting.target}) < Smallest) return;
  Curve width = Curve::Constant(1);
  for (Bulge* bulge : {&waiting, &travelling}) {
    bulge->size = Lerp(bulge->size, bulge->target, Time::Delta() * lerpSpeed);
    bulge->target = 0;  // until it is told again
    if (bulge->size < Smallest) continue;
    const float from = std::max(bulge->place - HalfLength, width.Duration() + 0.001f);
    width.keys.push_back({from, 1});
    width.keys.push_back({std::max(bulge->place, from + 0.001f), 1 + bulge->size});
    width.keys.push_back({bulge->place + HalfLength, 1});
  }
  for (const Ref<LineRenderer>& look : looks) look->widthOverLength = width;
}

void PneumaticTubeCapture::OnTriggerEnter(Collider& other) {
  if (instaKillLayer.Has(other.object->Layer())) {
    if (const Ref<Damageable> victim = other.object->Get<Damageable>()) victim->InstaKill();
    return;
  }
  const Ref<Body> body = other.GetBody();
  if (!body || body->Type() != BodyType::Dynamic || other.object->Get<CannotBeSucked>()) return;
  MessageBus<PneumaticTubeCollisionContext>::SendMessage({tube, body});
}

// --- what is in it

void PneumaticTubeSystem::Initialize() {
  MessageBus<PneumaticTubeCollisionContext>::RegisterListener(
      *this, [this](const PneumaticTubeCollisionContext& caught) { Take(caught); });
}

void PneumaticTubeSystem::Take(const PneumaticTubeCollisionContext& caught) {
  if (!caught.Body->Simulated()) return;
  Capture(*caught.Body);
  const Vec3 scale = caught.Body->object->LocalScale();
  captures->Create({.Tube = caught.Tube,
                    .Body = caught.Body,
                    .StartPoint = caught.Body->Position(),
                    .OwnScale = scale,
                    .ShownScale = scale});
}

// What a tube has held that is destroyed falls down where it is.
template <class TContext>
static void LetFall(HeldBodies<TContext>& queue, const TContext& held) {
  if (!held.Body) return queue.SafeRemove(held);
  queue.Forget(held.Body);
  Release(*held.Body, held.Body->Position(), Vec2(0));
}

void PneumaticTubeSystem::Update(float deltaTime) {
  for (PneumaticTubeContext& inside : queue->Values())
    inside.Body&& inside.Tube ? Travel(inside, deltaTime) : LetFall(*queue, inside);
  for (PneumaticTubeCaptureContext& caught : captures->Values())
    caught.Body&& caught.Tube ? SuckIn(caught, deltaTime) : LetFall(*captures, caught);
}

void PneumaticTubeSystem::SuckIn(PneumaticTubeCaptureContext& caught, float deltaTime) {
  const PneumaticTube& tube = *caught.Tube;
  SceneObject& object = *caught.Body->object;
  caught.ElapsedTime += deltaTime;
  const float t = tube.captureDuration > 0 ? Clamp01(caught.ElapsedTime / tube.captureDuration) : 1;
  object.SetPosition(Lerp(caught.StartPoint, Flat(tube.mouth->Position()), tube.captureMovementCurve(t)));
  // Something else may change its size meanwhile: a blowfish lets out his air.
  if (object.LocalScale() != caught.ShownScale) caught.OwnScale = object.LocalScale();
  caught.ShownScale = caught.OwnScale * tube.captureScaleCurve(t);
  object.SetLocalScale(caught.ShownScale);
  if (t < 1) return;
  vfxPools->Show(tube.passVfx, tube.mouth->Position());
  object.SetActive(false);
  object.SetLocalScale(caught.OwnScale);
  queue->Create({.Tube = caught.Tube, .Body = caught.Body});
  captures->SafeRemove(caught);
}

// Only the first one moves; the others wait behind it.
void PneumaticTubeSystem::Travel(PneumaticTubeContext& inside, float deltaTime) {
  const auto isInSameTube = [&](const PneumaticTubeContext& other) { return other.Body && other.Tube == inside.Tube; };
  if (queue->FirstOrDefault(isInSameTube) != &inside) return;
  PneumaticTube& tube = *inside.Tube;
  inside.ElapsedTime += deltaTime;
  const bool othersWait =
      queue->Any([&](const PneumaticTubeContext& other) { return &other != &inside && isInSameTube(other); });
  tube.ShowLoad(Clamp01(inside.ElapsedTime / tube.queueDuration), othersWait);
  if (inside.ElapsedTime < tube.queueDuration) return;
  queue->SafeRemove(inside);
  BlowOut(inside);
}

void PneumaticTubeSystem::BlowOut(const PneumaticTubeContext& inside) {
  const PneumaticTube& tube = *inside.Tube;
  const float turn = Random::Range(-tube.exitConeAngle / 2, tube.exitConeAngle / 2);
  Release(*inside.Body, Flat(tube.exitPoint->Position()), Rotated(tube.exitPoint->Right(), turn) * tube.exitVelocity);
  LetPassWalls(tube, *inside.Body);
  vfxPools->Show(tube.passVfx, tube.exitPoint->Position());
}

// For a moment, so that it isn't caught in the end that it comes out of.
void PneumaticTubeSystem::LetPassWalls(const PneumaticTube& tube, const Body& body) {
  const auto ignore = [](const std::vector<Ref<Collider>>& walls, const std::vector<Ref<Collider>>& passing, bool on) {
    for (const Ref<Collider>& wall : walls)
      for (const Ref<Collider>& collider : passing)
        if (wall && collider) Physics::IgnoreContacts(*wall, *collider, on);
  };
  const auto walls = tube.object->GetAllInChildren<Collider>();
  const auto passing = body.Colliders();
  ignore(walls, passing, true);
  delayed->Create({.Delay = 1, .Action = [=] { ignore(walls, passing, false); }});
}

REGISTER(PneumaticTube)
REGISTER(PneumaticTubeCapture)
REGISTER(CannotBeSucked)

ROOM_SYSTEMS(PneumaticTubeSystem)
ROOM_QUEUE(PneumaticTubeCaptureQueue, 8)
ROOM_QUEUE(PneumaticTubeQueue, 8)

}  // namespace Talvero::Ottrel::Gameplay
