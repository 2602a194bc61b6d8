// Packs of heroes as they are opened. A new hero is welcomed.
#pragma once

#include "game-commons/Runtime/Analytics/hero-names.h"
#include "game-commons/Runtime/Characters/character-controller.h"
#include "game-commons/Runtime/Characters/hero-gacha.h"
#include "game-commons/Runtime/GachaPulls/UI/gacha-flow.h"

namespace Talvero::Ottrel::Commons::inline Characters {

class HeroGachaFlow final : public GachaFlow {
 public:
  HeroGachaFlow(std::shared_ptr<HeroGachaController> gacha, std::shared_ptr<ResourceSettings> resources)
      : GachaFlow(gacha, resources->heroKeys, CharacterConstants::CharacterGachaSource) {}

  std::shared_ptr<RewardCardPresenter> CreateCard(Ref<SceneObject> parent, RewardCardContext card) override;
  // The same for a hero with the given level and stars instead of the player's own.
  std::shared_ptr<RewardCardPresenter> CreateCard(Ref<SceneObject> parent, RewardCardContext card,
                                                  PlayerCharacter hero);

 protected:
  int CountOf(const std::string& id) const override { return ShardsOf(*tokens, id); }
  void Keep(const GachaPullResult& pull) override;
  std::string AnalyticsName(const std::string& id) const override { return HeroAnalyticsName(id); }
  Task<> SendOff(std::shared_ptr<RewardCardPresenter> card, std::string id) override;

 private:
  Needs<CharacterController> controller;
  Needs<PlayerCharacterProvider> heroes;
  Needs<CharacterCollection> characters;
  Needs<PlayerCharacterRepository> records;
  Needs<HeroTokenRepository> tokens;
  Needs<HeroPullDefaults> costs;
};

}  // namespace Talvero::Ottrel::Commons::inline Characters
