#include "game-commons/Runtime/Quests/quest-message-bus.h"

#include "game-commons/Runtime/Characters/character-controller.h"

namespace Talvero::Ottrel::Commons::inline Quests {

void QuestsFromNews::Initialize() {
  Count<HeroUpgraded>(QuestType::UpgradeHero);
  Count<HeroAscended>(QuestType::StarUpHeroes);
  Count<HeroUnlocked>(QuestType::UnlockHeroes);
}

}  // namespace Talvero::Ottrel::Commons::inline Quests
