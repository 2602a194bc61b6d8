// Which hero is thrown next: one of those that have rested.
#pragma once

#include "gameplay/Runtime/Characters/cooldowns.h"
#include "gameplay/Runtime/Daraz/loading.h"

namespace Talvero::Ottrel::Gameplay {

class DeckController final : public virtual Service, public IDeckController, public ICharacterThrowListener {
 public:
  const Card* SelectedCard() const { return selected; }  // on the launcher, or on its way there
  void Select(const Card& card);                         // loads its hero; nothing while it rests
  void SelectNextAvailable();                            // the ready one that was thrown last

  void DiscardSelected() override { selected = nullptr; }
  void OnCharacterThrown(std::string_view characterId) override { Remember(characterId); }

 private:
  void Remember(std::string_view characterId);
  ptrdiff_t Recency(const Card& card) const;  // more is later; -1: never

  Needs<ActiveRun> run;
  Needs<DarazLoadingQueue> loading;
  const Card* selected = nullptr;
  std::vector<std::string> thrown;  // heroes, the latest at the end
};

}  // namespace Talvero::Ottrel::Gameplay
