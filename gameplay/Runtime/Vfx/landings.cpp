// Towers that tip over are felt as well: where a block lands, dust rises and it knocks. What is larger blows dust along
// the ground, and what is heavy makes the room tremble.
#include "commons/Runtime/Engine/message-bus.h"
#include "commons/Runtime/Feedback/feedback.h"
#include "commons/Runtime/Vfx/vfx.h"
#include "game-commons/layer-constants.h"
#include "gameplay/Runtime/Blocks/block.h"
#include "gameplay/Runtime/Characters/character.h"
#include "gameplay/Runtime/Explosions/explosions.h"
#include "gameplay/announce.h"

namespace Talvero::Ottrel::Gameplay {

class Landings final : public GameplaySystemBase {
 public:
  void Initialize() override {
    MessageBus<DamageContext>::RegisterListener(*this, [this](const DamageContext& hit) { OnHit(hit); });
  }

 private:
  void OnHit(const DamageContext& hit);
  void BlowDust(Vec2 landed);

  Needs<VfxPoolManager> vfxPools;
  Needs<IFeedbackController> feedback;
  Needs<ActiveScreenShakes> screenShakes;
  float lastKnock = -INFINITY;  // game time
};

// Impacts are kilograms times metres a second.
constexpr float FeltLanding = 2.5f, LargeLanding = 4.5f, HeavyLanding = 8, HeaviestLanding = 24;
constexpr float BetweenKnocks = 0.07f;  // seconds: a tower that falls is a rumble, not a rattle

void Landings::OnHit(const DamageContext& hit) {
  const Contact& contact = *hit.Collision;
  if (Time::Now() - lastKnock < BetweenKnocks || !As<Block>(hit.Target)) return;
  const float impact = glm::length(contact.relativeVelocity) * hit.Target->GetBody()->Mass();
  if (impact < FeltLanding || contact.otherObject->Get<Caster>()) return;  // heroes show their hits themselves
  lastKnock = Time::Now();
  const float strength = Clamp01(impact / HeaviestLanding);
  vfxPools->Show(impact < HeavyLanding ? "landing-dust" : "heavy-landing-dust", Vec3(contact.points[0], -1));
  if (impact >= LargeLanding) BlowDust(contact.points[0]);
  feedback->PlayFeedbackCustom("block_lands", std::lerp(0.35f, 1.0f, std::sqrt(strength)));
  if (impact < HeavyLanding) return;
  screenShakes->Create({.Parameters = {.Duration = 0.2f,
                                       .Frequency = 60,
                                       .AmplitudeX = 0.02f * strength,
                                       .AmplitudeY = 0.12f * strength,
                                       .CameraShakeIntensity = 1}});
}

// To both sides of what has come down, even if it lies on the pieces of what was below it.
void Landings::BlowDust(Vec2 landed) {
  constexpr float Above = 0.2f, Deepest = 2.5f;
  const std::optional<Hit> ground = Physics::Raycast(landed + Vec2(0, Above), Vec2(0, -1), Deepest,
                                                     {.layers = LayerConstants::TerrainMask(), .forShow = true});
  if (!ground) return;
  if (const Ref<PoolableVfx> dust = vfxPools->Show("ground-dust", Vec3(ground->point, -1)))
    dust->object->SetUp(ground->normal);
}

ROOM_SYSTEMS(Landings)

}  // namespace Talvero::Ottrel::Gameplay
