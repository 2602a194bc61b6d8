// Every hero of the game: content/characters.
#pragma once

#include "commons/names.h"
#include "engine/drawing/render.h"
#include "game-commons/Runtime/Abilities/ability.h"
#include "game-commons/Runtime/GachaPulls/gacha-pull-defaults.h"

namespace Talvero::Ottrel::Commons::inline Characters {

class CharacterConfiguration : public Settings {
 public:
  std::string id, characterName, description;
  AssetReference<SceneObject> characterTemplate;    // the body that is thrown
  AssetReference<SceneObject> uiCharacterTemplate;  // its figure on cards and screens
  AssetReference<SceneObject> introVideo;           // a view that shows what it can do; may be none
  std::shared_ptr<Sprite> uiSprite;
  std::shared_ptr<Sprite> activationSprite;      // marks where he used his power
  std::shared_ptr<Sprite> cardBackgroundSprite;  // the pattern behind him on his cards
  Color cardOutlineColor;  // of the mark, the pattern and the light around him; the pictures themselves are white
  std::shared_ptr<Ability> ability = std::make_shared<Ability>();  // unless it has one, it just flies
  EffectName rangeVfx, removeVfx;
  int cooldown = 3;  // throws before it can be thrown again
  FeedbackName removalFeedback = "character_remove", loadedFeedback = "character_load";
  FeedbackName shoutFeedback;  // as it is thrown
  Commons::Rarity rarity = Commons::Rarity::Common;
  ResourceName upgradeCurrency;  // a resource that levels cost beside gold: blueprints
  ResourceName shardCurrency;    // the resource that shows its shards; how many there are is a HeroToken's business
  GachaPullBias pullBias;
  DESCRIBE(CharacterConfiguration, (), id, characterName, description, characterTemplate, uiCharacterTemplate,
           introVideo, uiSprite, activationSprite, cardBackgroundSprite, cardOutlineColor, ability, rangeVfx, removeVfx,
           cooldown, removalFeedback, loadedFeedback, shoutFeedback, rarity, upgradeCurrency, shardCurrency, pullBias)
};

class CharacterCollection : public Settings {
 public:
  std::vector<std::shared_ptr<CharacterConfiguration>> characters;  // in a meaningful order
  int draftSize = 3;
  const CharacterConfiguration* TryGetCharacter(std::string_view id) const;  // nullptr: none
  void OnLoaded() override;
  DESCRIBE(CharacterCollection, (), characters, draftSize)
};

}  // namespace Talvero::Ottrel::Commons::inline Characters
