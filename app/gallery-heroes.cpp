// The gallery's page of cards: every hero as the hand of a run shows it, stars, and the welcome of a new hero.
#include "game-commons/Runtime/Characters/UI/character-unlocked.h"
#include "game-commons/Runtime/Characters/UI/hero-pull.h"
#include "game-commons/Runtime/Decks/UI/deck-card.h"
#include "game-commons/Runtime/Talents/UI/talents-screen.h"
#include "ui/ui-factory.h"

namespace Talvero::Ottrel::Commons {

class HeroCardsPage final : public UI::Presenter {
 public:
  void Prepare() override {
    for (const auto& hero : characters->Characters()) {
      const auto card = ui->Create<DeckCardPresenter>(&*hand, Card{hero->id});
      card->OnSelect.Add(*this, [this, shown = cards.size()] { Choose(shown); });
      cards.push_back(card);
    }
    stars->SetStars(reached, 5);
    more->clicked.Add(*this, [this] { AddStar(); });
    turn->clicked.Add(*this, [this] { Turn(); });
    pack->clicked.Add(*this, [this] { OpenPack(); });
    showTalents->clicked.Add(*this, [this] {
      balances->Update("talent_keys", 3);
      ui->CreateOverlay<TalentsScreenPresenter>();
    });
    welcome->clicked.Add(*this, [this] {
      ui->CreateOverlay<CharacterUnlockedPresenter>(UnlockedCharacter{characters->Characters()[chosen]->id});
    });
  }

 private:
  void Choose(size_t card) {
    cards[chosen]->ToggleSelection(false);
    cards[chosen = card]->ToggleSelection(true);
  }
  void AddStar() {
    if (reached == 5) return stars->SetStars(reached = 0, 5);
    stars->PlayStarUpgrade(reached++);
  }
  // The keys cost nothing, what they bring is real.
  Task<> OpenPack() {
    balances->Update("hero_keys", 2);
    return packs->Show(2);
  }
  void Turn() {
    open = !open;
    for (const auto& card : cards) card->SetVisible(open);
  }

  UI::Element<SceneObject> hand{"Hand"};
  UI::Element<StarDisplay> stars{"Stars"};
  UI::Element<Button> more{"More"}, turn{"Turn"}, welcome{"Welcome"}, pack{"Pack"}, showTalents{"Talents"};
  Needs<UI::UiFactory> ui;
  Needs<ICharacterCollection> characters;
  Needs<HeroGachaFlow> packs;
  Needs<Talvero::Commons::IPlayerResourceHandler> balances;
  std::vector<std::shared_ptr<DeckCardPresenter>> cards;
  size_t chosen = 0;
  int reached = 2;
  bool open = true;
};
PRESENTER(HeroCardsPage)

}  // namespace Talvero::Ottrel::Commons
