#include "game-commons/Runtime/Talents/UI/talent-pull.h"

#include "engine/assets.h"
#include "game-commons/Runtime/Skills/rarity-tag.h"

namespace Talvero::Ottrel::Commons::inline Talents {

// Copies of a talent card. It tells what the talent does at the level that they make.
class TalentRewardCardPresenter final : public RewardCardPresenter {
 public:
  void Prepare() override {
    RewardCardPresenter::Prepare();
    icon->sprite = Assets::Load<Sprite>(card.IconAddress);
    SetRarity(*view->object, card.Rarity);
    const int level = card.GetLevel(context->CardsInInventory + context->CardsGiven, *defaults);
    name->text = card.Description(std::max(level, 1));
    stars->SetStars(level, static_cast<int>(card.Thresholds(*defaults).size()));
  }

 protected:
  void ShowProgress(int copies) override {
    const TalentCard::Progress way = card.GetProgress(copies, *defaults);
    SetProgress(way.amount, way.limit);
  }

 private:
  UI::Element<Image> icon{"Icon"};
  Needs<TalentCardDefaults> defaults;
  const TalentCard& card = *Needs<TalentCards>()->Get(context->Id);
};

int TalentGachaFlow::CountOf(const std::string& id) const {
  const auto talent = records->Get(id);
  return talent ? talent->Amount : 0;
}

std::shared_ptr<RewardCardPresenter> TalentGachaFlow::CreateCard(Ref<SceneObject> parent, RewardCardContext card) {
  return ui->Create<TalentRewardCardPresenter>(parent, card);
}

PRESENTER(TalentRewardCardPresenter, "talent-reward-card")

}  // namespace Talvero::Ottrel::Commons::inline Talents
