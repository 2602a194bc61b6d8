// Heroes get onto the launcher, and the launcher into the room.
#pragma once

#include "gameplay/Runtime/Characters/character-properties.h"
#include "gameplay/Runtime/Daraz/shots.h"

namespace Talvero::Ottrel::Gameplay {

struct DarazLoadingContext {
  std::string CharacterId;
};
using DarazLoadingQueue = ReferenceContextCollectionBase<DarazLoadingContext>;

struct IDarazCharacterLoader {
  virtual void LoadCharacter(Character& character, bool loadForFiring) = 0;
  virtual Ref<Character> UnloadCharacter() = 0;  // whoever asks, takes care of it
  virtual void Place(bool aiming) = 0;           // the loaded hero, where it belongs now
};
class DarazCharacterLoader final : public virtual Service, public IDarazCharacterLoader {
 public:
  void LoadCharacter(Character& character, bool loadForFiring) override;
  Ref<Character> UnloadCharacter() override;
  void Place(bool aiming) override;

 private:
  Needs<DarazContext> daraz;
  Needs<ICharacterProperties> properties;
  Needs<ICharacterCollection> characters;
  Needs<IFeedbackController> feedback;
};

class DarazInitializationSystem final : public GameplaySystemBase {
 public:
  void Initialize() override;

 private:
  Needs<DarazContext> daraz;
  Needs<DarazGameplaySettings> settings;
  Needs<RoomContext> room;
  NeedsRef<PlayArea> playArea;
};

// Puts the chosen hero on the launcher, once no throw is under way.
class DarazLoadingSystem final : public GameplaySystemBase {
 public:
  void Update(float deltaTime) override;

 private:
  Needs<DarazLoadingQueue> wanted;
  Needs<RoomContext> room;
  Needs<DarazShootQueue> shots;
  Needs<MultishotQueue> multishots;
  Needs<IDarazCharacterLoader> loader;
  Needs<ICharacterPool> pool;
};

// The launcher and its hero follow the aim.
class DarazTransformUpdateSystem final : public GameplaySystemBase {
 public:
  void Initialize() override { FixedUpdate(0); }
  void FixedUpdate(float fixedDeltaTime) override;

 private:
  Needs<DarazContext> daraz;
  Needs<ActiveAimContext> aim;
  Needs<RoomContext> room;
  Needs<DarazShootQueue> shots;
  Needs<MultishotQueue> multishots;
  Needs<IDarazCharacterLoader> loader;
};

}  // namespace Talvero::Ottrel::Gameplay
