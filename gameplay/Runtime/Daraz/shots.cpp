#include "gameplay/Runtime/Daraz/shots.h"

#include "commons/Runtime/Feedback/feedback.h"
#include "game-commons/Runtime/Effects/body-effects.h"
#include "game-commons/Runtime/Parameters/operations.h"
#include "game-commons/Runtime/Stats/stat-provider.h"
#include "gameplay/Runtime/Characters/character-properties.h"
#include "gameplay/Runtime/Characters/in-flight.h"
#include "gameplay/Runtime/Characters/passing-heroes.h"
#include "gameplay/Runtime/Daraz/daraz.h"
#include "gameplay/Runtime/Daraz/loading.h"
#include "gameplay/Runtime/Turns/gameplay-events.h"
#include "gameplay/announce.h"

namespace Talvero::Ottrel::Gameplay {

class DarazFireSystem final : public GameplaySystemBase {
 public:
  void FixedUpdate(float fixedDeltaTime) override;

 private:
  void Throw(const DarazShootContext& shot, const CharacterConfiguration& configuration);
  Character& HeroFor(const DarazShootContext& shot);  // on the launcher, aimed
  void FireOnSpawn(Character& hero, const CharacterConfiguration& configuration);
  void CheckForMultishot(const Character& hero, Vec2 aim);
  void CheckForSplitShot(const Character& hero, Vec2 aim);

  Needs<DarazShootQueue> shots;
  Needs<MultishotQueue> multishots;
  Needs<DarazContext> daraz;
  Needs<DarazGameplaySettings> settings;
  Needs<IDarazCharacterLoader> loader;
  Needs<ICharacterPool> pool;
  Needs<CharacterCollection> characters;
  Needs<ICharacterProperties> properties;
  Needs<IStatProvider> stats;
  Needs<IParameterProvider> parameters;
  Needs<InFlightCharacterQueue> inFlight;
  Needs<PassingHeroes> passing;
  Needs<AbilityActivationQueue> activations;
  Needs<IFeedbackController> feedback;
  NeedsAll<IGameplayEventListener> listeners;
};

// Throws the copies when their time has come.
class MultishotSystem final : public GameplaySystemBase {
 public:
  void Update(float deltaTime) override;

 private:
  Needs<MultishotQueue> multishots;
  Needs<DarazShootQueue> shots;
  Needs<DarazContext> daraz;
};

Vec2 SplitShotAim(Vec2 aim, int index, float angleStep) {
  const int steps = index / 2 + 1;
  return Rotated(aim, static_cast<float>(index % 2 ? -steps : steps) * angleStep);
}

void DarazFireSystem::FixedUpdate(float fixedDeltaTime) {
  if (!shots->Any()) return;
  const DarazShootContext shot = *shots->First();
  shots->Remove(*shots->First());
  if (const CharacterConfiguration* hero = characters->TryGetCharacter(shot.CharacterId)) Throw(shot, *hero);
}

void DarazFireSystem::Throw(const DarazShootContext& shot, const CharacterConfiguration& configuration) {
  Character& hero = HeroFor(shot);
  Launch(hero, *properties, Flat(daraz->Daraz->firePoint->Position()), shot.ShootVector * properties->GetFiringSpeed());
  for (const InFlightCharacterContext& other : inFlight->Values()) passing->Add(hero, *other.Character);
  inFlight->Create({.Character = &hero, .FireTime = Time::Now()});
  daraz->Daraz->SetPowerAndAim(0, Vec2(1, 0), false);
  FireOnSpawn(hero, configuration);
  loader->UnloadCharacter();
  feedback->PlayFeedback(shot.ShootFeedback);

  if (shot.Flags == DarazShootFlags::ThrownByPlayer) feedback->PlayFeedback(configuration.shoutFeedback);
  if (shot.Flags == DarazShootFlags::ThrownByPlayer) CheckForMultishot(hero, shot.ShootVector);
  if (shot.Flags != DarazShootFlags::ThrownBySplitShot) CheckForSplitShot(hero, shot.ShootVector);
  if (shot.Flags == DarazShootFlags::ThrownByPlayer)
    for (const auto& listener : listeners) listener->OnGameplayEvent(GameplayEvent::Throw, hero.id);
}

Character& DarazFireSystem::HeroFor(const DarazShootContext& shot) {
  if (!daraz->LoadedCharacter || daraz->LoadedCharacter->id != shot.CharacterId) {
    if (const Ref<Character> other = loader->UnloadCharacter()) pool->Discard(other);
    loader->LoadCharacter(*pool->Get(shot.CharacterId), true);
  }
  const Vec2 aim = shot.ShootVector;
  daraz->Daraz->SetPowerAndAim(glm::length(aim), Normalized(aim), true);
  daraz->LoadedCharacter->SetAim(aim);
  return *daraz->LoadedCharacter;
}

void DarazFireSystem::FireOnSpawn(Character& hero, const CharacterConfiguration& configuration) {
  const AbilityEffects& ability = configuration.ability->abilityEffects;
  if (ability.Find<ActivationOnSpawn>())
    activations->Create({.Effects = EffectsOf(configuration.ability),
                         .Duration = parameters->Get(hero.id, ability.duration),
                         .Caster = &hero,
                         .Position = hero.characterRigidbody->Position()});
}

void DarazFireSystem::CheckForMultishot(const Character& hero, Vec2 aim) {
  const int count = stats->Get<int>(StatIds::MULTI_SHOT_COUNT, hero.id);
  for (int copy = 1; copy <= count; ++copy)
    multishots->Create({.ShootVector = aim,
                        .ShootPosition = hero.object->Position(),
                        .Id = hero.id,
                        .Delay = settings->MultishotDelay * static_cast<float>(copy)});
}

void DarazFireSystem::CheckForSplitShot(const Character& hero, Vec2 aim) {
  const int count = stats->Get<int>(StatIds::SPLIT_SHOT_COUNT, hero.id);
  for (int i = 0; i < count; ++i)
    shots->Create({.ShootVector = SplitShotAim(aim, i, settings->SplitShotAngle),
                   .Flags = DarazShootFlags::ThrownBySplitShot,
                   .CharacterId = hero.id});
}

void MultishotSystem::Update(float deltaTime) {
  if (shots->Any()) return;
  for (MultishotContext& copy : multishots->Values()) {
    if (!std::exchange(copy.Loaded, true)) continue;
    if (copy.Delay > 0) {
      daraz->Daraz->SetPowerAndAim(glm::length(copy.ShootVector), Normalized(copy.ShootVector), true);
      copy.Delay -= deltaTime;
      continue;
    }
    shots->Create(
        {.ShootVector = copy.ShootVector, .Flags = DarazShootFlags::ThrownByMultishot, .CharacterId = copy.Id});
    multishots->SafeRemove(copy);
  }
}

ROOM_SYSTEMS(DarazFireSystem, MultishotSystem)
ROOM_QUEUE(MultishotQueue, 2)
ROOM_QUEUE(DarazShootQueue, 2)

}  // namespace Talvero::Ottrel::Gameplay
