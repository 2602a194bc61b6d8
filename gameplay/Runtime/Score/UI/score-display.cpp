#include "gameplay/Runtime/Score/UI/score-display.h"

#include "engine/data/describe.h"
#include "engine/random.h"
#include "engine/scene/animation.h"
#include "engine/time.h"
#include "game-commons/Runtime/Stats/stat-ids.h"

namespace Talvero::Ottrel::Gameplay {

bool RoomScorePresenter::ShowOnInitialize() const {
  return room->Type == RoomType::Normal || room->Type == RoomType::BossSubRoom;
}

// Skills change it, also those that are picked before the first throw.
void RoomScorePresenter::ShowAttackPower() {
  const int power = stats->Get<int>(StatIds::ATTACK_POWER);
  if (std::exchange(shownPower, power) != power) attackPower->text = fmt::format("x{}", power);
}

void RoomScorePresenter::ShowDamage(Vec2 place, int64_t score) {
  constexpr float Above = 3;                  // the hit itself stays in sight
  constexpr float Edge = 0.05f, Top = 0.82f;  // what breaks out of sight is told at the edge, below the bars
  const Camera& camera = *rendering->GameCamera;
  const Vec2 seen = glm::clamp(camera.WorldToViewport(place + Vec2(0, Above)), Vec2(Edge), Vec2(1 - Edge, Top));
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

void RoomScorePresenter::ShowTotal(int64_t score) { total->SetValue(static_cast<float>(score), true); }

void RoomScorePresenter::Count(int64_t score) {
  counted += score;
  total->SetValue(static_cast<float>(counted), false);
  view->object->Get<Animator>()->Play("Count");
  feedback->PlayFeedback("score_counted");
}

// --- drawers

void RoomScorePresenter::ShowBonus(std::string_view multiplier, int64_t score) {
  Drawer& drawer = DrawerOf(multiplier);
  drawer.lifetime = configuration->scoreDrawerLifetime;
  drawer.object->Child("Multiplier")->Get<Text>()->text = fmt::format("x{}", RoundToInt(stats->Get<float>(multiplier)));
  drawer.gathered += score;
  drawer.score->SetValue(static_cast<float>(drawer.gathered), false);
  shown += score;
}

RoomScorePresenter::Drawer& RoomScorePresenter::DrawerOf(std::string_view multiplier) {
  for (Drawer& drawer : drawers)
    if (drawer.object->name == multiplier) return drawer;
  SceneObject& list = *drawerMoves->object;
  SceneObject& object = Clone(*list.Child(multiplier), &list);
  object.SetActive(true);
  object.Get<Rect>()->SetPosition({0, HeightOf(drawers.size())});
  object.Get<Animator>()->Play("Come");
  return drawers.emplace_back(Drawer{.object = &object, .score = object.GetInChildren<RampingText>()});
}

void RoomScorePresenter::Tick() {
  constexpr float FadesASecond = 10;
  const bool isCovered = !purses->Current().ResourceIds.empty();  // they hang in its place while something is for sale
  group->alpha = MoveTowards(group->alpha, isCovered ? 0.0f : 1.0f, FadesASecond * Time::UnscaledDelta());
  ShowAttackPower();

  const float seconds = Time::Delta();
  if (seconds <= 0) return;
  for (size_t i = drawers.size(); i-- > 0;) {
    if (drawers[i].score->IsAnimating() || (drawers[i].lifetime -= seconds) > 0) continue;
    SetOff(drawers[i]);
    drawers.erase(drawers.begin() + i);
  }
  for (size_t i = 0; i < drawers.size(); ++i) {  // they close up when one has left
    Rect& rect = *drawers[i].object->Get<Rect>();
    rect.SetPosition({0, MoveTowards(rect.Position().y, HeightOf(i), configuration->scoreDrawerYSpeed * seconds)});
  }
  std::erase_if(flyingDrawers, [&](Drawer& drawer) { return !Fly(drawer, seconds); });
}

void RoomScorePresenter::SetOff(Drawer drawer) {
  drawer.from = Flat(drawer.object->Position());
  const float way = glm::distance(drawer.from, Flat(total->object->Position()));
  const FloatRange speed = drawerMoves->combineSpeedRange;
  drawer.speed = Random::ForShow().Range(speed.Min, speed.Max) / std::max(way, 0.1f);
  flyingDrawers.push_back(drawer);
}

bool RoomScorePresenter::Fly(Drawer& drawer, float seconds) {
  drawer.way = std::min(drawer.way + drawer.speed * seconds, 1.0f);
  const Vec2 to = Flat(total->object->Position());
  drawer.object->SetPosition(glm::mix(drawer.from, to, drawerMoves->combineTrajectoryCurve(drawer.way)));
  drawer.object->SetLocalScale(drawerMoves->combineScaleCurve(drawer.way));
  drawer.score->text->color.a = drawerMoves->combineAlphaCurve(drawer.way);
  if (drawer.way < 1) return true;
  Count(drawer.gathered);
  Destroy(*drawer.object);
  return false;
}

// --- the end of the room

bool RoomScorePresenter::IsVisualising() const { return counted != shown || total->IsAnimating(); }

Task<> RoomScorePresenter::FlyTo(Vec2 place) {
  constexpr float Seconds = 0.2f, Arc = 0.5f;
  const Vec2 from = Flat(total->object->Position());
  flying->text = total->text->text;
  flying->object->SetActive(true);
  co_await Animate(*flying, Seconds, Ease::InQuad, [=, this](float t) {
    flying->object->SetPosition(glm::mix(from, place, t) - Vec2(0, Arc * 4 * t * (1 - t)));
    flying->object->SetLocalScale(1 + 2 * t * (1 - t));
  });
  flying->object->SetActive(false);
}

REGISTER(ScoreDrawers)
PRESENTER(RoomScorePresenter)

}  // namespace Talvero::Ottrel::Gameplay
