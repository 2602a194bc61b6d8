// The gallery's page of cards: every hero as the hand of a run shows it, stars, and the welcome of a new hero.
#include "game-commons/Runtime/Characters/UI/character-unlocked.h"
#include "game-commons/Runtime/Characters/UI/hero-pull.h"
#include "game-commons/Runtime/Decks/UI/deck-card.h"
#include "game-commons/Runtime/Talents/UI/talents-screen.h"
#include "ui/ui-factory.h"

namespace Talvero::Ottrel {

class HeroCardsPage final : public Presenter {
 public:
  void Prepare() override {
    for (const auto& hero : characters->characters) {
      const auto card = ui->Create<DeckCardPresenter>(&*hand, Card{hero->id});
      // The index is taken before the card is pushed, so the first card gets 0. Cards are made in
      // the order of the characters, and one index therefore serves both lists.
      card->OnSelect.Add(*this, [this, shown = cards.size()] { Choose(shown); });
      cards.push_back(card);
    }
    stars->SetStars(reached, 5);
    more->clicked.Add(*this, [this] { AddStar(); });
    turn->clicked.Add(*this, [this] { Turn(); });
    pack->clicked.Add(*this, [this] { OpenPack(); });
    showTalents->clicked.Add(*this, [this] {
      // Comes before the overlay, so that the keys are already there when the talents screen is
      // made. Each click adds three more.
      balances->Update("talent_keys", 3);
      ui->CreateOverlay<TalentsScreenPresenter>();
    });
    welcome->clicked.Add(*this, [this] {
      ui->CreateOverlay<CharacterUnlockedPresenter>(UnlockedCharacter{characters->characters[chosen]->id});
    });
  }

 private:
  void Choose(size_t card) {
    // Switching off comes first, so that a tap on the card that is already chosen leaves it
    // selected.
    cards[chosen]->ToggleSelection(false);
    cards[chosen = card]->ToggleSelection(true);
  }
  // Gives PlayStarUpgrade the number of stars before the step. From the initial 2, three clicks
  // pass 2, 3 and 4; the fourth finds all five reached and sets the display back to none.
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

  Element<SceneObject> hand{"Hand"};
  Element<StarDisplay> stars{"Stars"};
  Element<Button> more{"More"}, turn{"Turn"}, welcome{"Welcome"}, pack{"Pack"}, showTalents{"Talents"};
  Needs<UiFactory> ui;
  Needs<CharacterCollection> characters;
  Needs<HeroGachaFlow> packs;
  Needs<PlayerResourceHandler> balances;
  std::vector<std::shared_ptr<DeckCardPresenter>> cards;
  // It is 0 before any card was tapped, so the welcome then shows the first character. The
  // collection must have at least one.
  size_t chosen = 0;
  int reached = 2;
  bool open = true;
};
PRESENTER(HeroCardsPage)

// How packs are opened, for each rarity, and what a hero's card can look like. Nothing is given.
class PacksPage final : public Presenter {
 public:
  void Prepare() override {
    struct State {
      const char* hero;
      int stars, level, shards;
    };
    for (const auto& [hero, stars, level, shards] :
         {State{"hotcrossbun", 5, 20, 160}, {"blowfish", 2, 5, 75}, {"carrot", 1, 1, 16}, {"pomegranate", 0, 0, 4}}) {
      // The record is filled by hand from the table and not read from the player, so a card can
      // show a state the player has never reached.
      PlayerCharacter record;
      record.Id = hero;
      record.ConfirmedStars = stars;
      record.Level = level;
      const auto card = heroes->CreateCard(&*states, {.Id = hero, .CardsInInventory = shards}, record);
      card->view->object->SetLocalScale(0.6f);
      card->view->Part("Light").SetActive(false);
      card->Reveal();
    }
    // A map's emplace leaves an existing key alone, so each rarity keeps the first hero found for
    // it.
    for (const auto& hero : characters->characters) shown.emplace(hero->rarity, hero->id);
    // The name of a button in the template decides what it opens. It has to be "Talent" or the
    // name of a rarity that at least one hero has, because the lookup with at throws for a missing
    // key.
    for (const auto& button : shows->Children())
      button->Get<Button>()->clicked.Add(*this, [this, name = button->name] { Open(name); });
  }

 private:
  // Takes the name by value: the coroutine goes on long after the click, when a reference to the
  // caller's string might no longer hold.
  Task<> Open(std::string what) {
    const auto stage = ui->CreateOverlay<GachaPresenter>();
    const Ref<SceneObject> table = stage->CardContainer;
    const auto card =
        what == "Talent"
            ? talents->CreateCard(table, {.Id = "strong-arm", .CardsGiven = 8, .CardsInInventory = 0})
            : heroes->CreateCard(table,
                                 {.Id = shown.at(ParseEnum<Rarity>(what)), .CardsGiven = 12, .CardsInInventory = 12});
    co_await card->PlayAcceptAsync();
    // Goes to the sum of what was there and what is given: 0 + 8 = 8 for the talent, 12 + 12 = 24
    // for a hero.
    co_await card->ProgressToAsync(card->context->CardsGiven + card->context->CardsInInventory);
    co_await card->WaitForClickAsync();
    co_await card->Hide();
    co_await stage->Hide();
  }

  Element<SceneObject> states{"States"}, shows{"Shows"};
  Needs<UiFactory> ui;
  Needs<CharacterCollection> characters;
  Needs<HeroGachaFlow> heroes;
  Needs<TalentGachaFlow> talents;
  std::map<Rarity, std::string> shown;
};
PRESENTER(PacksPage)

}  // namespace Talvero::Ottrel
