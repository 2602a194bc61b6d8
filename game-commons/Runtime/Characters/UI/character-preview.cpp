#include "game-commons/Runtime/Characters/UI/character-preview.h"

#include "engine/time.h"
#include "metagame/Runtime/Commons/Resources/resource-widgets.h"

namespace Talvero::Ottrel::Commons::inline Characters {

class CharacterPreviewView : public Component {
 public:
  float hideDelay = 0;  // seconds that it stays at least, or an eager finger closes it unseen
  DESCRIBE(CharacterPreviewView, (Component), hideDelay)
};

struct PreviewedCharacter {
  std::string CharacterId;
};

class CharacterPreviewPresenter final : public Presenter {
 public:
  void Prepare() override {
    const CharacterConfiguration& hero = *characters->TryGetCharacter(context->CharacterId);
    purses->AddRequest(*this, {});
    title->text = hero.characterName;
    description->text = hero.description;
    portraits->GetRenderData(hero.id).ShowIn(*portrait);
    goOn->clicked.Add(*this, [this] { Leave(); });
  }

 private:
  Task<> Leave() {
    co_await RealSeconds(opened + look->hideDelay - Time::UnscaledNow());
    if (view) Hide();  // it was tapped twice
  }

  const Needs<PreviewedCharacter> context;
  const double opened = Time::UnscaledNow();
  Element<Text> title{"Title"}, description{"Description"};
  Element<TextureImage> portrait{"Hero"};
  Element<Button> goOn{"Continue"};
  Element<CharacterPreviewView> look;
  Needs<CharacterCollection> characters;
  Needs<CharacterRenderDataProvider> portraits;
  Needs<DynamicResourceWidgets> purses;
};

Task<> CharacterPreviews::ShowAsync(std::string characterId) {
  const AssetReference<SceneObject>& preview = characters->TryGetCharacter(characterId)->introVideo;
  if (!preview || std::exchange(open, true)) co_return;
  co_await ui
      ->CreateFromAddress<CharacterPreviewPresenter>(preview.address, root->OverlayRoot,
                                                     PreviewedCharacter{characterId})
      ->WaitForCloseAsync();
  open = false;
}

REGISTER(CharacterPreviewView)
PRESENTER(CharacterPreviewPresenter, "hero-preview")

}  // namespace Talvero::Ottrel::Commons::inline Characters
