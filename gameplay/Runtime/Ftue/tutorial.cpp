#include "gameplay/Runtime/Ftue/tutorial.h"

#include "commons/Runtime/Engine/message-bus.h"
#include "engine/data/describe.h"
#include "engine/scene/scene-scope.h"
#include "engine/time.h"
#include "gameplay/Runtime/Enemies/enemy-attacks.h"
#include "gameplay/Runtime/Ftue/step-reports.h"
#include "gameplay/announce.h"

namespace Talvero::Ottrel::Gameplay {

// The game holds its breath until the player taps: that fires the hero's power.
class ForcedInputPresenter final : public Presenter {
 public:
  void Prepare() override {
    reports->SendStep(FtueDispatchReason::TutorialZonePopupShown);
    pause->TogglePause();
    time.Set(0);
    tap->clicked.Add(*this, [this] {
      if (!std::exchange(tapped, true)) GoOn();
    });
  }
  void PointAt(Vec2 hero) {
    panel->SetPosition(panel->object->Parent()->Get<Rect>()->FromScreen(Camera::Main()->WorldToScreen(hero)));
  }

 private:
  void GoOn() {
    time.Set(1);
    pause->TogglePause();
    for (InFlightCharacterContext& flight : inFlight->Values()) flight.SkillActivated = true;
    delayed->FireNow();
    Hide();
    reports->SendStep(FtueDispatchReason::TutorialZonePopupClicked);
  }

  Element<Button> tap{"Tap"};
  Element<Rect> panel{"Panel"};
  Needs<IFtueAnalyticsHandler> reports;
  Needs<GameplayStateHandler> pause;
  Needs<InFlightCharacterQueue> inFlight;
  Needs<DelayedAbilityTriggerQueue> delayed;
  Time::Factor time;
  bool tapped = false;
};

// Players who have finished the tutorial don't see its zones.
void TutorialZone::OnStart() {
  if (Ask<Tutorial>(*this)->IsOver()) Leave();
}

void TutorialZone::Leave() {
  object->SetActive(false);
  if (targetIndicator) targetIndicator->SetActive(false);
}

void TutorialZone::OnTriggerEnter(Collider& other) {
  if (const Ref<Character> hero = other.object->GetInParents<Character>())
    MessageBus<TutorialZoneCollisionContext>::SendMessage({this, hero});
}

void TutorialZone::ShowStatus(std::optional<bool> isCorrect) {
  if (rightAim) rightAim->SetActive(isCorrect == true);
  if (wrongAim) wrongAim->SetActive(isCorrect == false);
}

// --- the throw

void Tutorial::Initialize() {
  MessageBus<TutorialZoneCollisionContext>::RegisterListener(
      *this, [this](const TutorialZoneCollisionContext& reached) { OnZoneReached(reached); });
}

const std::vector<Ref<TutorialZone>>& Tutorial::Zones() {
  if (!zones) zones = IsOver() ? std::vector<Ref<TutorialZone>>() : FindAll<TutorialZone>();
  return *zones;
}

TutorialZone* Tutorial::ZoneOf(int throwIndex) {
  for (const Ref<TutorialZone>& zone : Zones())
    if (zone && zone->object->IsActive() && zone->throwIndex == throwIndex) return zone.TryGet();
  return nullptr;
}

void Tutorial::ShowStatus(std::optional<bool> isCorrect) {
  for (const Ref<TutorialZone>& zone : Zones())
    if (zone) zone->ShowStatus(zone->throwIndex == stats->ShotsFired ? isCorrect : std::nullopt);
}

std::optional<IGuideLineEvaluator::Guided> Tutorial::TryGetGuidedAim(Vec2 aim) {
  constexpr float MostDegrees = 4, MostPower = 0.2f;  // that the aim may be off
  const TutorialZone* zone = ZoneOf(stats->ShotsFired);
  if (!zone) return std::nullopt;
  const float angle = AngleBetween(zone->expectedAngle, AngleOf(aim));
  const float power = glm::length(aim) - zone->expectedPower;
  return Guided{zone->Aim(), std::abs(angle) <= MostDegrees && std::abs(power) <= MostPower};
}

std::optional<Vec2> Tutorial::TryGetForcedAim() {
  const TutorialZone* zone = ZoneOf(stats->ShotsFired);
  return zone && zone->forceAim ? std::optional(zone->Aim()) : std::nullopt;
}

// Until the hero has used its power there, or will not come there any more.
bool Tutorial::IsGuideActive() { return (inFlight->Any() || delayed->Any()) && ZoneOf(stats->ShotsFired - 1); }

void Tutorial::TryRemoveActiveGuide() {
  if (TutorialZone* zone = ZoneOf(stats->ShotsFired - 1)) zone->Leave();
}

void Tutorial::OnZoneReached(const TutorialZoneCollisionContext& reached) {
  const Ref<Character>& hero = reached.Character;
  const InFlightCharacterContext* flight = inFlight->First();
  const DelayedSkillTriggerContext* armed = delayed->First();  // by an impact on the way
  const bool hasPower =
      (flight && flight->Character == hero && flight->SkillActivationCount == 0) || (armed && armed->Caster == hero);
  if (hasPower && reached.TutorialZone == ZoneOf(stats->ShotsFired - 1))
    ui->CreateOverlay<ForcedInputPresenter>()->PointAt(Flat(hero->object->Position()));
}

// --- who is thrown

std::vector<std::string> Tutorial::GetForcedCharacters() const {
  const bool gives = dynamic_cast<const RewardRoomConfiguration*>(room.get());
  if (gives || IsOver()) return {};
  const auto& forced = room->ftueConfiguration.ForcedCharacterIds;
  return {forced.begin(), forced.end()};
}

// --- the first enemy that strikes

class FtueAttackPresenter final : public Presenter {
 public:
  void Prepare() override {
    time.Set(0);
    reports->SendStep(FtueDispatchReason::AttackScreenShown);
  }
  void OnClosed() override {
    time.Set(1);
    reports->SendStep(FtueDispatchReason::EnemyAttack);
  }

 private:
  Needs<IFtueAnalyticsHandler> reports;
  Time::Factor time;
};

class AttackLesson final : public virtual Service, public IEnemyKamikazeListener {
 public:
  void OnKamikaze(Enemy& enemy) override {
    constexpr std::string_view Flag = "attack_ftue_completed";
    reports->SendAttack();
    if (run->RunType != RunType::Main || run->WorldIndex > 0 || features->HasSeenFtue(Flag)) return;
    features->RecordSeenFtue(Flag);
    ui->CreateOverlay<FtueAttackPresenter>();
  }

 private:
  Needs<GameplayFtueAnalyticsHandler> reports;
  Needs<ActiveRun> run;
  Needs<FeatureAccessTracker> features;
  Needs<UiFactory> ui;
};

REGISTER(TutorialZone)
PRESENTER(FtueAttackPresenter, "attack-lesson")
PRESENTER(ForcedInputPresenter, "forced-input")
ROOM_SERVICES(Tutorial, AttackLesson)

}  // namespace Talvero::Ottrel::Gameplay
