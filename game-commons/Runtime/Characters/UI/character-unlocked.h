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

class CharacterUnlockedPresenter final : public Presenter {
 public:
  void Prepare() override;

 private:
  const Needs<UnlockedCharacter> unlocked;
  Element<Text> title{"Title"}, description{"Description"}, attack{"Attack/Amount"}, health{"Health/Amount"};
  Element<TextureImage> portrait{"Portrait"};
  Element<StarDisplay> stars{"Stars"};
  Element<Image> progress{"Shards/Fill"};
  Element<Text> shardCount{"Shards/Label"};
  Element<Button> fine{"Fine"}, info{"Info"};
  Needs<CharacterCollection> characters;
  Needs<PlayerCharacterProvider> heroes;
  Needs<CharacterRenderDataProvider> portraits;
  Needs<CharacterPreviews> previews;
  Needs<IFeedbackController> feedbacks;
  Needs<HeroPullDefaults> costs;
  Needs<HeroTokenRepository> tokens;
};

}  // namespace Talvero::Ottrel::Commons::inline Characters
