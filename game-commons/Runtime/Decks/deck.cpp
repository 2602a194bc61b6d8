#include "game-commons/Runtime/Decks/deck.h"

#include "commons/Runtime/Utilities/random-choice.h"
#include "engine/data/preferences.h"

namespace Talvero::Ottrel::Commons::inline Decks {

static constexpr std::string_view LastHeroes = "last_heroes";  // ",carrot,bamboo,": in the order of the picks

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

static bool Contains(const std::vector<std::string>& ids, const std::string& id) {
  return std::find(ids.begin(), ids.end(), id) != ids.end();
}

std::vector<std::string> DraftController::GetNextDraft(const std::vector<std::string>& picked) {
  if (picked.empty()) wasLockedOneShown = false;
  std::vector<std::string> draft, again, locked;
  for (const auto& hero : characters->characters)
    (!heroes->HasUnlockedCharacter(hero->id) ? locked : Contains(picked, hero->id) ? again : draft).push_back(hero->id);
  if (draft.empty()) draft = again;
  if (draft.empty()) throw std::logic_error("the player has no hero");
  DrawLots(draft);

  const std::string lastTime = Preferences::GetText(LastHeroes);
  const auto place = [&](const std::string& id) { return lastTime.find("," + id + ","); };  // the largest: none
  const auto known =
      std::min_element(draft.begin(), draft.end(), [&](auto& a, auto& b) { return place(a) < place(b); });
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
  Preferences::SetText(LastHeroes, fmt::format(",{},", fmt::join(picked.rbegin(), picked.rend(), ",")));
}

Deck SeededDeckBuilder::BuildWithSeed(uint32_t seed, int count) const {
  std::vector<std::string> ids;
  for (const auto& hero : characters->characters) ids.push_back(hero->id);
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
