#include "gameplay/Runtime/Decks/deck-controller.h"

#include "gameplay/announce.h"

namespace Talvero::Ottrel::Gameplay {

void DeckController::Select(const Card& card) {
  if (card.RemainingCooldown > 0 || &card == selected) return;
  selected = &card;
  loading->Create({.CharacterId = card.CharacterId});
}

// When no hero has rested, the one with the shortest rest left is taken at once. Rest is counted in throws, so without
// a hero to throw it would never end.
void DeckController::SelectNextAvailable() {
  Card* next = nullptr;
  for (Card& card : run->Deck.Cards) {
    const auto rank = [this](const Card& one) { return std::pair(-one.RemainingCooldown, Recency(one)); };
    if (!next || rank(card) >= rank(*next)) next = &card;
  }
  if (!next) return;
  next->RemainingCooldown = 0;
  Remember(next->CharacterId);
  Select(*next);
}

void DeckController::Remember(std::string_view characterId) {
  std::erase(thrown, characterId);
  thrown.emplace_back(characterId);
}

ptrdiff_t DeckController::Recency(const Card& card) const {
  const auto found = std::ranges::find(thrown, card.CharacterId);
  return found == thrown.end() ? -1 : found - thrown.begin();
}

ROOM_SERVICES(DeckController)

}  // namespace Talvero::Ottrel::Gameplay
