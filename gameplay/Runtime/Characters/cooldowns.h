// After a throw its hero rests: for so many throws of others as its card says.
#pragma once

#include "commons/Runtime/Gameplay/gameplay-systems.h"
#include "game-commons/Runtime/Characters/character-configuration.h"
#include "game-commons/Runtime/Runs/active-run.h"
#include "gameplay/Runtime/Ftue/forced-characters.h"
#include "gameplay/Runtime/Rooms/room-context.h"
#include "gameplay/Runtime/Turns/gameplay-events.h"

namespace Talvero::Ottrel::Gameplay {

struct IDeckController {
  virtual void DiscardSelected() = 0;  // the card of the hero that was thrown
};
struct ICharacterThrowListener {
  virtual void OnCharacterThrown(std::string_view characterId) = 0;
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

}  // namespace Talvero::Ottrel::Gameplay
