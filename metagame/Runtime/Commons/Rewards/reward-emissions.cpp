#include "metagame/Runtime/Commons/Rewards/reward-emissions.h"

#include "commons/Runtime/Trajectories/trajectories.h"
#include "engine/assets.h"
#include "engine/describe.h"
#include "engine/random.h"

namespace Talvero::Metagame::Commons::inline Rewards {

constexpr int maxCount = 10;                                                                 // icons of one reward
constexpr float spawnRadius = 150;                                                           // in which they pop up
constexpr float spawnTime = 0.5f, spawnDelay = 0.1f, travelTime = 0.5f, travelDelay = 0.1f;  // in seconds

static Ref<RewardAnchor> FindAnchor(std::string_view resourceId) {
  for (const Ref<RewardAnchor>& anchor : FindAll<RewardAnchor>())
    if (anchor->resourceId == resourceId) return anchor;
  return {};
}

// Goes from 0 to 1, as long as the icon is there.
static Task<> Animate(Ref<SceneObject> icon, float seconds, std::function<void(float)> show) {
  for (float passed = 0; icon && passed < seconds; passed += Time::UnscaledDelta()) {
    show(passed / seconds);
    co_await NextFrame();
  }
  if (icon) show(1);
}

Task<> RewardEmissions::EmitAsync(std::string resourceId, int amount, Vec3 from) {
  const Ref<RewardAnchor> anchor = FindAnchor(resourceId);
  if (!anchor) co_return;
  std::vector<Task<>> flights;
  for (int i = 0; i < std::min(amount, maxCount); ++i) {
    SceneObject& icon = Clone(Assets::NeedTemplate("reward-icon"), root->Canvas->object);
    icon.Get<Image>()->sprite = icons->LoadSprite(resourceId);
    icon.SetPosition(from);
    flights.push_back(Fly(&icon, anchor, travelDelay * static_cast<float>(i)));
  }
  co_await All(flights);
}

Task<> RewardEmissions::Fly(Ref<SceneObject> icon, Ref<RewardAnchor> anchor, float wait) {
  const Vec3 center = icon->LocalPosition();
  const Vec3 start = center + Vec3(Random::InCircle() * spawnRadius, 0);
  co_await Animate(icon, spawnTime, [=](float way) {
    const float eased = 1 - (1 - way) * (1 - way);
    icon->SetLocalScale(eased);
    icon->SetLocalPosition(center + (start - center) * eased);
  });
  co_await RealSeconds(spawnDelay + wait);
  if (!icon || !anchor) co_return;
  const Vec3 end = icon->Parent()->ToLocal(anchor->object->Position());
  const Vec3 across = Vec3(start.y - end.y, end.x - start.x, 0) * Random::Range(-0.3f, 0.3f);
  const Talvero::Commons::QuadraticBezierTrajectory way(start, start + (end - start) * 0.4f + across, end);
  co_await Animate(icon, travelTime, [=](float time) {
    icon->SetLocalPosition(way.GetValue(time * time));
    icon->SetLocalScale(1 - 0.4f * time);
  });
  if (!icon) co_return;
  feedbacks->PlayFeedback("reward_collected");
  if (anchor) anchor->arrived.Raise();
  Destroy(*icon);
}

REGISTER(RewardAnchor)

}  // namespace Talvero::Metagame::Commons::inline Rewards
