#include "gameplay/Runtime/Daraz/loading.h"

#include "commons/Runtime/Feedback/feedback.h"
#include "gameplay/Runtime/Characters/character-properties.h"
#include "gameplay/Runtime/Daraz/daraz.h"
#include "gameplay/Runtime/Daraz/shots.h"
#include "gameplay/Runtime/Rooms/room-context.h"
#include "gameplay/announce.h"

namespace Talvero::Ottrel::Gameplay {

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
  void Initialize() override { Update(0); }
  void Update(float deltaTime) override;

 private:
  Needs<DarazContext> daraz;
  Needs<ActiveAimContext> aim;
  Needs<RoomContext> room;
  Needs<DarazShootQueue> shots;
  Needs<MultishotQueue> multishots;
  Needs<IDarazCharacterLoader> loader;
};

class DarazCharacterLoader final : public virtual Service, public IDarazCharacterLoader {
 public:
  void LoadCharacter(Character& character, bool loadForFiring) override;
  Ref<Character> UnloadCharacter() override;
  void Place(bool aiming) override;

 private:
  Needs<DarazContext> daraz;
  Needs<ICharacterProperties> properties;
  Needs<CharacterCollection> characters;
  Needs<IFeedbackController> feedback;
  float inPouch = 0;  // 0: at rest; 1: ready to fly
};

// --- one hero

void DarazCharacterLoader::LoadCharacter(Character& character, bool loadForFiring) {
  daraz->LoadedCharacter = &character;
  inPouch = loadForFiring ? 1 : 0;
  Place(loadForFiring);
  if (const CharacterConfiguration* hero = characters->TryGetCharacter(character.id))
    feedback->PlayFeedback(hero->loadedFeedback);
  character.OnSpawn();
}

// It glides from one place to the other.
void DarazCharacterLoader::Place(bool aiming) {
  constexpr float RestingSize = 1.25f, Speed = 9;  // times the whole way in a second
  const Ref<Character>& hero = daraz->LoadedCharacter;
  if (!hero || hero->characterRigidbody->Simulated()) return;
  SceneObject& object = *hero->object;
  inPouch = MoveTowards(inPouch, aiming ? 1 : 0, Speed * Time::Delta());
  const Ref<SceneObject>&pouch = daraz->Daraz->firePoint, &place = inPouch > 0 ? pouch : daraz->Daraz->restPoint;
  if (object.Parent() != place.TryGet()) object.SetParent(place.TryGet());
  const Vec3 rest = daraz->Daraz->restPoint->Position() + Vec3(0, hero->GetBoundsHeight() / 2, 0);
  object.SetPosition(glm::mix(rest, pouch->Position(), inPouch));
  object.SetRotation(0);
  object.SetLocalScale(std::lerp(RestingSize, 1.0f, inPouch) * properties->GetScale(hero->id) / place->Scale().x);
}

Ref<Character> DarazCharacterLoader::UnloadCharacter() {
  const Ref<Character> hero = std::exchange(daraz->LoadedCharacter, nullptr);
  if (hero) hero->object->SetParent(nullptr);
  return hero;
}

// --- systems

void DarazInitializationSystem::Initialize() {
  const auto& original = room->IsGameplayRoom() ? settings->Template : settings->AltTemplate;
  daraz->Daraz = &Clone(original.Get(), playArea->darazParent.TryGet());
}

void DarazLoadingSystem::Update(float deltaTime) {
  if (!wanted->Any() || !room->IsGameplayRoom() || shots->Any() || multishots->Any()) return;
  const std::string characterId = wanted->First()->CharacterId;
  wanted->Remove(*wanted->First());
  if (const Ref<Character> before = loader->UnloadCharacter()) pool->Discard(before);
  loader->LoadCharacter(*pool->Get(characterId), false);
}

void DarazTransformUpdateSystem::Update(float deltaTime) {
  if (!room->IsGameplayRoom() || shots->Any() || multishots->Any()) return;
  const Vec2 active = aim->ActiveAim.value_or(Vec2(0));
  daraz->Daraz->SetPowerAndAim(glm::length(active), Normalized(active), aim->ActiveAim.has_value());
  loader->Place(aim->ActiveAim.has_value());  // where the pouch is now
  if (daraz->LoadedCharacter) daraz->LoadedCharacter->SetAim(active);
}

ROOM_SYSTEMS(DarazInitializationSystem, DarazLoadingSystem, DarazTransformUpdateSystem)
ROOM_SERVICES(DarazCharacterLoader)
ROOM_QUEUE(DarazLoadingQueue, 2)

}  // namespace Talvero::Ottrel::Gameplay
