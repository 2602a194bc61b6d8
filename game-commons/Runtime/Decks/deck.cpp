#include "game-commons/Runtime/Decks/deck.h"

#include "commons/Runtime/Utilities/random-choice.h"
#include "engine/lists.h"

namespace Talvero::Ottrel::Commons::inline Decks {

Deck IDeckBuilder::BuildForRoster(const std::vector<HeroName>& characterIds) {
  Deck deck;
  for (const std::string& id : characterIds) deck.Cards.push_back({id});
  return deck;
}

bool DeckValidator::IsValid(const Deck& deck) const {
  return !deck.Cards.empty() && static_cast<int>(deck.Cards.size()) == settings->totalDeckSize &&
         std::ranges::all_of(deck.Cards,
                             [this](const Card& card) { return characters->TryGetCharacter(card.CharacterId); });
}

// Sorts heroes by a random number from 0 to 99 each. Those with the same number keep their order; those in `seen` come
// after all others.
static void DrawLots(std::vector<std::string>& ids, const std::vector<std::string>& seen) {
  std::vector<std::pair<int, std::string>> lots;
  for (std::string& id : ids) {
    const int lot = Random::Range(0, 100) + (IsIn(id, seen) ? 100 : 0);
    lots.emplace_back(lot, std::move(id));
  }
  std::ranges::stable_sort(lots, [](auto& a, auto& b) { return a.first < b.first; });
  std::transform(lots.begin(), lots.end(), ids.begin(), [](auto& lot) { return std::move(lot.second); });
}

std::vector<std::string> DraftController::Unlocked(const std::vector<std::string>& without) const {
  std::vector<std::string> ids;
  for (const auto& hero : characters->characters)
    if (heroes->HasUnlockedCharacter(hero->id) && !IsIn(hero->id, without)) ids.push_back(hero->id);
  return ids;
}

std::vector<std::string> DraftController::GetNextDraft(const std::vector<std::string>& picked,
                                                       const std::vector<std::string>& seen) const {
  std::vector<std::string> own = Unlocked(picked);
  if (own.empty()) own = Unlocked({});
  if (own.empty()) throw std::logic_error("the player has no hero");
  DrawLots(own, seen);

  std::vector<std::string> draft;
  for (const auto& hero : characters->characters)
    if (hero->id != own.front() && !IsIn(hero->id, picked)) draft.push_back(hero->id);
  DrawLots(draft, seen);
  draft.insert(draft.begin(), own.front());
  draft.resize(std::min(draft.size(), static_cast<size_t>(std::max(characters->draftSize, 1))));
  return draft;
}

bool DraftController::HasOthers(const std::vector<std::string>& picked, const std::vector<std::string>& seen) const {
  return std::ranges::any_of(Unlocked(picked), [&](const std::string& id) { return !IsIn(id, seen); });
}

Deck SeededDeckBuilder::BuildWithSeed(uint32_t seed, int count) const {
  std::vector<std::string> ids;
  for (const auto& hero : characters->characters) ids.push_back(hero->id);
  Shuffle(ids, *randomFactory->Create(seed));  // all, so that a new hero changes no others' order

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
