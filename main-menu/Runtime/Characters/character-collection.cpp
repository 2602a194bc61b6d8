#include "main-menu/Runtime/Characters/character-collection.h"

#include "game-commons/Runtime/Characters/UI/character-card.h"
#include "game-commons/Runtime/Characters/character-portraits.h"
#include "game-commons/Runtime/GachaPulls/UI/gacha-progress.h"

namespace Talvero::Ottrel::MainMenu {

struct CollectionCardContext {
  std::string CharacterId;
};

class CharacterCollectionCardPresenter final : public Presenter {
 public:
  void Prepare() override {
    const CharacterConfiguration& hero = *characters->TryGetCharacter(context->CharacterId);
    name->text = hero.characterName;
    portraits->GetRenderData(hero.id).ShowIn(*portrait);
    ShowLook(*view->object, hero);
    button->clicked.Add(*this, [this] { Selected.Raise(); });

    const PlayerCharacter& record = *records->Get(hero.id);
    const bool locked = record.ConfirmedStars == 0;
    const ShardProgress way = heroes->GetShardProgress(hero.id);
    lock->SetActive(locked);
    flat->SetActive(locked);
    plate->SetActive(!locked);
    portrait->color = locked ? CharacterRenderData::Shadow : Color{};
    level->text = std::to_string(record.Level + 1);
    stars->SetStars(record.ConfirmedStars, way.maxLevel);
    progress->object->SetActive(!locked);
    progress->SetProgress(way.remainder, way.tokensInLevel);
    progress->SetUpgradeAvailable(record.ConfirmedStars < way.maxLevel && way.remainder >= way.tokensInLevel);
    pip->SetActive(!locked && availability->CanGrow(hero.id));
  }
  Event<> Selected;

 private:
  const Needs<CollectionCardContext> context;
  Element<Button> button{"Card"};
  Element<TextureImage> portrait{"Portrait"};
  Element<Text> name{"Name"}, level{"Level"};
  Element<StarDisplay> stars{"Stars"};
  Element<GachaProgress> progress{"Progress"};
  Element<SceneObject> pip{"Pip"}, lock{"Lock"}, flat{"Flat"}, plate{"Plate"};
  Needs<CharacterCollection> characters;
  Needs<CharacterRenderDataProvider> portraits;
  Needs<CharacterUpgradeAvailability> availability;
  Needs<PlayerCharacterRepository> records;
  Needs<PlayerCharacterProvider> heroes;
};
PRESENTER(CharacterCollectionCardPresenter, "hero-collection-card")

void CharacterCollectionScreenPresenter::Prepare() {
  packs->Dealt.Add(*this, [this] { ShowHeroes(); });
  ShowHeroes();
}

void CharacterCollectionScreenPresenter::ShowHeroes() {
  purses->AddRequest(*this, packs->Purses());
  DestroyChildren(*cards);
  for (const auto& hero : heroes->GetSorted())
    ui->Create<CharacterCollectionCardPresenter>(&*cards, CollectionCardContext{hero->Id})
        ->Selected.Add(*this, [this, id = hero->Id] { Open(id); });
}

void CharacterCollectionScreenPresenter::Open(const std::string& characterId) {
  upgrades->ShowUpgradeScreenAsync(characterId);
  Hide();
}

PRESENTER(CharacterCollectionScreenPresenter, "hero-collection", ScreenPresented{"heroes_screen"})

}  // namespace Talvero::Ottrel::MainMenu
