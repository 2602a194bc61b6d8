// As long as the player has no hand of cards, heroes take turns: the next one that has rested, or whoever will have
// rested soonest.
#include "gameplay/Runtime/Characters/character-properties.h"
#include "gameplay/Runtime/Daraz/loading.h"
#include "gameplay/Runtime/UI/hud.h"
#include "gameplay/announce.h"

namespace Talvero::Ottrel::Gameplay {

class NextHero final : public virtual Service, public IDeckController, public IDiscardRequester, public IStartable {
 public:
  void Start() override { Choose(0); }
  void DiscardSelected() override { thrown = true; }
  void TryRequestDiscard() override {
    if (std::exchange(thrown, false)) Choose(selected + 1);
  }

 private:
  void Choose(size_t first) {
    const std::vector<Card>& cards = run->Deck.Cards;
    if (cards.empty()) return;
    selected = first % cards.size();
    for (size_t i = 1; i < cards.size(); ++i) {
      const size_t other = (first + i) % cards.size();
      if (cards[other].RemainingCooldown < cards[selected].RemainingCooldown) selected = other;
    }
    loading->Create({.CharacterId = cards[selected].CharacterId});
  }

  Needs<ActiveRun> run;
  Needs<DarazLoadingQueue> loading;
  size_t selected = 0;
  bool thrown = false;
};

ROOM_SERVICES(NextHero)

}  // namespace Talvero::Ottrel::Gameplay
