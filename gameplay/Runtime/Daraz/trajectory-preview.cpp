#include "gameplay/Runtime/Daraz/trajectory-preview.h"

#include "commons/Runtime/Feedback/feedback.h"
#include "gameplay/Runtime/Characters/in-flight.h"
#include "gameplay/Runtime/Daraz/shots.h"
#include "gameplay/Runtime/Mechanics/bouncing.h"
#include "gameplay/announce.h"

namespace Talvero::Ottrel::Gameplay {

// The player feels the band stretch: a tick for every bit of it.
class AimLineFeedbackSystem final : public GameplaySystemBase {
 public:
  void Update(float deltaTime) override;

 private:
  Needs<ActiveAimContext> aim;
  Needs<DarazGameplaySettings> settings;
  Needs<IFeedbackController> feedback;
  float lastPull = 0;
};

// Draws the way of the last hero until the next one is thrown.
class InFlightCharacterTrackingSystem final : public GameplaySystemBase {
 public:
  static constexpr int MostPoints = 100;
  void Initialize() override;
  void Update(float deltaTime) override;

 private:
  Needs<InFlightCharacterQueue> inFlight;
  Needs<DarazGameplaySettings> settings;
  Ref<AimLine> line;
  float tracked = -1;  // when the hero that it follows was thrown
  float timer = 0;
  std::vector<Vec2> points;
};

// --- the preview

void DynamicAimLineSystem::FixedUpdate(float fixedDeltaTime) {
  flightCount = 0;
  if (!aim->ActiveAim || !daraz->LoadedCharacter) return;
  const int beside = stats->Get<int>(StatIds::SPLIT_SHOT_COUNT, daraz->LoadedCharacter->id);
  Simulate(flights[flightCount++], *aim->ActiveAim);
  for (int i = 0; i < beside && flightCount < MostLines; ++i)
    Simulate(flights[flightCount++], SplitShotAim(*aim->ActiveAim, i, settings->SplitShotAngle));
}

constexpr float Clearance = 0.9f;  // from the launcher to the first point

void DynamicAimLineSystem::Simulate(Flight& flight, Vec2 direction) {
  const Character& hero = *daraz->LoadedCharacter;
  const float step = settings->SimulationDeltaTime;
  const int ticksPerPoint = std::max(RoundToInt(settings->TickDeltaTime / step), 1);
  const Vec2 gravity = Physics::Gravity() * hero.characterRigidbody->GravityScale();
  const Vec2 launcher = Flat(daraz->Daraz->rotatorTransform->Position());
  const float farthest = rendering->GameCamera->ViewportToWorld({properties->GetAimLineDistance(), 0.5f}).x;

  flight.aim = direction;
  flight.points.clear();
  Vec2 position = hero.characterRigidbody->Position(), velocity = direction * properties->GetFiringSpeed();
  bool free = true;
  for (int tick = 1; free && tick <= settings->MaxTickCount; ++tick) {
    velocity += gravity * step;
    position += velocity * step;
    free = position.x <= farthest && Passes(hero, position, velocity);
    const bool isPastLauncher = glm::dot(position - launcher, direction) > Clearance * glm::length(direction);
    if (!free || (isPastLauncher && tick % ticksPerPoint == 0)) flight.points.push_back(position);
  }
  flight.end = static_cast<int>(flight.points.size()) - 1;
}

bool DynamicAimLineSystem::Passes(const Character& hero, Vec2 position, Vec2& velocity) {
  std::array<Ref<Collider>, 16> buffer;
  const QueryFilter filter{.layers = met, .triggers = true, .forShow = true};
  const auto overlaps = Physics::Overlap(*hero.circleCollider, {position, 0}, filter, buffer);
  if (overlaps.empty()) return true;
  bool isCarried = false;
  for (const Ref<Collider>& collider : overlaps) {
    if (const Ref<AreaEffector> wind = collider->object->Get<AreaEffector>()) {
      velocity += wind->ForceVector() / properties->GetMass(hero.id) * settings->SimulationDeltaTime;
      isCarried = true;
    } else if (collider->IsTrigger()) {
      continue;
    } else if (collider->object->GetInParents<BouncePad>()) {
      const Pose place{Flat(collider->object->Position()), collider->object->Rotation()};
      const Separation pad = Physics::Separate(*collider, place, *hero.circleCollider, {position, 0});
      velocity = BouncePad::Bounce(velocity, pad.normal, collider->Bounciness());
      isCarried = true;
    } else if (collider->object->Get<OneWayPlatform>() && glm::dot(velocity, collider->object->Up()) > 0) {
      isCarried = true;  // the hero comes through from below
    } else {
      return false;
    }
  }
  return isCarried;  // what only watches, like a portal, takes the hero in
}

void DynamicAimLineSystem::Update(float deltaTime) {
  if (!aim->ActiveAim) flightCount = 0;
  for (int i = 0; i < MostLines; ++i) {
    Flight& flight = flights[i];
    if (i < flightCount)
      Draw(flight, i == 0);
    else if (flight.line)
      flight.line->SetEnabled(false);
  }
}

void DynamicAimLineSystem::Draw(Flight& flight, bool isMain) {
  Ref<AimLine>& line = flight.line;
  if (!line) line = &Clone(settings->AimLineTemplate.Get());
  line->SetEnabled(true);
  line->SetPositions(flight.points, flight.end);
  const auto guided = isMain ? guide->TryGetGuidedAim(flight.aim) : std::nullopt;
  if (guided)
    line->SetStatus(guided->isCorrect ? AimLineStatus::Expected : AimLineStatus::Invalid);
  else
    line->SetStatus(enemyTurn->Any() ? AimLineStatus::Invalid : AimLineStatus::Normal);
}

// --- what the player feels

void AimLineFeedbackSystem::Update(float deltaTime) {
  if (!aim->ActiveAim) {
    lastPull = 0;
    return;
  }
  const float most = settings->PullFeedbackIntensityCurve.Duration(), pull = glm::length(*aim->ActiveAim);
  if (pull > most || std::abs(pull - lastPull) < settings->PullFeedbackDistanceCurve(lastPull / most)) return;
  feedback->PlayFeedbackCustom(settings->PullFeedback, settings->PullFeedbackIntensityCurve(pull),
                               [&](PlayableFeedback& playable) {
                                 constexpr float Varied = 1.04f;
                                 playable.feedback.pitch = settings->PullFeedbackPitchCurve(pull / most);
                                 playable.feedback.pitchMax = playable.feedback.pitch * Varied;
                                 playable.feedback.hapticFrequency = settings->PullFeedbackFrequencyCurve(pull / most);
                               });
  lastPull = pull;
}

// --- the way it went

void InFlightCharacterTrackingSystem::Initialize() {
  line = &Clone(settings->TrajectoryTrackingTemplate.Get());
  line->Initialize(MostPoints);
  line->SetEnabled(false);
  points.reserve(MostPoints);
}

void InFlightCharacterTrackingSystem::Update(float deltaTime) {
  constexpr float SecondsBetweenPoints = 0.1f;
  const InFlightCharacterContext* flight = inFlight->First();
  if (!flight || flight->Character->Collided) return;
  if (flight->FireTime != tracked) {
    tracked = flight->FireTime;
    timer = 0;
    points.clear();
    line->SetPositions(points, -1);
    line->SetEnabled(true);
  } else {
    timer += deltaTime;
  }
  if (timer < SecondsBetweenPoints || points.size() >= MostPoints) return;
  timer = 0;
  points.push_back(Flat(flight->Character->object->Position()));
  line->SetPositions(points, MostPoints);
}

ROOM_SYSTEMS(DynamicAimLineSystem, AimLineFeedbackSystem, InFlightCharacterTrackingSystem)

}  // namespace Talvero::Ottrel::Gameplay
