// The heroes that a run is played with.
#pragma once

#include "commons/Runtime/Utilities/Numerics/random.h"
#include "engine/task.h"
#include "game-commons/Runtime/Characters/character-stats.h"
#include "game-commons/names.h"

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
  static Deck BuildForRoster(const std::vector<HeroName>& characterIds);
};

class DeckValidator final : public virtual Service {
 public:
  bool IsValid(const Deck& deck) const;

 private:
  Needs<CharacterCollection> characters;
  Needs<DeckSettings> settings;
};

// What the player chooses from, one hero after the other.
class DraftController final : public virtual Service {
 public:
  // Heroes that weren't picked yet. The first is the player's; the others may still be locked. Those who were just seen
  // only fill what is left. When all of the player's are picked, one comes again.
  std::vector<std::string> GetNextDraft(const std::vector<std::string>& picked,
                                        const std::vector<std::string>& seen = {}) const;
  bool HasOthers(const std::vector<std::string>& picked, const std::vector<std::string>& seen) const;  // to pick

 private:
  std::vector<std::string> Unlocked(const std::vector<std::string>& without) const;

  Needs<CharacterCollection> characters;
  Needs<PlayerCharacterProvider> heroes;
};

// The same heroes for everyone who plays the same event, as far as they have them.
class SeededDeckBuilder final : public virtual Service {
 public:
  Deck BuildWithSeed(uint32_t seed, int count) const;

 private:
  Needs<RandomFactory> randomFactory;
  Needs<CharacterCollection> characters;
  Needs<PlayerCharacterProvider> heroes;
};

}  // namespace Talvero::Ottrel::Commons::inline Decks
