// Packs of talents as they are opened.
#pragma once

#include "game-commons/Runtime/GachaPulls/UI/gacha-flow.h"
#include "game-commons/Runtime/Talents/player-talents.h"
#include "metagame/Runtime/Commons/Resources/resource-settings.h"

namespace Talvero::Ottrel::Commons::inline Talents {

class TalentGachaFlow final : public GachaFlow {
 public:
  TalentGachaFlow(std::shared_ptr<TalentGachaController> gacha,
                  std::shared_ptr<Metagame::Commons::ResourceSettings> resources)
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
