#include "metagame/Runtime/Commons/Rewards/reward-emissions.h"

#include "commons/Runtime/Trajectories/trajectories.h"
#include "commons/Runtime/Utilities/duration-texts.h"
#include "engine/data/assets.h"
#include "engine/data/describe.h"
#include "engine/drawing/particles.h"
#include "engine/random.h"

namespace Talvero::Metagame::Commons::inline Rewards {

using namespace Talvero::Commons;

// One icon, and how all of them fly.
class RewardEmission : public Component {
 public:
  int maxCount = 10;                                   // icons of one reward
  float spawnRadius = 150;                             // in which they pop up
  float spawnTime = 0.5f, spawnDelay = 0.1f;           // seconds until they set off
  float travelTime = 0.5f, travelDelay = 0.1f;         // of one, and between two
  Curve entryScaleCurve, travelScaleCurve;             // over the time until they set off, and along the way
  Curve movementCurve;                                 // how far they have come, over the time of the way
  RandomQuadraticBezierParameters movementParameters;  // how their ways bend
  Ref<Text> text;
  Ref<SceneObject> infiniteSymbol;
  Ref<ParticleSystem> trailParticles;
  DESCRIBE(RewardEmission, (Component), maxCount, spawnRadius, spawnTime, spawnDelay, travelTime, travelDelay,
           entryScaleCurve, travelScaleCurve, movementCurve, movementParameters, text, infiniteSymbol, trailParticles)
};

// The uppermost one: a screen may show again what lies hidden below it.
static Ref<RewardAnchor> FindAnchor(std::string_view resourceId) {
  Ref<RewardAnchor> found;
  for (const Ref<RewardAnchor>& anchor : FindAll<RewardAnchor>())
    if (anchor->resourceId == resourceId) found = anchor;
  return found;
}

// Goes from 0 to 1, as long as the icon is there.
static Task<> Animate(Ref<RewardEmission> icon, float seconds, std::function<void(float)> show) {
  for (float passed = 0; icon && passed < seconds; passed += Time::UnscaledDelta()) {
    show(passed / seconds);
    co_await NextFrame();
  }
  if (icon) show(1);
}

std::shared_ptr<Sprite> RewardEmissions::GetSprite(std::string_view id) const {
  for (const RewardEmissionSpriteMapping& own : sprites->mappings)
    if (own.Id == id) return own.Sprite;
  return icons->LoadSprite(id);
}

RewardEmission& RewardEmissions::Spawn(std::shared_ptr<Sprite> sprite, Vec3 at) const {
  RewardEmission& icon = Clone(Assets::Component<RewardEmission>("reward-icon"), root->Canvas->object);
  icon.object->Get<Image>()->sprite = std::move(sprite);
  icon.object->SetPosition(at);
  return icon;
}

// The last one leaves first.
Task<> RewardEmissions::EmitAsync(std::string resourceId, int amount, Vec3 from, std::function<void()> onFirstArrived) {
  const Ref<RewardAnchor> anchor = FindAnchor(resourceId);
  if (!anchor || amount < 1) co_return;
  const RewardEmission& look = Assets::Component<RewardEmission>("reward-icon");
  std::vector<Task<>> flights;
  for (int left = std::min(amount, look.maxCount); left-- > 0;)
    flights.push_back(Fly(&Spawn(GetSprite(resourceId), from), anchor, look.spawnRadius,
                          look.travelDelay * static_cast<float>(left)));
  co_await flights.back();
  if (onFirstArrived) onFirstArrived();
  co_await All(flights);
}

Task<> RewardEmissions::EmitAsync(ResourceReceiptPtr receipt, Vec3 from) {
  if (const auto change = std::dynamic_pointer_cast<const TransactionReceipt>(receipt))
    co_return co_await EmitAsync(receipt->ResourceId, change->Delta(), from);
  const Ref<RewardAnchor> anchor = FindAnchor(receipt->ResourceId);
  if (!anchor) co_return;
  const auto& multiplier = static_cast<const MultiplierReceipt&>(*receipt);
  RewardEmission& icon = Spawn(GetSprite(receipt->ResourceId), from);
  icon.text->text = FormattedTime(std::chrono::seconds(multiplier.DurationInSeconds), false);
  icon.infiniteSymbol->SetActive(multiplier.Multiplier == 0);
  co_await Fly(&icon, anchor, 0, 0);
}

Task<> RewardEmissions::Fly(Ref<RewardEmission> icon, Ref<RewardAnchor> anchor, float radius, float wait) {
  SceneObject& object = *icon->object;
  const Vec3 center = object.LocalPosition();
  const Vec3 start = center + Vec3(Random::ForShow().InCircle() * radius, 0);
  co_await Animate(icon, icon->spawnTime, [&object, icon, center, start](float time) {
    object.SetLocalScale(icon->entryScaleCurve(time));
    object.SetLocalPosition(center + (start - center) * (1 - (1 - time) * (1 - time)));
  });
  if (icon) co_await RealSeconds(icon->spawnDelay + wait);
  if (icon && anchor) {
    co_await Travel(icon, anchor->object->Position());
    if (anchor) anchor->arrived.Raise();
  }
  if (icon) Destroy(*icon->object);
}

Task<> RewardEmissions::FlyIntoRoomAsync(std::shared_ptr<Sprite> sprite, Vec3 from, Vec2 place) {
  const Ref<RewardEmission> icon = &Spawn(std::move(sprite), from);
  co_await Travel(icon, Vec3(root->Canvas->camera->ScreenToWorld(Camera::Main()->WorldToScreen(place)), 0));
  if (icon) Destroy(*icon->object);
}

Task<> RewardEmissions::Travel(Ref<RewardEmission> icon, Vec3 to) const {
  SceneObject& object = *icon->object;
  const Vec3 start = object.LocalPosition(), end = object.Parent()->ToLocal(to);
  const Vec2 bend = BezierExtensions::GetBezierControlPointRelative(icon->movementParameters, start, end);
  const QuadraticBezierTrajectory way(start, start + Vec3(bend, 0), end);
  icon->trailParticles->Play();
  co_await Animate(icon, icon->travelTime, [&object, icon, way](float time) {
    const float part = icon->movementCurve(time);
    object.SetLocalPosition(way.GetValue(part));
    object.SetLocalScale(icon->travelScaleCurve(part));
  });
  feedbacks->PlayFeedback("reward_collected");
}

REGISTER(RewardAnchor)
REGISTER(RewardEmission)
REGISTER(RewardEmissionSpriteMap)
REGISTER(RewardEmissionSpriteMapping)

}  // namespace Talvero::Metagame::Commons::inline Rewards
