#include "game-commons/Runtime/Characters/UI/hero-pull.h"

#include "game-commons/Runtime/Characters/UI/character-unlocked.h"
#include "game-commons/Runtime/Skills/rarity-tag.h"

namespace Talvero::Ottrel::Commons::inline Characters {

// Shards of a hero.
class HeroRewardCardPresenter final : public RewardCardPresenter {
 public:
  void Prepare() override {
    RewardCardPresenter::Prepare();
    name->text = hero.characterName;
    portraits->GetRenderData(hero.id).ShowIn(*portrait);
    SetRarity(*view->object, hero.rarity);
    stars->SetStars(record->ConfirmedStars, static_cast<int>(costs->upgradeCosts.at(hero.rarity).size()));
  }

 protected:
  void ShowProgress(int shards) override {
    const ShardProgress way = costs->GetCost(hero.rarity, record->ConfirmedStars, shards);
    SetProgress(way.remainder, way.tokensInLevel);
  }

 private:
  UI::Element<TextureImage> portrait{"Portrait"};
  Needs<HeroPullDefaults> costs;
  Needs<CharacterRenderDataProvider> portraits;
  const CharacterConfiguration& hero = *Needs<ICharacterCollection>()->TryGetCharacter(context->Id);
  const std::shared_ptr<PlayerCharacter> record = Needs<PlayerCharacterRepository>()->Get(context->Id);
};

std::shared_ptr<RewardCardPresenter> HeroGachaFlow::CreateCard(Ref<SceneObject> parent, RewardCardContext card) {
  return ui->Create<HeroRewardCardPresenter>(parent, card);
}

void HeroGachaFlow::Keep(const GachaPullResult& pull) {
  auto token = tokens->Get(pull.Id);
  if (!token) {
    token = std::make_shared<HeroToken>();
    token->Id = pull.Id;
  }
  token->Amount += pull.Amount;
  tokens->Update(token);
}

Task<bool> HeroGachaFlow::Celebrate(std::string id) {
  const Rarity rarity = characters->TryGetCharacter(id)->rarity;
  if (records->Get(id)->ConfirmedStars > 0 || CountOf(id) < costs->upgradeCosts.at(rarity).front()) co_return false;
  co_await ui->CreateOverlay<CharacterUnlockedPresenter>(UnlockedCharacter{id})->WaitForCloseAsync();
  heroes->UnlockCharacter(id);
  co_return true;
}

PRESENTER(HeroRewardCardPresenter, "hero-reward-card")

}  // namespace Talvero::Ottrel::Commons::inline Characters
