#include "game-commons/Runtime/Quests/quest-message-bus.h"

#include "game-commons/Runtime/Characters/character-controller.h"
#include "game-commons/Runtime/Talents/player-talents.h"

namespace Talvero::Ottrel::Commons::inline Quests {

void QuestsFromNews::Initialize() {
  Count<HeroUpgraded>(QuestType::UpgradeHero);
  Count<HeroAscended>(QuestType::StarUpHeroes);
  Count<HeroUnlocked>(QuestType::UnlockHeroes);
  news->On<TalentLearned>().Add(*this, [this](const TalentLearned& learned) {
    quests->SendProgress(learned.Level == 1 ? QuestType::UnlockTalent : QuestType::StarUpTalent, 1);
  });
}

}  // namespace Talvero::Ottrel::Commons::inline Quests
