#include "game-commons/Runtime/Decks/deck.h"

namespace Talvero::Ottrel::Commons::inline Decks {

Deck IDeckBuilder::BuildForRoster(const std::vector<std::string>& characterIds) {
  Deck deck;
  for (const std::string& id : characterIds) deck.Cards.push_back({id});
  return deck;
}

bool DeckValidator::IsValid(const Deck& deck) const {
  return !deck.Cards.empty() && static_cast<int>(deck.Cards.size()) == settings->totalDeckSize &&
         std::all_of(deck.Cards.begin(), deck.Cards.end(),
                     [this](const Card& card) { return characters->TryGetCharacter(card.CharacterId); });
}

REGISTER(Card)
REGISTER(Deck)
REGISTER(DeckSettings)

}  // namespace Talvero::Ottrel::Commons::inline Decks
