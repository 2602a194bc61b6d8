#include "tests/machine-player.h"

#include "engine/log.h"
#include "engine/physics/physics.h"
#include "engine/recording.h"
#include "engine/time.h"
#include "engine/window.h"
#include "game-commons/Runtime/Rooms/room-stats.h"
#include "game-commons/Runtime/Runs/active-run.h"
#include "game-commons/layer-constants.h"
#include "gameplay/Runtime/Characters/in-flight.h"
#include "gameplay/Runtime/Daraz/aiming.h"
#include "gameplay/Runtime/Daraz/daraz.h"
#include "gameplay/Runtime/Rooms/room-outcome.h"
#include "gameplay/Runtime/Skills/UI/skill-card.h"
#include "gameplay/Runtime/Skills/skill-selection.h"
#include "gameplay/gameplay-scope.h"
#include "ui/view.h"

namespace Talvero::Ottrel::Gameplay {

namespace {

// What makes a player good.
struct Habits {
  int looks;        // throws that are considered
  float slip;       // degrees by which the finger is off: 5 are two millimetres on a phone
  float tapsAt;     // metres to the next enemy; 0: at any moment
  float bestOffer;  // how often a screen's first choice is taken
};
constexpr Habits HabitsByStrength[] = {{1, 9, 0, 0.3f}, {2, 6, 1.5f, 0.5f}, {16, 1, 1.8f, 0.7f}};

constexpr Vec2 Press{0.42f, 0.5f};  // where the finger goes down, from the upper left of the window
constexpr float FullPull = 0.16f;   // of the window's width
constexpr float LowestAngle = -25, HighestAngle = 75;
constexpr float LongestRoom = 240;   // seconds; longer ones are stuck
constexpr float LongestFlight = 10;  // one who is buried may never come to rest: people throw the next one

// What a calm player does: he looks before he taps, and taps now and then while he only looks on.
constexpr float SecondsToLook = 0.3f, SecondsBetweenTaps = 0.4f;

constexpr const char *Beaten = "last enemy beaten", *Missed = "last throw missed", *Lost = "run lost",
                     *Started = "Play";

std::shared_ptr<Scope> Room() {
  const Ref<GameplayLifetimeScope> room = Find<GameplayLifetimeScope>();
  return room ? room->GetScope() : nullptr;
}

Vec2 FingerFor(float angle, float pull) {
  const Vec2 window = Window::Size();
  return Press + pull * Vec2(-std::cos(angle * ToRadians), std::sin(angle * ToRadians) * window.x / window.y);
}

// Nothing lies over the room.
bool IsRoomFree() {
  const SceneObject* touched = Ui::Under(Press * Window::Size());
  return touched && touched->Get<InputHandler>();
}

float Danger(EnemyType type) {
  switch (type) {
    case EnemyType::Large:
      return 2;
    case EnemyType::Medium:
    case EnemyType::Jetpack:
      return 1.4f;
    default:
      return 1;
  }
}

float DistanceToAnEnemy(Vec2 place) {
  float nearest = 100;
  for (const Ref<Enemy>& enemy : FindAll<Enemy>())
    nearest = std::min(nearest, glm::distance(Flat(enemy->object->Position()), place));
  return nearest;
}

// Where a line ends that was drawn only in part.
Vec2 EndOf(const std::vector<Vec2>& line) {
  Vec2 end = line.back();
  if (line.size() < 5) return end;
  const size_t last = line.size() - 2;  // the very last point may be nearer to the one before
  Vec2 step = line[last] - line[last - 1];
  const Vec2 bend = step - (line[last - 1] - line[last - 2]);
  std::array<Ref<Collider>, 4> buffer;
  for (int i = 0; i < 40; ++i) {
    if (!Physics::OverlapCircle(end, 0.45f, {.layers = LayerConstants::AimLineColliderMask(), .forShow = true}, buffer)
             .empty())
      break;
    end += step += bend;
  }
  return end;
}

std::optional<Vec2> ButtonCalled(std::string_view name) {
  for (const Ref<Button>& button : FindAll<Button>())
    if (button->object->name == name) return PlaceToTap(*button);
  return std::nullopt;
}

// Buttons that lead away from the way to the next throw: the machine player leaves them alone.
bool LeadsAside(const Button& button) {
  const std::string& name = button.object->name;
  return name == "Back" || name == "Info" || name == "Collected";
}

}  // namespace

// --- a run

PlayedRun MachinePlayer::PlayRun() {
  run = {};
  isOver = rested = false;
  lastOffer = 0;
  seconds = inRoom = 0;
  const int errors = Log::ErrorCount();
  while ((!isOver || wait.since.starts_with(Lost)) && run.problem.empty()) {
    Act();
    if (Log::ErrorCount() > errors) run.problem = "an error was logged";
  }
  return run;
}

void MachinePlayer::Act() {
  const auto room = Room();
  if (!IsRoomFree())
    TakeAnOffer();
  else if (room && room->Get<InFlightCharacterQueue>()->Any() && followed < LongestFlight)
    FollowTheHero();
  else if (!wait.since.empty())
    LookOn();
  else if (!TakeABreak() && !Throw())
    Wait(0.2f);
}

// Until the next throw there is nothing to do, but perhaps something to hurry.
void MachinePlayer::LookOn() {
  Tap(Press);
  for (float left = SecondsBetweenTaps; left > 0 && !wait.since.empty(); left -= Time::FixedDelta) Frame();
}

// Once in a run he pauses the game for a second.
bool MachinePlayer::TakeABreak() {
  constexpr size_t RoomsBefore = 2;
  const auto pause = ButtonCalled("Pause");
  if (rested || run.rooms.size() != RoomsBefore || !pause) return false;
  Tap(*pause);
  Wait(1);
  const auto resume = ButtonCalled("Resume");
  rested = resume.has_value();  // a room that doesn't play yet can't be paused
  if (rested) Tap(*resume);
  return true;
}

// Looks at what throws would do, and takes the one that is worth most.
bool MachinePlayer::Throw() {
  const auto room = Room();
  if (!room || !room->Get<DarazContext>()->LoadedCharacter) return false;
  Point(PointerChange::Down, Press);
  const Aim aim = FindAim();
  Wait(0.1f);
  followed = 0;
  Point(PointerChange::Up, aim.worth < 0 ? Press : FingerFor(aim.angle, aim.pull));
  return aim.worth >= 0;
}

// First anywhere, then around the best of these.
MachinePlayer::Aim MachinePlayer::FindAim() {
  const Habits& habits = HabitsByStrength[static_cast<int>(strength)];
  Aim best;
  float from = LowestAngle, step = (HighestAngle - LowestAngle) / static_cast<float>(habits.looks);
  for (int round = 0; round < 2; ++round) {
    for (int i = 0; i < habits.looks; ++i) {
      const float pull = round == 0 ? FullPull * (i % 2 ? Draw(0.5f, 1) : 1) : best.pull;
      const Aim aim = Try(from + step * (static_cast<float>(i) + Draw(0, 1)), pull);
      if (aim.worth < 0) return aim;
      if (aim.worth > best.worth) best = aim;
    }
    from = best.angle - step;
    step *= 2.0f / static_cast<float>(habits.looks);
  }
  return Try(best.angle + Draw(-habits.slip, habits.slip), best.pull);
}

// The line begins anew each time, or it would still be gliding.
MachinePlayer::Aim MachinePlayer::Try(float angle, float pull) {
  Point(PointerChange::Move, Press + Vec2(0.02f, 0));
  Point(PointerChange::Move, FingerFor(angle, pull));
  return {angle, pull, WorthOfTheLine()};
}

float MachinePlayer::WorthOfTheLine() const {
  const auto room = Room();
  if (!room || !room->Get<ActiveAimContext>()->ActiveAim) return -1;
  const std::string& name = room->Get<DarazGameplaySettings>()->AimLineTemplate.Get().object->name;
  for (const Ref<AimLine>& line : FindAll<AimLine>()) {
    if (line->object->name != name || line->lineRenderer->points.empty()) continue;
    const Vec2 end = EndOf(line->lineRenderer->points);
    float worth = 0;
    for (const Ref<Enemy>& enemy : FindAll<Enemy>()) {
      const Vec2 way = Flat(enemy->object->Position()) - end;
      worth += Danger(enemy->type) / (1 + glm::dot(way, way));
    }
    return worth;
  }
  return 0;
}

void MachinePlayer::FollowTheHero() {
  followed += Time::FixedDelta;
  const float tapsAt = HabitsByStrength[static_cast<int>(strength)].tapsAt;
  const InFlightCharacterContext* flight = Room()->Get<InFlightCharacterQueue>()->First();
  const Vec2 hero = Flat(flight->Character->object->Position());
  const bool isTime = tapsAt > 0 ? DistanceToAnEnemy(hero) < tapsAt : Draw(0, 1) < 0.02f;
  if (isTime && flight->SkillActivationCount == 0) {
    Tap(Press);
  } else {
    Frame();
  }
}

// --- screens

// Any button of the screen that lies over the room, after a look at them. What stands around the room is no offer:
// behind the pause button a player leaves the run.
void MachinePlayer::TakeAnOffer() {
  Wait(SecondsToLook);
  if (const auto play = ButtonCalled("Play")) {  // on the menu
    if (wait.since.empty()) wait = {Started};
    return Tap(*play);
  }
  const SceneObject* screen = nullptr;  // cards on it are views, too
  for (const SceneObject* over = Ui::Under(Press * Window::Size()); over; over = over->Parent())
    if (over->Get<UI::View>()) screen = over;
  if (!screen) return;
  if (screen->name == "highlight") return FollowTheLesson(*screen);
  if (screen->name == "trial-advert" && wait.since == Lost) wait.since += ", then an advert";  // he asked for it
  LookAtSkills(*screen);
  std::vector<Vec2> places;
  for (const Ref<Button>& button : screen->GetAllInChildren<Button>())
    if (const auto place = PlaceToTap(*button); place && !LeadsAside(*button)) places.push_back(*place);
  if (places.empty()) return Tap(Press);  // there is only something to look at
  const size_t chosen = Draw(0, 1) < HabitsByStrength[static_cast<int>(strength)].bestOffer
                            ? 0
                            : std::uniform_int_distribution<size_t>(0, places.size() - 1)(chance);
  Tap(places[chosen]);
}

// It lets him press one thing only.
void MachinePlayer::FollowTheLesson(const SceneObject& highlight) {
  if (wait.since == Lost) wait.since += ", then a lesson";
  const SceneObject& target = *highlight.Child("Spotlight");
  Tap(target.GetInParents<Canvas>()->SeenBy()->WorldToScreen(Flat(target.Position())) / Window::Size());
}

// Once for each offer, when all its cards are turned over.
void MachinePlayer::LookAtSkills(const SceneObject& screen) {
  std::vector<std::string> skills;
  for (const Ref<SkillCard>& card : screen.GetAllInChildren<SkillCard>()) {
    if (card->rarityName->text == "?") return;
    if (card->object->Get<Button>()) skills.push_back(card->title->text);
  }
  if (skills.empty()) return;
  int offer = 0;
  for (const auto& [pool, offers] : Room()->Get<ActiveRun>()->SkillDrawCounts) offer += offers;
  if (std::exchange(lastOffer, offer) == offer) return;
  for (const std::string& skill : skills) ++run.skills[skill].offered;
}

void MachinePlayer::Tap(Vec2 place) {
  Point(PointerChange::Down, place);
  Point(PointerChange::Up, place);
}

// --- time goes on

void MachinePlayer::Point(PointerChange change, Vec2 place) {
  Input::Point(change, place * Window::Size());
  Frame();
}

void MachinePlayer::Wait(float seconds) {
  for (; seconds > 0; seconds -= Time::FixedDelta) Frame();
}

void MachinePlayer::Frame() {
  turn(Time::FixedDelta);
  seconds += Time::FixedDelta;
  Watch();
}

void MachinePlayer::Watch() {
  if (seconds > LongestRoom) run.problem = "a room didn't end";
  if (!wait.since.empty()) wait.seconds += Time::FixedDelta;
  const auto room = Room();
  if (room) MeasureWaits(*room);
  if (!room || room == recorded.lock()) return;
  const GameplayState state = room->Get<GameplayStateHandler>()->State();
  if (state == GameplayState::Active) inRoom += Time::FixedDelta;
  if (state == GameplayState::Completed) Record(*room);
  for (const Ref<Body>& body : FindAll<Body>())
    if (!std::isfinite(body->Position().x + body->Position().y)) run.problem = body->object->name + " is nowhere";
}

// A rest between two rooms, or a boss who shows himself first, makes a wait of its own kind.
void MachinePlayer::MeasureWaits(Scope& room) {
  const RoomContext& context = *room.Get<RoomContext>();
  const bool isBoss = context.Type == RoomType::BossRoom;
  if (!wait.since.empty() && wait.since.find(',') == std::string::npos && (isBoss || !context.IsGameplayRoom()))
    wait.since += isBoss ? ", then the boss" : ", then a rest";
  if (room.Get<GameplayStateHandler>()->State() != GameplayState::Active || !context.IsGameplayRoom()) return;

  const RoomEnemyContext& enemies = *room.Get<RoomEnemyContext>();
  if (enemies.AnyLeft() && (isBoss || room.Get<RoomStats>()->ShotsFired < context.NumberOfAttempts)) {
    if (!wait.since.empty() && room.Get<DarazContext>()->LoadedCharacter && IsRoomFree())
      run.waits.push_back(std::exchange(wait, {}));
  } else if (isBoss) {
    return;  // his treasure is no wait
  } else if (room.Get<ActiveRun>()->HealthContext.CurrentHealth <= 0) {
    if (!wait.since.starts_with(Lost)) wait = {Lost};
  } else if (!enemies.AnyLeft() && enemies.TurnCount == 0) {
    if (wait.since != Beaten) wait = {Beaten};
  } else if (wait.since.empty() && !room.Get<InFlightCharacterQueue>()->Any()) {
    wait = {Missed};
  }
}

void MachinePlayer::Record(Scope& room) {
  const ActiveRun& played = *room.Get<ActiveRun>();
  run.world = played.WorldIndex;
  const auto tracker = room.Get<SkillTracker>();
  for (const Skill& skill : room.Get<SkillCollectionProvider>()->Get().Skills)
    if (const int taken = tracker->GetDrawCount(skill.Id)) run.skills[skill.Metadata.Name].taken = taken;
  const RoomStats& stats = *room.Get<RoomStats>();
  PlayedRoom& ended = run.rooms.emplace_back(PlayedRoom{.index = stats.RoomNumber - 1,
                                                        .throws = stats.ShotsFired,
                                                        .ground = played.LastLoadedTerrain,
                                                        .enemies = stats.EnemyCount,
                                                        .seconds = std::exchange(inRoom, 0),
                                                        .health = played.HealthContext.CurrentHealth});
  for (const auto& [type, hits] : stats.EnemyHitCount) ended.attacks += hits;
  seconds = 0;
  recorded = room.weak_from_this();
  run.won = room.Get<RoomCompletionContext>()->Result == RoomResult::Win && stats.RoomNumber == played.TotalRoomCount &&
            room.Get<RoomContext>()->Type != RoomType::BossSubRoom;
  isOver = run.won || room.Get<RoomCompletionContext>()->Result == RoomResult::Lose;
  if (played.RunType == RunType::GameplayEvent) wait = {};  // the next one isn't begun by itself
}

REGISTER(PlayedRoom)
REGISTER(PlayedSkill)
REGISTER(PlayedWait)
REGISTER(PlayedRun)

}  // namespace Talvero::Ottrel::Gameplay
