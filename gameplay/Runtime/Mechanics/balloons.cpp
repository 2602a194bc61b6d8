#include "gameplay/Runtime/Mechanics/balloons.h"

#include "commons/Runtime/Engine/message-bus.h"
#include "commons/Runtime/Vfx/vfx.h"
#include "engine/data/describe.h"
#include "engine/random.h"
#include "engine/scene/scene-scope.h"
#include "engine/time.h"
#include "gameplay/Runtime/Abilities/abilities.h"
#include "gameplay/Runtime/Blocks/fragments.h"
#include "gameplay/Runtime/Mechanics/hit-source.h"
#include "gameplay/Runtime/Rewards/room-rewards.h"
#include "metagame/Runtime/Commons/Resources/resource-settings.h"

namespace Talvero::Ottrel::Gameplay {

class BalloonSpawnRandom : public Balloon {
 public:
  std::vector<Ref<SceneObject>> templatesToSpawn;  // one of them, by lot
  Ref<SceneObject> customSpawnPoint;               // none: where the balloon was
  DESCRIBE(BalloonSpawnRandom, (Balloon), templatesToSpawn, customSpawnPoint)

 protected:
  void OnPopped() override;
};

bool Balloon::IsPoppedBy(const Body& body) const {
  return SourceOf(*body.object).has_value() && !body.object->Get<Fragment>();
}

void Balloon::OnTriggerEnter(Collider& other) {
  const Ref<Body> body = other.GetBody();
  if (body && IsPoppedBy(*body)) Pop();
}

void Balloon::Pop() {
  if (triggered && oneShot) return;
  triggered = true;
  if (childToTurnOff) childToTurnOff->SetActive(false);
  Ask<VfxPoolManager>(*this)->Show(vfxKey, object->Position());
  OnPopped();
}

void BalloonGold::OnPopped() {
  if (goldAmount <= 0) return;
  const std::string& gold = Ask<ResourceSettings>(*this)->goldResourceId;
  MessageBus<ResourceFoundContext>::SendMessage({{gold, goldAmount}, Flat(object->Position())});
}

void BalloonSpawnRandom::OnPopped() {
  if (templatesToSpawn.empty()) return;
  const SceneObject& chosen = *templatesToSpawn[Random::Range(0, static_cast<int>(templatesToSpawn.size()))];
  const SceneObject& place = customSpawnPoint ? *customSpawnPoint : *object;
  const SceneObject& spawned = Clone(chosen, place.Position(), 0);
  if (const Ref<Block> block = spawned.Get<Block>()) block->Initialize();
}

BalloonGravity::Floating* BalloonGravity::Find(const Ref<Body>& body) {
  for (const Ref<BalloonGravity>& balloon : FindAll<BalloonGravity>())
    for (Floating& each : balloon->floating)
      if (each.body == body) return &each;
  return nullptr;
}

void BalloonGravity::OnPopped() {
  object->Get<Collider>()->SetEnabled(false);  // it pops only once
  gravity = Ask<GravityScaleContexts>(*this);
  std::array<Ref<Collider>, 64> buffer;
  for (const Ref<Collider>& near : Physics::OverlapCircle(Flat(object->Position()), effectRadius, {}, buffer)) {
    const Ref<Body> body = near->GetBody();
    if (!body || !SourceOf(*body->object)) continue;
    const float seconds = Random::Range(minDurationSeconds, std::max(minDurationSeconds, maxDurationSeconds));
    if (Floating* known = Find(body)) {
      known->seconds += seconds;
    } else {
      floating.push_back({body, AbilityExecutionContext::NextSerial(), seconds, nullptr});
      if (attachedEffect) floating.back().effect = &Clone(*attachedEffect, body->object);
      gravity->Begin(floating.back().serial, body);
    }
    body->SetGravityScale(std::min(body->GravityScale(), gravityScaleDuringEffect));
  }
}

void BalloonGravity::Land(const Floating& each) {
  if (each.effect) Destroy(*each.effect);
  gravity->End(each.serial);
}

void BalloonGravity::Update() {
  std::erase_if(floating, [this](Floating& each) {
    const bool lands = (each.seconds -= Time::Delta()) <= 0 || !each.body;
    if (lands) Land(each);
    return lands;
  });
}

void BalloonGravity::OnDisabled() {
  for (const Floating& each : floating) Land(each);
  floating.clear();
}

REGISTER(BalloonGold)
REGISTER(BalloonGravity)
REGISTER(BalloonSpawnRandom)

}  // namespace Talvero::Ottrel::Gameplay
