#include "gameplay/Runtime/Characters/cooldowns.h"

#include "engine/lists.h"
#include "gameplay/announce.h"

namespace Talvero::Ottrel::Gameplay {

struct CooldownRevealContext {
  Commons::Card Card;
};
using CooldownReveals = ReferenceContextCollectionBase<CooldownRevealContext>;  // no system shows them yet

void CooldownThrowEventListener::OnCharacterThrowInternal(const std::string& characterId) {
  const CharacterConfiguration* thrown = characters->TryGetCharacter(characterId);
  if (!thrown) throw std::out_of_range("No hero " + characterId);
  const std::vector<std::string> forced = forcedCharacters->GetForcedCharacters();
  const bool isForced = IsIn(characterId, forced);
  // The only hero there is to throw needs no rest.
  const bool isAlone = isForced ? forced.size() == 1 : run->Deck.Cards.size() == 1;
  for (Card& card : run->Deck.Cards) {
    if (card.CharacterId == characterId) {
      card.RemainingCooldown = isAlone ? 0 : thrown->cooldown;
      deckController->DiscardSelected();
    } else if (!isForced || (!isAlone && IsIn(card.CharacterId, forced))) {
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
    if (!IsIn(card.CharacterId, forced))
      card.RemainingCooldown = 1;
    else if (forced.size() == 1)
      card.RemainingCooldown = 0;
  }
}

ROOM_SYSTEMS(CooldownInitializationSystem)
ROOM_SERVICES(CooldownThrowEventListener)
ROOM_QUEUE(CooldownReveals, 4)

}  // namespace Talvero::Ottrel::Gameplay
