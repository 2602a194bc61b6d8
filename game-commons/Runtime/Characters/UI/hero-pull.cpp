#include "game-commons/Runtime/Characters/UI/hero-pull.h"

#include "engine/animation.h"
#include "game-commons/Runtime/Skills/rarity-tag.h"

namespace Talvero::Ottrel::Commons::inline Characters {

static constexpr float skipAnimationSpeed = 3, secondsToFill = 0.6f;

void HeroRewardCardPresenter::Prepare() {
  const CharacterConfiguration& hero = *characters->TryGetCharacter(context->CharacterId);
  name->text = hero.characterName;
  amount->text = fmt::format("+{}", context->CardsGiven);
  portraits->GetRenderData(hero.id).ShowIn(*portrait);
  SetRarity(*view->object, hero.rarity);
  stars->SetStars(records->Get(hero.id)->ConfirmedStars, static_cast<int>(costs->upgradeCosts.at(hero.rarity).size()));
  isNew->SetActive(context->CardsInInventory == 0);
  ShowShards(static_cast<float>(context->CardsInInventory));
  SetSpeed(context->SkipAnimations ? skipAnimationSpeed : 1);
  anywhere->clicked.Add(*this, [this] {
    SetSpeed(skipAnimationSpeed);
    clicked.Complete();
  });
}

void HeroRewardCardPresenter::SetSpeed(float speed) { view->object->Get<Animator>()->SetFloat("Speed", speed); }

void HeroRewardCardPresenter::ShowShards(float shards) {
  const CharacterConfiguration& hero = *characters->TryGetCharacter(context->CharacterId);
  const ShardProgress way = costs->GetCost(hero.rarity, records->Get(hero.id)->ConfirmedStars, RoundToInt(shards));
  shardCount->text = fmt::format("{}/{}", way.remainder, way.tokensInLevel);
  progress->fillAmount = static_cast<float>(way.remainder) / static_cast<float>(way.tokensInLevel);
}

Task<> HeroRewardCardPresenter::ProgressToAsync(int shards) {
  const auto before = static_cast<float>(context->CardsInInventory), after = static_cast<float>(shards);
  co_await Animate(*progress, context->SkipAnimations ? secondsToFill / skipAnimationSpeed : secondsToFill,
                   Ease::InOutQuad, [this, before, after](float t) { ShowShards(before + (after - before) * t); });
}

bool HeroGachaFlow::HasKey() const {
  const auto keys = balances->GetPlayerResource(resources->heroKeys);
  return (keys && keys->Amount > 0) || infinite->IsInfinite(resources->heroKeys);
}

int HeroGachaFlow::Keep(const GachaPullResult& pull) {
  auto token = tokens->Get(pull.Id);
  if (!token) {
    token = std::make_shared<HeroToken>();
    token->Id = pull.Id;
  }
  token->Amount += pull.Amount;
  tokens->Update(token);
  return token->Amount;
}

Task<> HeroGachaFlow::Show(int count) {
  const auto overlay = ui->CreateOverlay<GachaPresenter>();
  for (int i = 0; i < count && HasKey(); ++i) {
    const auto pull = gacha->Pull();
    if (!pull) break;
    const auto card = ui->Create<HeroRewardCardPresenter>(
        &*overlay->CardContainer, HeroCardRewardContext{.CharacterId = pull->Id,
                                                        .CardsGiven = pull->Amount,
                                                        .CardsInInventory = ShardsOf(*tokens, pull->Id),
                                                        .SkipAnimations = i > 0});
    co_await card->PlayAcceptAsync();
    const Talvero::Commons::ResourceChangeContext source{.Source =
                                                             std::string(CharacterConstants::CharacterGachaSource)};
    balances->Update(resources->heroKeys, -1, {.changeContext = source});
    const int shards = Keep(*pull);
    co_await card->ProgressToAsync(shards);

    const Rarity rarity = characters->TryGetCharacter(pull->Id)->rarity;
    if (records->Get(pull->Id)->ConfirmedStars == 0 && shards >= costs->upgradeCosts.at(rarity).front()) {
      co_await ui->CreateOverlay<CharacterUnlockedPresenter>(UnlockedCharacter{pull->Id})->WaitForCloseAsync();
      heroes->UnlockCharacter(pull->Id);
    } else {
      co_await card->WaitForClickAsync();
    }
    co_await card->Hide();
  }
  co_await overlay->Hide();
  quests->SendProgress(QuestType::OpenGacha, 1);
}

PRESENTER(HeroRewardCardPresenter, "hero-reward-card")
PRESENTER(GachaPresenter, "gacha")

}  // namespace Talvero::Ottrel::Commons::inline Characters
