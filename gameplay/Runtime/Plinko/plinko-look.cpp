#include "gameplay/Runtime/Plinko/plinko-look.h"

#include "commons/Runtime/Engine/message-bus.h"
#include "commons/Runtime/Feedback/feedback.h"
#include "commons/Runtime/Resources/resources.h"
#include "commons/Runtime/Vfx/vfx.h"
#include "engine/data/assets.h"
#include "engine/data/describe.h"
#include "engine/drawing/particles.h"
#include "engine/random.h"
#include "game-commons/Runtime/Stats/stat-bindings.h"
#include "gameplay/Runtime/Rewards/prize-counters.h"
#include "metagame/Runtime/Commons/UI/main-menu-info.h"
#include "metagame/Runtime/scene-bindings.h"
#include "ui/ui-factory.h"

namespace Talvero::Ottrel::Gameplay {

// --- balls and what they meet

// One may come to lie on the top of a peg, or on another ball. It would sleep there, and its wave never end.
void PlinkoBall::FixedUpdate() {
  seconds += Time::FixedDelta;
  still = glm::length(ballBody->Velocity()) < 0.2f ? still + Time::FixedDelta : 0;
  if (still < 0.2f) return;
  ballBody->SetVelocity({Random::Value() < 0.5f ? -1.5f : 1.5f, 1});
  ++pushes;
  still = 0;
}

void ChimeRow::OnCreated() {
  for (const float x : pegs) {
    SceneObject& one = Clone(*peg, object);
    one.SetLocalPosition(Vec2(x, 0));
    for (const char* part : {"Lit", "Glow", "Ring"}) {
      const Ref<SpriteRenderer> lit = one.Child(part)->Get<SpriteRenderer>();
      lit->color = light.WithAlpha(lit->color.a);
    }
  }
}

void ChimeRow::OnContactBegin(const Contact& contact) {
  const float speed = std::abs(glm::dot(contact.relativeVelocity, contact.normal));
  if (speed < 0.5f) return;
  contact.own->object->Get<Animator>()->Trigger("Hit");
  if (std::abs(Time::Now() - sounded) < 0.045f) return;
  sounded = Time::Now();
  const float pitch = std::exp2(static_cast<float>(note) / 12.0f);
  Ask<IFeedbackController>(*this)->PlayFeedbackCustom(
      "peg_note", std::min(0.35f + speed * 0.09f, 1.0f),
      [pitch](PlayableFeedback& chime) { chime.feedback.pitch = chime.feedback.pitchMax = pitch; });
}

void PlinkoLaunchArea::SetActive(bool on) {
  active = on;
  if (!on) angle = 0;
  launcherVisuals->SetActive(on);
}

void PlinkoLaunchArea::LateUpdate() {
  if (active && AllowMovement) {
    angle += direction * angularSpeed * Time::Delta();
    const float end = angleRange / 2;
    if (std::abs(angle) >= end) {
      angle = std::clamp(angle, -end, end);
      direction = -direction;
    }
  }
  launcherVisuals->SetLocalRotation(angle);
}

// --- the board

void PlinkoLook::Configure(Builder& builder) {
  UI::SceneUiBindings::Configure(builder);
  VfxBindings::Configure(builder);
  Commons::ScopedStatBindings::Configure(builder);
  builder.Register<Metagame::Commons::GameplayMainMenuInfoProvider>();
  Metagame::SceneBindings::Configure(builder);
}

void PlinkoLook::OnStart() {
  Build(Scopes::Root());
  GetScope()->Get<IMusicManager>()->PlayMusic(MusicType::Game, tune);
  UseShape(Random::Range(0, static_cast<int>(shapes.size())));
  MessageBus<PlinkoSlotTriggerContext>::RegisterListener(
      *this, [this](const PlinkoSlotTriggerContext& fallen) { Take(fallen); });
  launchButton->clicked.Add(*this, [this] { Launch(); });
  pauseButton->clicked.Add(*this, [this] { ShowRunComplete(); });
  resumeButton->clicked.Add(*this, [this] { runComplete->SetActive(false); });
}

void PlinkoLook::UseShape(size_t index) {
  if (shape) Destroy(*shape->object);
  shape = &Clone(*shapes[index]);
  PlaceBumpers();
  PlaceSlots();
}

// The row of slots always lies as far above the lower edge.
void PlinkoLook::FitCamera() {
  Camera& camera = *Camera::Main();
  const Box focus = (camera.Aspect() > 1.5f ? shape->focusArea : shape->focusAreaTablets)->Bounds();
  camera.halfHeight = std::max(focus.Size().x / camera.Aspect(), focus.Size().y) / 2;
  const Vec2 shaken = Vec2(std::sin(Time::Now() * 61), std::cos(Time::Now() * 47)) * shake;
  shake = MoveTowards(shake, 0, Time::Delta() * 0.6f);
  camera.object->SetPosition(
      Vec2(focus.Center().x, shape->slotAnchor->Position().y + camera.halfHeight + anchorYOffset) + shaken);
}

void PlinkoLook::PlaceSlots() {
  float all = 0;
  for (const PlinkoLookTube& tube : tubes) all += tube.weight;
  const Vec3 anchor = shape->slotAnchor->Position();
  float left = anchor.x - shape->slotWidth / 2;
  const auto addPost = [&] { Clone(*post, Vec3(left, anchor.y, post->LocalPosition().z), 0, shape->object); };
  addPost();
  for (size_t i = 0; i < tubes.size(); ++i) {
    const float width = shape->slotWidth * tubes[i].weight / all;
    PlinkoSlot& place =
        Clone(*slot, Vec3(left + width / 2, anchor.y, slot->object->LocalPosition().z), 0, shape->object);
    place.SlotNumber = static_cast<int>(i);
    place.SetWidth(width);
    place.back->color = tubes[i].color;
    place.ShowReward(GetScope()->Get<IResourceIconLoader>()->LoadSprite(tubes[i].reward.ResourceId),
                     tubes[i].reward.Amount);
    left += width;
    addPost();
  }
}

// Also again, for those that have burst.
void PlinkoLook::PlaceBumpers() {
  for (const Ref<PlinkoBumperSlot>& place : shape->object->GetAllInChildren<PlinkoBumperSlot>()) {
    if (place->standing && place->standing->object->ActiveSelf()) continue;
    if (place->standing) Destroy(*place->standing->object);
    PlinkoBumper& bumper = Clone(*place->bumper, place->object);
    place->standing = &bumper;
    const ResourceAmount reward = place->rewards[place->bursts % place->rewards.size()];
    bumper.DisplayRewards(GetScope()->Get<IResourceIconLoader>()->LoadSprite(reward.ResourceId), reward.Amount);
    bumper.bumper->hit.Add(*this, [this, place, reward](int hitsLeft) {
      if (hitsLeft > 0) return;
      ++place->bursts;
      const Vec2 at = Flat(place->object->Position());
      Win(reward, at);
      if (!place->standing->icon) return;
      shape->bulbs->Trigger("Party");
      shake = 0.2f;
    });
  }
}

// --- a wave

void PlinkoLook::Launch() {
  if (!CanLaunch()) return;
  for (int i = 0; i < balls; ++i) queue.push_back(static_cast<float>(i) * ballLaunchInterval);
}

void PlinkoLook::Update() {
  FitCamera();
  shape->launchArea->AllowMovement = queue.empty();
  shape->launchArea->SetActive(CanLaunch() || !queue.empty());
  launchButton->object->SetActive(CanLaunch());
  pauseButton->object->SetActive(CanLaunch());
  loadedCount->text = std::to_string(CanLaunch() ? balls : static_cast<int>(queue.size()));
  for (float& wait : queue) wait -= Time::Delta();
  while (!queue.empty() && queue.front() <= 0) {
    queue.erase(queue.begin());
    Shoot();
  }
}

void PlinkoLook::Shoot() {
  const PlinkoLaunchArea& launcher = *shape->launchArea;
  const Vec2 way = launcher.GetLaunchDirection();
  const Vec2 from = Flat(launcher.object->Position()) + way * launcher.radius;
  PlinkoBall& shot = Clone(*ball, Vec3(from, 0), 0, shape->object);
  shot.ballBody->SetVelocity(way * ballLaunchSpeed);
  shot.object->SetUp(way);
  const Color color = ballColors[launched++ % ballColors.size()];
  shot.paint->color = color;
  shot.trail->colors.colors = {{0, color}};
  launcher.animator->Trigger("Shoot");
  GetScope()->Get<IFeedbackController>()->PlayFeedback("ball_launched");
  ++inPlay;
}

void PlinkoLook::Take(const PlinkoSlotTriggerContext& fallen) {
  const Ref<PlinkoBall> fallenBall = fallen.Collider->object->GetInParents<PlinkoBall>();
  if (!fallenBall) return;
  landed.Raise(*fallenBall, fallen.SlotIndex);
  GetScope()->Get<IFeedbackController>()->PlayFeedback("ball_arrived");
  Win(tubes[fallen.SlotIndex].reward, Flat(fallenBall->object->Position()) + Vec2(0, 1.2f));
  Destroy(*fallenBall->object);
  if (--inPlay == 0 && queue.empty()) EndWave();
}

Task<> PlinkoLook::EndWave() {
  consuming = true;
  co_await Seconds(1);
  (Random::Value() < 0.1f ? consumeTextAlt : consumeText)->object->SetActive(true);
  (consumeText->object->ActiveSelf() ? consumeText : consumeTextAlt)->Trigger("Announce");
  co_await Seconds(1);
  PlaceBumpers();
  consuming = false;
}

void PlinkoLook::Win(const ResourceAmount& reward, Vec2 place) {
  won[reward.ResourceId] += reward.Amount;
  GetScope()->Get<PrizeCountersPresenter>()->Collect(reward, place);
}

void PlinkoLook::ShowRunComplete() {
  if (!CanLaunch()) return;
  for (SceneObject* card : runRewards->Children()) {
    const auto prize = won.find(card->name);
    card->SetActive(prize != won.end());
    if (card->ActiveSelf()) card->Child("Amount")->Get<Text>()->text = std::to_string(prize->second);
  }
  runComplete->SetActive(true);
}

REGISTER(PlinkoBall)
REGISTER(ChimeRow)
REGISTER(PlinkoBumperSlot)
REGISTER(PlinkoLaunchArea)
REGISTER(PlinkoShape)
REGISTER(PlinkoLookTube)
REGISTER(PlinkoLook)

}  // namespace Talvero::Ottrel::Gameplay
