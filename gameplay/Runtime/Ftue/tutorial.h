// The first rooms teach the throw: their terrain says how the player should aim, and where the hero's power is tried
// out.
#pragma once

#include "engine/physics/physics.h"
#include "game-commons/Runtime/Rooms/room-configuration.h"
#include "game-commons/Runtime/Rooms/room-stats.h"
#include "gameplay/Runtime/Characters/in-flight.h"
#include "gameplay/Runtime/Ftue/forced-characters.h"
#include "gameplay/Runtime/Ftue/guide-line.h"
#include "metagame/Runtime/Commons/Features/feature-access.h"
#include "ui/ui-factory.h"

namespace Talvero::Ottrel::Gameplay {

// Belongs to one throw of its room. When that throw's hero comes here, time stops until the player taps.
class TutorialZone : public Component {
 public:
  int throwIndex = 0;       // from 0
  float expectedAngle = 0;  // degrees
  float expectedPower = 1;
  bool forceAim = false;                // only the power is the player's
  Ref<SceneObject> targetIndicator;     // marks the place until the power is used there
  Ref<SceneObject> rightAim, wrongAim;  // one of them is seen while the player aims

  Vec2 Aim() const { return Rotated(Vec2(expectedPower, 0), expectedAngle); }
  void ShowStatus(std::optional<bool> isCorrect);  // of the player's aim; none: the player isn't aiming
  void Leave();
  void OnStart() override;
  void OnTriggerEnter(Collider& other) override;
  DESCRIBE(TutorialZone, (Component), throwIndex, expectedAngle, expectedPower, forceAim, targetIndicator, rightAim,
           wrongAim)
};

// Tells that a hero has come there.
struct TutorialZoneCollisionContext {
  Ref<Gameplay::TutorialZone> TutorialZone;
  Ref<Gameplay::Character> Character;
};

class Tutorial final : public virtual Service,
                       public IInitializable,
                       public IGuideLineEvaluator,
                       public IFtueForcedCharacterProvider {
 public:
  void Initialize() override;
  bool IsOver() const { return features->HasSeenFtue("gameplay_ftue_completed"); }
  void ShowStatus(std::optional<bool> isCorrect);

  std::optional<Guided> TryGetGuidedAim(Vec2 aim) override;
  std::optional<Vec2> TryGetForcedAim() override;
  bool IsGuideActive() override;
  void TryRemoveActiveGuide() override;
  std::vector<std::string> GetForcedCharacters() const override;

 private:
  void OnZoneReached(const TutorialZoneCollisionContext& reached);
  const std::vector<Ref<TutorialZone>>& Zones();
  TutorialZone* ZoneOf(int throwIndex);  // nullptr: the player is free

  Needs<FeatureAccessTracker> features;
  Needs<IRoomConfiguration> room;
  Needs<RoomStats> stats;
  Needs<InFlightCharacterQueue> inFlight;
  Needs<DelayedAbilityTriggerQueue> delayed;
  Needs<UiFactory> ui;
  std::optional<std::vector<Ref<TutorialZone>>> zones;  // of the room, once they were asked for
};

}  // namespace Talvero::Ottrel::Gameplay
