// The heroes side by side, one page for each: what it can do, and what its next level and its next star bring and cost.
// Both are bought here.
#pragma once

#include "game-commons/Runtime/Characters/character-stats.h"
#include "ui/ui-factory.h"

namespace Talvero::Ottrel::MainMenu {

class CharacterUpgradeScreenRequester final : public virtual Service {
 public:
  // Opens at this hero's page; done when it is closed. The way back leads to the collection, wherever it was opened.
  Task<> ShowUpgradeScreenAsync(std::string characterId);

 private:
  Needs<PlayerCharacterProvider> heroes;
  Needs<UiFactory> ui;
};

}  // namespace Talvero::Ottrel::MainMenu
