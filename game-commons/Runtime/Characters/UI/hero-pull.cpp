#include "game-commons/Runtime/Characters/UI/hero-pull.h"

#include "commons/Runtime/Utilities/random-choice.h"
#include "game-commons/Runtime/Characters/UI/character-card.h"
#include "game-commons/Runtime/Characters/UI/character-unlocked.h"
#include "game-commons/Runtime/GachaPulls/UI/pull-panel.h"

namespace Talvero::Ottrel::Commons::inline Characters {

// Shards of a hero. Until it is unlocked, only its shadow is seen.
class HeroRewardCardPresenter final : public RewardCardPresenter {
 public:
  Commons::Rarity Rarity() const override { return hero.rarity; }

  void ShowAnother(size_t turn) override {
    if (others.empty()) Shuffle(others = characters->characters);
    ShowFace(*others[turn % others.size()]);
    portrait->color = {};
    ShowDetails(false);
  }

  void Reveal() override {
    ShowFace(hero);
    const ShardProgress way = WayFrom(context->CardsInInventory);
    progress->SetProgress(way.remainder, way.tokensInLevel);
    progress->SetUpgradeAvailable(record->ConfirmedStars > 0 && record->ConfirmedStars < way.maxLevel &&
                                  way.remainder >= way.tokensInLevel);
    stars->SetStars(record->ConfirmedStars, way.maxLevel);
    if (record->ConfirmedStars == 0) portrait->color = CharacterRenderData::Shadow;
    ShowDetails(true);
  }

  Task<> Progress(int shards) override {
    const ShardProgress way = WayFrom(context->CardsInInventory);
    const int step = way.tokensInLevel, before = way.remainder, after = shards - way.previousLevelTokens;
    if (before < step) co_await FillAsync(before, std::min(after, step), step);
    if (after < step) co_return;
    if (record->ConfirmedStars == 0) {
      co_await FlipAsync([this] {
        portrait->color = {};
        stars->SetStars(1, static_cast<int>(costs->upgradeCosts.at(hero.rarity).size()));
        portraits->Play(hero.id, "Bounce");
      });
      co_return;
    }
    progress->SetUpgradeAvailable(true);
    if (record->ConfirmedStars + 1 == way.maxLevel)
      progress->object->SetActive(false);  // no more shards are of use
    else if (after > step)
      co_await FillAsync(std::max(before, step), after, step);
  }

 private:
  ShardProgress WayFrom(int shards) const { return costs->GetCost(hero.rarity, record->ConfirmedStars, shards); }
  void ShowFace(const CharacterConfiguration& shown) {
    name->text = shown.characterName;
    level->text = fmt::format("Lvl {}", (shown.id == hero.id ? *record : *records->Get(shown.id)).Level + 1);
    portraits->GetRenderData(shown.id).ShowIn(*portrait);
    ShowLook(*face, shown);
  }
  void ShowDetails(bool known) {
    stars->object->SetActive(known);
    progress->object->SetActive(known);
  }

  Element<TextureImage> portrait{"Portrait"};
  Element<Text> level{"Level"};
  Needs<HeroPullDefaults> costs;
  Needs<CharacterRenderDataProvider> portraits;
  Needs<CharacterCollection> characters;
  Needs<PlayerCharacterRepository> records;
  const CharacterConfiguration& hero = *characters->TryGetCharacter(context->Id);
  const Needs<PlayerCharacter> record;
  std::vector<std::shared_ptr<CharacterConfiguration>> others;
};

std::shared_ptr<RewardCardPresenter> HeroGachaFlow::CreateCard(Ref<SceneObject> parent, RewardCardContext card) {
  return CreateCard(parent, card, *records->Get(card.Id));
}
std::shared_ptr<RewardCardPresenter> HeroGachaFlow::CreateCard(Ref<SceneObject> parent, RewardCardContext card,
                                                               PlayerCharacter hero) {
  return ui->Create<HeroRewardCardPresenter>(parent, card, hero);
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

// A hero is welcomed before it counts. If the game ends meanwhile, the next start unlocks it.
Task<> HeroGachaFlow::SendOff(std::shared_ptr<RewardCardPresenter> card, std::string id) {
  const bool isNew =
      !heroes->HasUnlockedCharacter(id) && costs->CanUnlock(characters->TryGetCharacter(id)->rarity, CountOf(id));
  if (!isNew) co_return co_await GachaFlow::SendOff(card, id);
  co_await card->Hide();
  co_await ui->CreateOverlay<CharacterUnlockedPresenter>(UnlockedCharacter{id})->WaitForCloseAsync();
  controller->UnlockCharacter(id);
}

class HeroGachaSettings final : public GachaSettings {
 public:
  DESCRIBE(HeroGachaSettings, (GachaSettings))
};

class HeroPullPresenter final : public PullPresenter {
 public:
  HeroPullPresenter(std::shared_ptr<HeroGachaSettings> settings, std::shared_ptr<HeroGachaController> gacha,
                    std::shared_ptr<HeroGachaFlow> packs, std::shared_ptr<ResourceSettings> resources)
      : PullPresenter(settings, gacha, packs, resources->heroKeys,
                      {"heroes", "hero_claimed", FtueDispatchReason::HeroCollected}) {}

 private:
  Task<> Pull(int count) override {
    co_await PullPresenter::Pull(count);
    ReportPull();
  }
};

PRESENTER(HeroPullPresenter)
PRESENTER(HeroRewardCardPresenter, "hero-reward-card")

REGISTER(HeroGachaSettings)

}  // namespace Talvero::Ottrel::Commons::inline Characters
