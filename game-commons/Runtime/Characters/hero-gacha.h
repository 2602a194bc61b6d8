// Packs of heroes: each pull gives a hero shards.
#pragma once

#include "game-commons/Runtime/Characters/character-upgrades.h"
#include "game-commons/Runtime/GachaPulls/gacha-pulls.h"

namespace Talvero::Ottrel::Commons::inline Characters {

namespace CharacterConstants {
constexpr std::string_view CharacterGachaSource = "hero_gacha";  // as analytics know it
}

class HeroGachaController final : public GachaPullController {
 public:
  explicit HeroGachaController(std::shared_ptr<HeroPullDefaults> defaults)
      : GachaPullController(GachaType::Hero, "hero_", std::move(defaults)) {}

 protected:
  bool ValidatePriority(std::string_view id) const override;
  void AddOptions(int pullsBefore) override;

 private:
  bool CanGain(const CharacterConfiguration& hero) const;  // it hasn't got shards for its last star yet

  Needs<CharacterCollection> catalogue;
  Needs<HeroTokenRepository> tokens;
};

}  // namespace Talvero::Ottrel::Commons::inline Characters
