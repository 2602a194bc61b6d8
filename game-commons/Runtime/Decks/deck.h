// The heroes that a run is played with.
#pragma once

#include "engine/task.h"
#include "game-commons/Runtime/Characters/character-configuration.h"

namespace Talvero::Ottrel::Commons::inline Decks {

struct Card {
  std::string CharacterId;
  int RemainingCooldown = 0;  // throws until it can be thrown again
  DESCRIBE(Card, (), CharacterId, RemainingCooldown)
};
struct Deck {
  std::vector<Card> Cards;
  DESCRIBE(Deck, (), Cards)
};

class DeckSettings : public Settings {
 public:
  int totalDeckSize = 5;
  DESCRIBE(DeckSettings, (), totalDeckSize)
};

struct IDeckBuilder {
  virtual Task<Deck> BuildAsync() = 0;  // as the player likes it
  static Deck BuildForRoster(const std::vector<std::string>& characterIds);
};

struct IDeckValidator {
  virtual bool IsValid(const Deck& deck) const = 0;
};
class DeckValidator final : public virtual Service, public IDeckValidator {
 public:
  bool IsValid(const Deck& deck) const override;

 private:
  Needs<ICharacterCollection> characters;
  Needs<DeckSettings> settings;
};

}  // namespace Talvero::Ottrel::Commons::inline Decks
