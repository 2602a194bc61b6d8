#include "gameplay/Runtime/Score/UI/score-display.h"

#include "engine/scene/animation.h"
#include "engine/time.h"
#include "game-commons/Runtime/Stats/stat-ids.h"

namespace Talvero::Ottrel::Gameplay {

void RoomScorePresenter::Prepare() {
  attackPower->text = fmt::format("x{}", stats->Get<int>(StatIds::ATTACK_POWER));
  for (SceneObject* drawer : drawerList->Children())
    drawers.push_back({.object = drawer, .score = drawer->GetInChildren<RampingText>(Inactive::Include)});
}

bool RoomScorePresenter::ShowOnInitialize() const {
  return room->Type == RoomType::Normal || room->Type == RoomType::BossSubRoom;
}

void RoomScorePresenter::ShowDamage(Vec2 place, int64_t score) {
  constexpr float Above = 3;                  // the hit itself stays in sight
  constexpr float Edge = 0.05f, Top = 0.82f;  // what breaks out of sight is told at the edge, below the bars
  const Camera& camera = *rendering->GameCamera;
  const Vec2 seen = glm::clamp(camera.WorldToViewport(place + Vec2(0, Above)), Vec2(Edge), Vec2(1 - Edge, Top));
  attackPower->text = fmt::format("x{}", stats->Get<int>(StatIds::ATTACK_POWER));
  shown += score;
  texts->Create({.Template = "score-text",
                 .Value = score,
                 .Position = camera.ViewportToWorld(seen),
                 .Target = [this] { return PlaceInRoom(); },
                 .Arrived = [this](int64_t sum) { Count(sum); }});
}

Vec2 RoomScorePresenter::PlaceInRoom() const {
  const Vec2 seen = rendering->UiCamera->WorldToViewport(Flat(total->object->Position()));
  return rendering->GameCamera->ViewportToWorld(seen);
}

void RoomScorePresenter::ShowTotal(int64_t score) {
  isFinal = true;
  total->SetValue(static_cast<float>(score), true);
}

void RoomScorePresenter::Count(int64_t score) {
  counted += score;
  if (isFinal) return;
  total->SetValue(total->TargetValue() + static_cast<float>(score), false);
  view->object->Get<Animator>()->Play("Count");
  feedback->PlayFeedback("score_counted");
}

// --- drawers

void RoomScorePresenter::ShowBonus(std::string_view multiplier, int64_t score) {
  for (Drawer& drawer : drawers) {
    if (drawer.object->name != multiplier) continue;
    drawer.object->SetActive(true);
    // At first: a drawer that is just leaving looks at it before it goes.
    const bool comes = std::exchange(drawer.lifetime, configuration->scoreDrawerLifetime) <= 0;
    if (comes) drawer.object->Get<Animator>()->Play("Come");
    drawer.object->Child("Multiplier")->Get<Text>()->text =
        fmt::format("x{}", RoundToInt(stats->Get<float>(multiplier)));
    drawer.score->SetValue(drawer.score->TargetValue() + static_cast<float>(score), false);
    shown += score;
  }
}

void RoomScorePresenter::Tick() {
  constexpr float FadesASecond = 10;
  const bool isCovered = !purses->Current().ResourceIds.empty();  // they hang in its place while something is for sale
  group->alpha = MoveTowards(group->alpha, isCovered ? 0.0f : 1.0f, FadesASecond * Time::UnscaledDelta());
  for (size_t i = 0; i < drawers.size(); ++i) {
    if (drawers[i].lifetime <= 0 || drawers[i].score->IsAnimating()) continue;
    drawers[i].lifetime -= Time::Delta();
    if (drawers[i].lifetime <= 0) Discard(i);
  }
}

// What is added meanwhile brings it back.
Task<> RoomScorePresenter::Discard(size_t index) {
  Drawer& drawer = drawers[index];
  Count(static_cast<int64_t>(drawer.score->TargetValue()));
  drawer.score->SetValue(0, false);
  co_await drawer.object->Get<Animator>()->PlayAndWait("Leave");
  if (drawer.object && drawer.lifetime <= 0) drawer.object->SetActive(false);
}

// --- the end of the room

bool RoomScorePresenter::IsVisualising() const { return counted != shown || total->IsAnimating(); }

Task<> RoomScorePresenter::FlyTo(Vec2 place) {
  constexpr float Seconds = 0.26f, Arc = 0.5f;
  const Vec2 from = Flat(total->object->Position());
  flying->text = total->text->text;
  flying->object->SetActive(true);
  co_await Animate(*flying, Seconds, Ease::InQuad, [=, this](float t) {
    flying->object->SetPosition(glm::mix(from, place, t) - Vec2(0, Arc * 4 * t * (1 - t)));
    flying->object->SetLocalScale(1 + 2 * t * (1 - t));
  });
  flying->object->SetActive(false);
}

PRESENTER(RoomScorePresenter)

}  // namespace Talvero::Ottrel::Gameplay
