// Marks where abilities fired, until the next throw.
#include "game-commons/Runtime/Characters/character-configuration.h"
#include "gameplay/Runtime/Characters/in-flight.h"
#include "gameplay/Runtime/Turns/gameplay-events.h"
#include "gameplay/announce.h"

namespace Talvero::Ottrel::Gameplay {

class CharacterActivationEventListener final : public virtual Service,
                                               public ICharacterActivationListener,
                                               public IGameplayEventListener,
                                               public IInitializable {
 public:
  void Initialize() override;
  void OnCharacterActivated(const Character& character, Vec3 position) override;
  void OnGameplayEvent(GameplayEvent event, const std::string& context) override;

 private:
  std::array<Ref<SceneObject>, 8> markers;
  Needs<CharacterCollection> characters;
};

void CharacterActivationEventListener::Initialize() {
  for (Ref<SceneObject>& marker : markers) {
    marker = &Clone(Assets::NeedTemplate("CharacterActivationSprite"));
    marker->SetActive(false);
  }
}

void CharacterActivationEventListener::OnCharacterActivated(const Character& character, Vec3 position) {
  for (const Ref<SceneObject>& marker : markers) {
    if (marker->ActiveSelf()) continue;
    marker->SetActive(true);
    marker->SetPosition(position);
    const CharacterConfiguration& hero = *characters->TryGetCharacter(character.id);
    const Ref<SpriteRenderer> mark = marker->Get<SpriteRenderer>();
    mark->sprite = hero.activationSprite;
    mark->color = hero.cardOutlineColor.WithAlpha(mark->color.a);
    return;
  }
}

void CharacterActivationEventListener::OnGameplayEvent(GameplayEvent event, const std::string& context) {
  if (event != GameplayEvent::Throw) return;
  for (const Ref<SceneObject>& marker : markers) marker->SetActive(false);
}

ROOM_SERVICES(CharacterActivationEventListener)

}  // namespace Talvero::Ottrel::Gameplay
