// Heroes as screens show them: alive, each in its part of one picture that a camera of its own draws.
#pragma once

#include "engine/ui/ui.h"
#include "game-commons/Runtime/Characters/character-configuration.h"

namespace Talvero::Ottrel::Commons::inline Characters {

struct CharacterRenderData {
  std::shared_ptr<Engine::Texture> Texture;
  Box CharacterUvRect{{0, 0}, {0, 0}};
  static constexpr Color Shadow{0.16f, 0.1f, 0.24f, 1};  // of one whom the player can't throw yet

  void ShowIn(TextureImage& image) const;
};

Box SeenOf(const SceneObject& figure);  // the place in the world that a hero's figure covers
// A hero's figure, alive, with its feet on a place in the room or on a screen, and as large as wanted there.
SceneObject& StandAt(SceneObject& place, const CharacterConfiguration& hero, float size);

class CharacterRenderDataProvider final : public virtual Service {
 public:
  CharacterRenderData GetRenderData(std::string_view characterId);  // empty for an unknown hero
  void Play(std::string_view characterId, std::string_view trigger);

 private:
  struct Portrait {
    Ref<SceneObject> model;
    Box area;
  };
  void Build();  // when the first hero is asked for

  Needs<CharacterCollection> characters;
  Ref<SceneObject> studio;
  std::shared_ptr<Texture> texture;
  std::map<std::string, Portrait, std::less<>> portraits;
};

}  // namespace Talvero::Ottrel::Commons::inline Characters
