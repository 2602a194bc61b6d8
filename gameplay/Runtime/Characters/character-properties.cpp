#include "gameplay/Runtime/Characters/character-properties.h"

#include "game-commons/Runtime/Effects/target-effects.h"
#include "gameplay/Runtime/Characters/in-flight.h"
#include "gameplay/Runtime/Daraz/daraz.h"
#include "gameplay/Runtime/Power/power.h"
#include "gameplay/Runtime/Vfx/radial-vfx.h"
#include "gameplay/announce.h"

namespace Talvero::Ottrel::Gameplay {

struct DisplayedRangeContext {
  Ref<PoolableVfx> Vfx;
  Ref<Gameplay::Character> Character;
};

struct CooldownRevealContext {
  Commons::Card Card;
};

using CooldownReveals = ReferenceContextCollectionBase<CooldownRevealContext>;  // nobody shows them yet
using DisplayedRangeIndicators = ReferenceContextCollectionBase<DisplayedRangeContext>;

// Rings around heroes in flight, until the last of them has landed.
class CharacterRangeDisplaySystem final : public GameplaySystemBase {
 public:
  void Update(float deltaTime) override;

 private:
  void TryDisplayRange(const Ref<Character>& hero);
  void Cleanup();

  Needs<InFlightCharacterQueue> inFlight;
  Needs<DisplayedRangeIndicators> displayed;
  Needs<CharacterCollection> characters;
  Needs<IParameterProvider> parameters;
  Needs<VfxPoolManager> vfxPools;
};

class CharacterProperties final : public virtual Service, public ICharacterProperties {
 public:
  float GetMass(std::string_view characterId) const override;
  float GetFiringSpeed() const override;
  float GetAimLineDistance() const override;
  float GetBounciness(std::string_view characterId) const override;
  float GetScale(std::string_view characterId) const override;

 private:
  Needs<DarazGameplaySettings> settings;
  Needs<IStatProvider> stats;
  Needs<IPowerScaleProvider> powerScale;
};

float CharacterProperties::GetMass(std::string_view characterId) const {
  return stats->Get<float>(StatIds::CHARACTER_MASS, characterId) * powerScale->Get();
}
float CharacterProperties::GetFiringSpeed() const {
  return stats->Get<float>(StatIds::THROW_MULTIPLIER) * settings->Speed;
}
float CharacterProperties::GetAimLineDistance() const { return stats->Get<float>(StatIds::AIM_LINE_LENGTH); }
float CharacterProperties::GetBounciness(std::string_view characterId) const {
  return stats->Get<float>(StatIds::CHARACTER_BOUNCINESS, characterId);
}
float CharacterProperties::GetScale(std::string_view characterId) const {
  return stats->Get<float>(StatIds::CHARACTER_SIZE, characterId);
}

void Launch(Character& hero, const ICharacterProperties& properties, Vec2 from, Vec2 velocity) {
  Body& body = *hero.characterRigidbody;
  hero.object->SetParent(nullptr);
  body.SetPosition(from);
  body.SetMass(properties.GetMass(hero.id));
  if (body.Material()) body.Material()->bounciness = properties.GetBounciness(hero.id);
  hero.object->SetLocalScale(properties.GetScale(hero.id));
  hero.OnThrow();
  body.SetSimulated(true);
  body.SetVelocity(velocity);
}

// --- resting

static bool IsOneOf(const std::vector<std::string>& heroes, std::string_view hero) {
  return std::find(heroes.begin(), heroes.end(), hero) != heroes.end();
}

void CooldownThrowEventListener::OnCharacterThrowInternal(const std::string& characterId) {
  const CharacterConfiguration* thrown = characters->TryGetCharacter(characterId);
  if (!thrown) throw std::out_of_range("No hero " + characterId);
  const std::vector<std::string> forced = forcedCharacters->GetForcedCharacters();
  const bool isForced = IsOneOf(forced, characterId);
  // Whoever is the only choice can't rest.
  const bool isAlone = isForced ? forced.size() == 1 : run->Deck.Cards.size() == 1;
  for (Card& card : run->Deck.Cards) {
    if (card.CharacterId == characterId) {
      card.RemainingCooldown = isAlone ? 0 : thrown->cooldown;
      deckController->DiscardSelected();
    } else if (!isForced || (!isAlone && IsOneOf(forced, card.CharacterId))) {
      card.RemainingCooldown = std::max(card.RemainingCooldown - 1, 0);
    }
  }
  room->UsedCharacterIds.push_back(characterId);
  for (const auto& listener : listeners) listener->OnCharacterThrown(characterId);
}

void CooldownInitializationSystem::OnGameplayStarted() {
  const std::vector<std::string> forced = forcedCharacters->GetForcedCharacters();
  for (Card& card : run->Deck.Cards) {
    if (deckSettings->totalDeckSize <= 2) card.RemainingCooldown = 0;
    if (forced.empty()) continue;
    if (!IsOneOf(forced, card.CharacterId))
      card.RemainingCooldown = 1;
    else if (forced.size() == 1)
      card.RemainingCooldown = 0;
  }
}

// --- what their abilities reach

void CharacterRangeDisplaySystem::Update(float deltaTime) {
  if (!inFlight->Any()) return Cleanup();
  for (const InFlightCharacterContext& flight : inFlight->Values())
    if (!displayed->Any([&](const DisplayedRangeContext& shown) { return shown.Character == flight.Character; }))
      TryDisplayRange(flight.Character);
  for (const DisplayedRangeContext& shown : displayed->Values())
    if (shown.Character && shown.Vfx)
      shown.Vfx->object->SetPosition(Vec3(Flat(shown.Character->object->Position()), -3));
}

void CharacterRangeDisplaySystem::TryDisplayRange(const Ref<Character>& hero) {
  const CharacterConfiguration* configuration = characters->TryGetCharacter(hero->id);
  if (!configuration || configuration->rangeVfx.empty()) return;
  for (const AbilityEffect& entry : configuration->ability->abilityEffects.effects) {
    const auto* targets = dynamic_cast<const MarkTargetsInRange*>(entry.effect.get());
    if (!targets) continue;
    const Ref<PoolableVfx> ring = vfxPools->Show(configuration->rangeVfx, Vec3(Flat(hero->object->Position()), -3));
    if (const auto radial = As<IRadialVfx>(ring)) radial->SetRadius(parameters->Get(hero->id, targets->Radius));
    displayed->Create({.Vfx = ring, .Character = hero});
    return;
  }
}

void CharacterRangeDisplaySystem::Cleanup() {
  for (const DisplayedRangeContext& shown : displayed->Values()) vfxPools->Return(shown.Vfx);
  displayed->Clear();
}

ROOM_SYSTEMS(CooldownInitializationSystem, CharacterRangeDisplaySystem)
ROOM_SERVICES(CharacterProperties, CooldownThrowEventListener)
ROOM_QUEUE(DisplayedRangeIndicators, 2)
ROOM_QUEUE(CooldownReveals, 4)

}  // namespace Talvero::Ottrel::Gameplay
