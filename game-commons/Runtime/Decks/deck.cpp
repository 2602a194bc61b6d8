#include "game-commons/Runtime/Decks/deck.h"

#include <boost/algorithm/string.hpp>

#include "commons/Runtime/Utilities/random-choice.h"
#include "engine/data/preferences.h"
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

// By lots from 0 to 99. Heroes who draw the same keep their order.
static void DrawLots(std::vector<std::string>& ids) {
  std::vector<std::pair<int, std::string>> lots;
  for (std::string& id : ids) lots.emplace_back(Random::Range(0, 100), std::move(id));
  std::ranges::stable_sort(lots, [](auto& a, auto& b) { return a.first < b.first; });
  std::transform(lots.begin(), lots.end(), ids.begin(), [](auto& lot) { return std::move(lot.second); });
}

std::vector<std::string> DraftController::GetNextDraft(const std::vector<std::string>& picked) {
  if (picked.empty()) wasLockedOneShown = false;
  std::vector<std::string> draft, again, locked;
  for (const auto& hero : characters->characters)
    (!heroes->HasUnlockedCharacter(hero->id) ? locked : IsIn(hero->id, picked) ? again : draft).push_back(hero->id);
  if (draft.empty()) draft = again;
  if (draft.empty()) throw std::logic_error("the player has no hero");
  DrawLots(draft);

  const std::vector<std::string> lastTime = LastHeroes();
  const auto place = [&](const std::string& id) { return std::ranges::find(lastTime, id); };
  const auto known = std::ranges::min_element(draft, [&](auto& a, auto& b) { return place(a) < place(b); });
  std::rotate(draft.begin(), known, known + 1);

  const auto size = static_cast<size_t>(std::max(characters->draftSize, 1));
  if (draft.size() < size && !locked.empty() && !std::exchange(wasLockedOneShown, true)) {
    DrawLots(locked);
    draft.push_back(locked.front());
  }
  draft.resize(std::min(draft.size(), size));
  return draft;
}

void DraftController::Remember(const std::vector<std::string>& picked) {
  const auto team = lastTeam->Get() ? lastTeam->Get() : std::make_shared<LastTeam>();
  team->Heroes.assign(picked.rbegin(), picked.rend());
  lastTeam->CreateOrUpdate(team);
}

// Games of before the record have them as ",carrot,bamboo,".
std::vector<std::string> DraftController::LastHeroes() const {
  if (lastTeam->Get()) return lastTeam->Get()->Heroes;
  std::vector<std::string> heroes;
  boost::split(heroes, Preferences::GetText("last_heroes"), boost::is_any_of(","));
  return heroes;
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
REGISTER(LastTeam)

}  // namespace Talvero::Ottrel::Commons::inline Decks
