// Heroes as numbers of a throw, and how long each has to rest after one.
#pragma once

#include "commons/Runtime/Gameplay/gameplay-systems.h"
#include "game-commons/Runtime/Runs/active-run.h"
#include "gameplay/Runtime/Characters/character.h"
#include "gameplay/Runtime/Rooms/room-context.h"
#include "gameplay/Runtime/Turns/gameplay-events.h"

namespace Talvero::Ottrel::Gameplay {

struct ICharacterProperties {
  virtual float GetMass(std::string_view characterId) const = 0;
  virtual float GetFiringSpeed() const = 0;      // of a full pull
  virtual float GetAimLineDistance() const = 0;  // how far the preview goes: an x of the view, 0..1
  virtual float GetBounciness(std::string_view characterId) const = 0;
  virtual float GetScale(std::string_view characterId) const = 0;
};

// Into play, with the mass, size and bounce that it has in this run.
void Launch(Character& hero, const ICharacterProperties& properties, Vec2 from, Vec2 velocity);

// --- resting

struct IDeckController {
  virtual void DiscardSelected() = 0;  // the card of the hero that was thrown
};
struct ICharacterThrowListener {
  virtual void OnCharacterThrown(std::string_view characterId) = 0;
};
// Heroes that the tutorial wants thrown; empty: all as the player likes.
struct IFtueForcedCharacterProvider {
  virtual std::vector<std::string> GetForcedCharacters() const { return {}; }
};

// Counts every card's rest on with each throw.
class CooldownThrowEventListener final : public GameplayEventListenerBase {
 protected:
  void OnCharacterThrowInternal(const std::string& characterId) override;

 private:
  Needs<ActiveRun> run;
  Needs<CharacterCollection> characters;
  Needs<IDeckController> deckController;
  Needs<IFtueForcedCharacterProvider> forcedCharacters;
  Needs<RoomContext> room;
  NeedsAll<ICharacterThrowListener> listeners;
};

class CooldownInitializationSystem final : public GameplaySystemBase {
 public:
  void OnGameplayStarted() override;

 private:
  Needs<ActiveRun> run;
  Needs<DeckSettings> deckSettings;
  Needs<IFtueForcedCharacterProvider> forcedCharacters;
};

// --- what their abilities reach

}  // namespace Talvero::Ottrel::Gameplay
