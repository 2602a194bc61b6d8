#include "metagame/Runtime/Commons/Rewards/reward-emissions.h"

#include "commons/Runtime/Trajectories/trajectories.h"
#include "commons/Runtime/Utilities/duration-texts.h"
#include "engine/data/assets.h"
#include "engine/data/describe.h"
#include "engine/drawing/particles.h"
#include "engine/lists.h"
#include "engine/log.h"
#include "engine/random.h"

namespace Talvero::Metagame::Commons::inline Rewards {

// One icon, and how all of them fly.
class RewardEmission : public Component {
 public:
  int maxCount = 10;                                   // icons of one reward
  float spawnRadius = 150;                             // in which they pop up
  float spawnTime = 0.5f, spawnDelay = 0.1f;           // seconds until they set off
  float travelTime = 0.5f, travelDelay = 0.1f;         // of one, and between two
  Curve entryScaleCurve, entryAlphaCurve;              // over the time until they set off
  Curve travelScaleCurve, travelAlphaCurve;            // along the way
  Curve movementCurve;                                 // how far they have come, over the time of the way
  RandomQuadraticBezierParameters movementParameters;  // how their ways bend
  Ref<Text> text;
  Ref<SceneObject> infiniteSymbol;
  Ref<ParticleSystem> trailParticles;
  Ref<CanvasGroup> canvasGroup;
  float firstScale = 1;  // of this one, as large as what it comes out of

  void FlyTo(const Ref<RewardAnchor>& purse) {
    anchor = purse;
    hasAnchor = static_cast<bool>(purse);
  }
  void Update() override {
    if (hasAnchor && (!anchor || !anchor->IsActive())) Destroy(*object);  // its purse has gone
  }
  void SetSpawnFactor(float time) {
    object->SetLocalScale(firstScale * entryScaleCurve(time));
    canvasGroup->alpha = entryAlphaCurve(time);
  }
  void SetTravelFactor(float way) {
    object->SetLocalScale(glm::mix(firstScale, 1.0f, way) * travelScaleCurve(way));
    canvasGroup->alpha = travelAlphaCurve(way);
  }
  DESCRIBE(RewardEmission, (Component), maxCount, spawnRadius, spawnTime, spawnDelay, travelTime, travelDelay,
           entryScaleCurve, entryAlphaCurve, travelScaleCurve, travelAlphaCurve, movementCurve, movementParameters,
           text, infiniteSymbol, trailParticles, canvasGroup)

