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
  DarazCharacterLoader(std::shared_ptr<DarazContext> daraz, std::shared_ptr<ICharacterProperties> properties,
                       std::shared_ptr<ICharacterCollection> characters, std::shared_ptr<IFeedbackController> feedback)
      : daraz(std::move(daraz)),
        properties(std::move(properties)),
        characters(std::move(characters)),
        feedback(std::move(feedback)) {}
  void LoadCharacter(Character& character, bool loadForFiring) override;
  Ref<Character> UnloadCharacter() override;
  void Place(bool aiming) override;

 private:
  const std::shared_ptr<DarazContext> daraz;
  const std::shared_ptr<ICharacterProperties> properties;
  const std::shared_ptr<ICharacterCollection> characters;
  const std::shared_ptr<IFeedbackController> feedback;
};

class DarazInitializationSystem final : public GameplaySystemBase {
 public:
  DarazInitializationSystem(std::shared_ptr<DarazContext> daraz, std::shared_ptr<DarazGameplaySettings> settings,
                            std::shared_ptr<RoomContext> room, Ref<PlayArea> playArea)
      : daraz(std::move(daraz)), settings(std::move(settings)), room(std::move(room)), playArea(playArea) {}
  void Initialize() override;

 private:
  const std::shared_ptr<DarazContext> daraz;
  const std::shared_ptr<DarazGameplaySettings> settings;
  const std::shared_ptr<RoomContext> room;
  const Ref<PlayArea> playArea;
};

// Puts the chosen hero on the launcher, once no throw is under way.
class DarazLoadingSystem final : public GameplaySystemBase {
 public:
  DarazLoadingSystem(std::shared_ptr<DarazLoadingQueue> wanted, std::shared_ptr<RoomContext> room,
                     std::shared_ptr<DarazShootQueue> shots, std::shared_ptr<MultishotQueue> multishots,
                     std::shared_ptr<IDarazCharacterLoader> loader, std::shared_ptr<ICharacterPool> pool)
      : wanted(std::move(wanted)),
        room(std::move(room)),
        shots(std::move(shots)),
        multishots(std::move(multishots)),
        loader(std::move(loader)),
        pool(std::move(pool)) {}
  void Update(float deltaTime) override;

 private:
  const std::shared_ptr<DarazLoadingQueue> wanted;
  const std::shared_ptr<RoomContext> room;
  const std::shared_ptr<DarazShootQueue> shots;
  const std::shared_ptr<MultishotQueue> multishots;
  const std::shared_ptr<IDarazCharacterLoader> loader;
  const std::shared_ptr<ICharacterPool> pool;
};

// The launcher and its hero follow the aim.
class DarazTransformUpdateSystem final : public GameplaySystemBase {
 public:
  DarazTransformUpdateSystem(std::shared_ptr<DarazContext> daraz, std::shared_ptr<ActiveAimContext> aim,
                             std::shared_ptr<RoomContext> room, std::shared_ptr<DarazShootQueue> shots,
                             std::shared_ptr<MultishotQueue> multishots, std::shared_ptr<IDarazCharacterLoader> loader)
      : daraz(std::move(daraz)),
        aim(std::move(aim)),
        room(std::move(room)),
        shots(std::move(shots)),
        multishots(std::move(multishots)),
        loader(std::move(loader)) {}
  void Initialize() override { FixedUpdate(0); }
  void FixedUpdate(float fixedDeltaTime) override;

 private:
  const std::shared_ptr<DarazContext> daraz;
  const std::shared_ptr<ActiveAimContext> aim;
  const std::shared_ptr<RoomContext> room;
  const std::shared_ptr<DarazShootQueue> shots;
  const std::shared_ptr<MultishotQueue> multishots;
  const std::shared_ptr<IDarazCharacterLoader> loader;
};

}  // namespace Talvero::Ottrel::Gameplay
