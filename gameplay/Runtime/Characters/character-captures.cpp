#include "gameplay/Runtime/Characters/character-captures.h"

#include "engine/drawing/render.h"
#include "game-commons/Runtime/Characters/character-configuration.h"
#include "game-commons/layer-constants.h"
#include "gameplay/announce.h"

namespace Talvero::Ottrel::Gameplay {

class CharacterVisualsPool final : public BaseSceneObjectPool<CharacterVisuals>, public ICharacterVisualsPool {
 private:
  void CreateInitialObjects() override;
  Ref<CharacterVisuals> CreateNew(const std::string& id) override;

  Needs<CharacterCollection> characters;
};

class CharacterCapturePool final : public virtual Service, public ICharacterCapturePool {
 public:
  CharacterCapture Get(const Character& character) override;
  void Return(const CharacterCapture& capture) override;

 private:
  CharacterCapture Create(const std::string& id);

  Needs<ICharacterVisualsPool> visuals;
  std::vector<CharacterCapture> waiting;
};

void CharacterVisualsPool::CreateInitialObjects() {
  constexpr int InitialVisualsCount = 2;
  for (const auto& hero : characters->characters)
    for (int i = 0; i < InitialVisualsCount; ++i) Park(CreateNew(hero->id));
}

Ref<CharacterVisuals> CharacterVisualsPool::CreateNew(const std::string& id) {
  CharacterVisuals& copy = Clone(*BodyOf(*characters, id).visuals);
  copy.id = id;
  return &copy;
}

CharacterCapture CharacterCapturePool::Get(const Character& character) {
  const auto isAlike = [&](const CharacterCapture& one) { return one.CharacterId == character.id; };
  const auto found = std::ranges::find_if(waiting, isAlike);
  const CharacterCapture capture = found == waiting.end() ? Create(character.id) : *found;
  if (found != waiting.end()) waiting.erase(found);
  capture.Capture->SetActive(true);
  capture.Visuals->object->SetLocalScale(character.visuals->object->LocalScale());
  return capture;
}

CharacterCapture CharacterCapturePool::Create(const std::string& id) {
  SceneObject& holder = CreateObject("Capture_" + id);
  holder.Add<SortingGroup>().order = 1;
  const Ref<CharacterVisuals> figure = visuals->Get(id);
  figure->object->SetParent(&holder, Keep::Local);
  figure->object->SetLocalPosition(Vec3(0));
  figure->object->SetLocalRotation(0);
  for (const Ref<SpriteRenderer>& part : figure->object->GetAllInChildren<SpriteRenderer>()) part->color.a *= 0.75f;
  holder.SetLayer(LayerConstants::DefaultLayer(), true);
  return {id, &holder, figure};
}

void CharacterCapturePool::Return(const CharacterCapture& capture) {
  if (!capture.Capture || !capture.Capture->ActiveSelf()) return;  // it is back already
  capture.Capture->SetActive(false);
  waiting.push_back(capture);
}

ROOM_SERVICES(CharacterVisualsPool, CharacterCapturePool)

}  // namespace Talvero::Ottrel::Gameplay
