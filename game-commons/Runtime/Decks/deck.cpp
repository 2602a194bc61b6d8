#include "game-commons/Runtime/Decks/deck.h"

#include "commons/Runtime/Utilities/random-choice.h"

namespace Talvero::Ottrel::Commons::inline Decks {

Deck IDeckBuilder::BuildForRoster(const std::vector<HeroName>& characterIds) {
  Deck deck;
  for (const std::string& id : characterIds) deck.Cards.push_back({id});
  return deck;
}

bool DeckValidator::IsValid(const Deck& deck) const {
  return !deck.Cards.empty() && static_cast<int>(deck.Cards.size()) == settings->totalDeckSize &&
         std::all_of(deck.Cards.begin(), deck.Cards.end(),
                     [this](const Card& card) { return characters->TryGetCharacter(card.CharacterId); });
}

// By lots from 0 to 99. Heroes who draw the same keep their order.
static void DrawLots(std::vector<std::string>& ids) {
  std::vector<std::pair<int, std::string>> lots;
  for (std::string& id : ids) lots.emplace_back(Random::Range(0, 100), std::move(id));
  std::stable_sort(lots.begin(), lots.end(), [](auto& a, auto& b) { return a.first < b.first; });
  std::transform(lots.begin(), lots.end(), ids.begin(), [](auto& lot) { return std::move(lot.second); });
}

std::vector<std::string> DraftController::GetNextDraft(const std::vector<std::string>& picked) const {
  std::vector<std::string> others, unlocked, again;
  for (const auto& hero : characters->Characters()) {
    const bool isPicked = std::find(picked.begin(), picked.end(), hero->id) != picked.end();
    if (!isPicked) others.push_back(hero->id);
    if (heroes->HasUnlockedCharacter(hero->id)) (isPicked ? again : unlocked).push_back(hero->id);
  }
  if (unlocked.empty()) unlocked = again;
  if (unlocked.empty()) throw std::logic_error("the player has no hero");
  DrawLots(unlocked);

  std::vector<std::string> draft{unlocked.front()};
  std::erase(others, draft.front());
  DrawLots(others);
  others.resize(std::clamp<size_t>(std::max(characters->draftSize - 1, 0), 0, others.size()));
  draft.insert(draft.end(), others.begin(), others.end());
  return draft;
}

Deck SeededDeckBuilder::BuildWithSeed(uint32_t seed, int count) const {
  std::vector<std::string> ids;
  for (const auto& hero : characters->Characters()) ids.push_back(hero->id);
  Talvero::Commons::Shuffle(ids, *randomFactory->Create(seed));  // all, so that a new hero changes no others' order

  Deck deck;
  for (const std::string& id : ids) {
    if (!heroes->HasUnlockedCharacter(id)) continue;
    deck.Cards.push_back({id});
    if (static_cast<int>(deck.Cards.size()) >= count) break;
  }
  return deck;
}

REGISTER(Card)
REGISTER(Deck)
REGISTER(DeckSettings)

}  // namespace Talvero::Ottrel::Commons::inline Decks
