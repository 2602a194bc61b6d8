// The heroes that a run is played with.
#pragma once

#include "commons/Runtime/Json/json-file-repository.h"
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

// Whom the player picked last.
class LastTeam : public GuidEntityBase {
 public:
  std::vector<std::string> Heroes;  // in the order of the picks
  DESCRIBE(LastTeam, (GuidEntityBase), Heroes)
};
using LastTeamRepository = UniqueJsonFileRepository<Guid, LastTeam>;

// What the player chooses from, one hero after the other.
class DraftController final : public virtual Service {
 public:
  // Heroes of the player that weren't picked yet, and first of them one who was there last time. When all are picked,
  // one comes again. Where there are too few, somebody who is still locked may fill the gap, once in a run.
  std::vector<std::string> GetNextDraft(const std::vector<std::string>& picked);
  void Remember(const std::vector<std::string>& picked);  // for the next time; both begin with the newest pick

 private:
  std::vector<std::string> LastHeroes() const;

  bool wasLockedOneShown = false;
  Needs<LastTeamRepository> lastTeam;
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
