// Heroes as numbers of a throw, and how long each has to rest after one.
#pragma once

#include "game-commons/Runtime/Effects/target-effects.h"
#include "game-commons/Runtime/Runs/active-run.h"
#include "game-commons/Runtime/Stats/stat-provider.h"
#include "gameplay/Runtime/Characters/in-flight.h"
#include "gameplay/Runtime/Daraz/daraz.h"
#include "gameplay/Runtime/Power/power.h"
#include "gameplay/Runtime/Rooms/room-context.h"

namespace Talvero::Ottrel::Gameplay {

struct ICharacterProperties {
  virtual float GetMass(std::string_view characterId) const = 0;
  virtual float GetFiringSpeed() const = 0;      // of a full pull
  virtual float GetAimLineDistance() const = 0;  // how far the preview goes: an x of the view, 0..1
  virtual float GetBounciness(std::string_view characterId) const = 0;
  virtual float GetScale(std::string_view characterId) const = 0;
};
class CharacterProperties final : public virtual Service, public ICharacterProperties {
 public:
  CharacterProperties(std::shared_ptr<DarazGameplaySettings> settings, std::shared_ptr<IStatProvider> stats,
                      std::shared_ptr<IPowerScaleProvider> powerScale)
      : settings(std::move(settings)), stats(std::move(stats)), powerScale(std::move(powerScale)) {}
  float GetMass(std::string_view characterId) const override;
  float GetFiringSpeed() const override;
  float GetAimLineDistance() const override;
  float GetBounciness(std::string_view characterId) const override;
  float GetScale(std::string_view characterId) const override;

 private:
  const std::shared_ptr<DarazGameplaySettings> settings;
  const std::shared_ptr<IStatProvider> stats;
  const std::shared_ptr<IPowerScaleProvider> powerScale;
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
class NoForcedCharacters final : public virtual Service, public IFtueForcedCharacterProvider {};

// Counts every card's rest on with each throw.
class CooldownThrowEventListener final : public GameplayEventListenerBase {
 public:
  CooldownThrowEventListener(std::shared_ptr<ActiveRun> run, std::shared_ptr<ICharacterCollection> characters,
                             std::shared_ptr<IDeckController> deckController,
                             std::shared_ptr<IFtueForcedCharacterProvider> forcedCharacters,
                             std::shared_ptr<RoomContext> room,
                             std::vector<std::shared_ptr<ICharacterThrowListener>> listeners)
      : run(std::move(run)),
        characters(std::move(characters)),
        deckController(std::move(deckController)),
        forcedCharacters(std::move(forcedCharacters)),
        room(std::move(room)),
        listeners(std::move(listeners)) {}

 protected:
  void OnCharacterThrowInternal(const std::string& characterId) override;

 private:
  const std::shared_ptr<ActiveRun> run;
  const std::shared_ptr<ICharacterCollection> characters;
  const std::shared_ptr<IDeckController> deckController;
  const std::shared_ptr<IFtueForcedCharacterProvider> forcedCharacters;
  const std::shared_ptr<RoomContext> room;
  const std::vector<std::shared_ptr<ICharacterThrowListener>> listeners;
};

class CooldownInitializationSystem final : public GameplaySystemBase {
 public:
  CooldownInitializationSystem(std::shared_ptr<ActiveRun> run, std::shared_ptr<DeckSettings> deckSettings,
                               std::shared_ptr<IFtueForcedCharacterProvider> forcedCharacters)
      : run(std::move(run)), deckSettings(std::move(deckSettings)), forcedCharacters(std::move(forcedCharacters)) {}
  void OnGameplayStarted() override;

 private:
  const std::shared_ptr<ActiveRun> run;
  const std::shared_ptr<DeckSettings> deckSettings;
  const std::shared_ptr<IFtueForcedCharacterProvider> forcedCharacters;
};

// --- what their abilities reach

struct DisplayedRangeContext {
  Ref<PoolableVfx> Vfx;
  Ref<Gameplay::Character> Character;
};
using DisplayedRangeIndicators = ReferenceContextCollectionBase<DisplayedRangeContext>;

// Rings around heroes in flight, until the last of them has landed.
class CharacterRangeDisplaySystem final : public GameplaySystemBase {
 public:
  CharacterRangeDisplaySystem(std::shared_ptr<InFlightCharacterQueue> inFlight,
                              std::shared_ptr<DisplayedRangeIndicators> displayed,
                              std::shared_ptr<ICharacterCollection> characters,
                              std::shared_ptr<IParameterProvider> parameters, std::shared_ptr<IVfxPoolManager> vfxPools)
      : inFlight(std::move(inFlight)),
        displayed(std::move(displayed)),
        characters(std::move(characters)),
        parameters(std::move(parameters)),
        vfxPools(std::move(vfxPools)) {}
  void Update(float deltaTime) override;

 private:
  void TryDisplayRange(const Ref<Character>& hero);
  void Cleanup();

  const std::shared_ptr<InFlightCharacterQueue> inFlight;
  const std::shared_ptr<DisplayedRangeIndicators> displayed;
  const std::shared_ptr<ICharacterCollection> characters;
  const std::shared_ptr<IParameterProvider> parameters;
  const std::shared_ptr<IVfxPoolManager> vfxPools;
};

}  // namespace Talvero::Ottrel::Gameplay
