// Packs of talents as they are opened.
#pragma once

#include "game-commons/Runtime/GachaPulls/UI/gacha-flow.h"
#include "game-commons/Runtime/Talents/player-talents.h"
#include "metagame/Runtime/Commons/Resources/resource-settings.h"

namespace Talvero::Ottrel::Commons::inline Talents {

constexpr Color Asleep{0.45f, 0.38f, 0.6f, 1};  // the picture of a talent that needs more copies to be of use

class TalentGachaFlow final : public GachaFlow {
 public:
  TalentGachaFlow(std::shared_ptr<TalentGachaController> gacha, std::shared_ptr<ResourceSettings> resources)
      : GachaFlow(gacha, resources->talentKeys, TalentConstants::TalentsGachaSource) {}

  std::shared_ptr<RewardCardPresenter> CreateCard(Ref<SceneObject> parent, RewardCardContext card) override;

 protected:
  int CountOf(const std::string& id) const override;
  void Keep(const GachaPullResult& pull) override { talents->AddTalentCount(pull.Id, pull.Amount); }

 private:
  Needs<PlayerTalentController> talents;
  Needs<PlayerTalentRepository> records;
};

}  // namespace Talvero::Ottrel::Commons::inline Talents