 private:
  Ref<RewardAnchor> anchor;
  bool hasAnchor = false;
};

TransformParams::TransformParams(const SceneObject& element) : Position(element.Position()) {
  if (const Ref<Rect> rect = element.Get<Rect>()) {
    const auto corners = rect->Corners();
    Size = std::min(glm::distance(corners[0], corners[1]), glm::distance(corners[0], corners[3]));
  }
}

Ref<RewardAnchor> FindAnchor(std::string_view resourceId) {
  Ref<RewardAnchor> found;
  for (const Ref<RewardAnchor>& anchor : FindAll<RewardAnchor>())
    if (IsIn(resourceId, anchor->ids)) found = anchor;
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

const RewardEmissionSpriteMapping* RewardEmissions::FindMapping(std::string_view id) const {
  return FindBy(&RewardEmissionSpriteMapping::Id, id, sprites->mappings);
}

std::shared_ptr<Sprite> RewardEmissions::GetSprite(std::string_view id) const {
  const RewardEmissionSpriteMapping* own = FindMapping(id);
  return own ? own->Sprite : icons->LoadSprite(id);
}

RewardEmission& RewardEmissions::Spawn(std::shared_ptr<Sprite> sprite, const TransformParams& from, int count) const {
  RewardEmission& icon = Clone(Assets::Component<RewardEmission>("reward-icon"), root->Canvas->object);
  icon.object->Get<Image>()->sprite = std::move(sprite);
  if (from.Position) icon.object->SetPosition(*from.Position);
  const float size = icon.object->Get<Rect>()->Size().x * icon.object->Scale().x;
  if (from.Size > 0) icon.firstScale = from.Size / size / std::sqrt(static_cast<float>(count));
  return icon;
}

// From the middle to a place around it.
static Task<> PopUp(Ref<RewardEmission> icon, float radius) {
  SceneObject& object = *icon->object;
  const Vec3 center = object.LocalPosition(), way = Vec3(Random::ForShow().InCircle() * radius, 0);
  co_await Animate(icon, icon->spawnTime, [&object, icon, center, way](float time) {
    icon->SetSpawnFactor(time);
    object.SetLocalPosition(center + way * (1 - (1 - time) * (1 - time)));
  });
  if (icon) co_await RealSeconds(icon->spawnDelay);
}

bool RewardEmissions::CanEmit(std::string_view resourceId) const { return static_cast<bool>(FindAnchor(resourceId)); }

Task<> RewardEmissions::EmitAsync(std::string resourceId, int amount, TransformParams from,
                                  std::function<void()> onFirstArrived) {
  if (!CanEmit(resourceId)) co_return;
  RewardEmissionTask icons = co_await SpawnEmissions(resourceId, amount, from);
  co_await CollectEmissions(std::move(icons), std::move(onFirstArrived));
}

Task<> RewardEmissions::EmitAsync(ResourceReceiptPtr receipt, TransformParams from) {
  if (const auto change = std::dynamic_pointer_cast<const TransactionReceipt>(receipt))
    co_return co_await EmitAsync(receipt->ResourceId, change->Delta(), from);
  if (!CanEmit(receipt->ResourceId)) co_return;
  const auto& multiplier = static_cast<const MultiplierReceipt&>(*receipt);
  const Ref<RewardEmission> icon = &Spawn(GetSprite(receipt->ResourceId), from);
  icon->text->text = FormattedTime(std::chrono::seconds(multiplier.DurationInSeconds), false);
  icon->infiniteSymbol->SetActive(multiplier.Multiplier == 0);
  co_await PopUp(icon, 0);
  co_await CollectEmissions({receipt->ResourceId, {icon}});
}

Task<RewardEmissionTask> RewardEmissions::SpawnEmissions(std::string resourceId, int amount, TransformParams from) {
  const RewardEmission& look = Assets::Component<RewardEmission>("reward-icon");
  const RewardEmissionSpriteMapping* own = FindMapping(resourceId);
  const bool single = own && own->single;
  const int count = std::min(amount, single ? 1 : look.maxCount);
  RewardEmissionTask emission{resourceId, {}};
  std::vector<Task<>> entries;
  for (int i = 0; i < count; ++i) {
    emission.Emissions.push_back(&Spawn(GetSprite(resourceId), from, count));
    emission.Emissions.back()->FlyTo(FindAnchor(resourceId));
    entries.push_back(PopUp(emission.Emissions.back(), single ? 0 : look.spawnRadius));
  }
  if (single && amount > 1) emission.Emissions.front()->text->text = std::to_string(amount);
  co_await All(entries);
  co_return emission;
}

// The last one leaves first.
Task<> RewardEmissions::CollectEmissions(RewardEmissionTask emission, std::function<void()> onFirstArrived) {
  const Ref<RewardAnchor> anchor = FindAnchor(emission.Id);
  if (emission.Emissions.empty()) Log::Warning("No emission sprites found for id {}", emission.Id);
  // When the player goes on early, purses leave, and the icons that were to fly to them.
  const auto isThere = [](const Ref<RewardEmission>& icon) { return static_cast<bool>(icon); };
  if (!anchor && std::ranges::any_of(emission.Emissions, isThere))
    Log::Warning("No anchor found for reward {}", emission.Id);
  std::vector<Task<>> flights;
  for (size_t left = emission.Emissions.size(); left-- > 0;)
    flights.push_back(Fly(emission.Emissions[left], anchor, static_cast<float>(flights.size())));
  if (flights.empty()) co_return;
  co_await flights.front();
  if (onFirstArrived) onFirstArrived();
  co_await All(flights);
}

Task<> RewardEmissions::Fly(Ref<RewardEmission> icon, Ref<RewardAnchor> anchor, float turn) {
  if (icon) co_await RealSeconds(turn * icon->travelDelay);
  if (icon && anchor) {
    co_await Travel(icon, anchor->object->Position());
    if (anchor) anchor->arrived.Raise();
  }
  if (icon) Destroy(*icon->object);
}

Task<> RewardEmissions::FlyIntoRoomAsync(std::shared_ptr<Sprite> sprite, Vec3 from, Vec2 place) {
  constexpr float InAHurry = 0.65f;  // of the usual time: the player waits for it
  const Ref<RewardEmission> icon = &Spawn(std::move(sprite), from);
  icon->travelTime *= InAHurry;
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
    icon->SetTravelFactor(part);
  });
  feedbacks->PlayFeedback("reward_collected");
}

REGISTER(RewardAnchor)
REGISTER(RewardEmission)
REGISTER(RewardEmissionSpriteMap)
REGISTER(RewardEmissionSpriteMapping)

}  // namespace Talvero::Metagame::Commons::inline Rewards
