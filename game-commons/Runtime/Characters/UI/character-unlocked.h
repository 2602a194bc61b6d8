// Celebrates a hero that the player can throw from now on.
#pragma once

#include "commons/Runtime/Feedback/feedback.h"
#include "game-commons/Runtime/Characters/UI/character-preview.h"
#include "game-commons/Runtime/Characters/UI/star-display.h"
#include "game-commons/Runtime/Characters/character-portraits.h"
#include "game-commons/Runtime/Characters/character-stats.h"
#include "ui/presenter.h"

namespace Talvero::Ottrel::Commons::inline Characters {

struct UnlockedCharacter {
  std::string CharacterId;
};

class CharacterUnlockedPresenter final : public UI::Presenter {
 public:
  void Prepare() override;

 private:
  const Needs<UnlockedCharacter> unlocked;
  UI::Element<Text> title{"Title"}, description{"Description"}, attack{"Attack/Amount"}, health{"Health/Amount"};
  UI::Element<TextureImage> portrait{"Portrait"};
  UI::Element<StarDisplay> stars{"Stars"};
  UI::Element<Image> progress{"Shards/Fill"};
  UI::Element<Text> shardCount{"Shards/Label"};
  UI::Element<Button> fine{"Fine"}, info{"Info"};
  Needs<CharacterCollection> characters;
  Needs<PlayerCharacterProvider> heroes;
  Needs<CharacterRenderDataProvider> portraits;
  Needs<CharacterPreviews> previews;
  Needs<Talvero::Commons::IFeedbackController> feedbacks;
  Needs<HeroPullDefaults> costs;
  Needs<HeroTokenRepository> tokens;
};

}  // namespace Talvero::Ottrel::Commons::inline Characters
