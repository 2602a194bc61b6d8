#include "gameplay/Runtime/Explosions/earthquakes.h"

#include "engine/random.h"

namespace Talvero::Ottrel::Gameplay {

void EarthquakeSystem::FixedUpdate(float fixedDeltaTime) {
  for (ActiveEarthquake& earthquake : earthquakes->Values()) {
    if (earthquake.Elapsed <= 0) feedback->PlayFeedback(earthquake.Parameters.ActivationFeedback);
    Shake(earthquake);
    earthquake.Elapsed += fixedDeltaTime;
    if (earthquake.Elapsed < earthquake.Parameters.Duration) return;
    earthquakes->SafeRemove(earthquake);
  }
}

void EarthquakeSystem::Shake(const ActiveEarthquake& earthquake) const {
  const EarthquakeParameters& wave = earthquake.Parameters;
  const float angle = wave.Frequency * Time::Now();
  const auto noise = [](FloatRange range) { return Random::Range(range.Min, range.Max); };
  const Vec2 force(wave.AmplitudeX * (std::cos(angle) + noise(wave.AmplitudeNoiseX)),
                   wave.AmplitudeY * (std::sin(angle) + noise(wave.AmplitudeNoiseY)));
  const auto push = [&](const auto& things, float intensity) {
    for (const auto& thing : things)
      if (const Ref<Body> body = thing ? thing->GetBody() : nullptr)
        if (!earthquake.Bounds || earthquake.Bounds->Contains(body->CenterOfMass())) body->Push(force * intensity);
  };
  push(blocks->Blocks, wave.BlockIntensity);
  push(enemies->Enemies, wave.EnemyIntensity);
}

static void Execute(const ActivePushOnImpact& push) {
  std::array<Ref<Collider>, 50> buffer;
  for (const Ref<Collider>& collider : Physics::OverlapBox(push.Position, push.Area, 0, {}, buffer)) {
    const Ref<Body> body = collider->GetBody();
    if (!body || body->Type() != BodyType::Dynamic || body == push.Ignored) continue;
    const float way = body->Position().x - push.Position.x;
    const float nearness = push.XFalloff ? 1 - Clamp01(std::abs(way) / (push.Area.x / 2)) : 1;
    body->Push({(way < 0 ? -push.Impulse.x : push.Impulse.x) * nearness, push.Impulse.y}, Force::Impulse);
  }
}

void ActivePushOnImpactSystem::FixedUpdate(float fixedDeltaTime) {
  for (ActivePushOnImpact& push : pushes->Values()) {
    if (push.Delay > 0) {
      push.Delay -= fixedDeltaTime;
      continue;
    }
    Execute(push);
    pushes->SafeRemove(push);
  }
}

}  // namespace Talvero::Ottrel::Gameplay
