// What the player does, as quests count it.
#pragma once

#include "commons/Runtime/News/news.h"
#include "engine/container.h"
#include "engine/data/types.h"
#include "engine/event.h"

namespace Talvero::Ottrel::Commons::inline Quests {

// Stored by their names.
BOOST_DEFINE_ENUM_CLASS(QuestType, Login, PlayDozovuvi, OpenGacha, ClaimHarvestRewards, QuickHarvestRewards,
                        KillTomatoes, UpgradeHero, GetDozovuviBalls, BuyInShop, PlayMainGameMode, KillBosses,
                        ClearDeathAlley, ClearDailyChallenge, ClearTargetPractice, TakeDamage, UseGems, UseGold,
                        BuyEnergy, UseDozovuviBalls, UnlockHeroes, StarUpHeroes, DrawTalent, UnlockTalent, StarUpTalent)

class QuestMessageBus final : public virtual Service {
 public:
  void SendProgress(QuestType type, int progress) { Progress.Raise(type, progress); }
  Event<QuestType, int> Progress;
  Event<> Settled;  // what has come until now is to be stored with this frame
};

// Counts news that quests are about.
class QuestsFromNews final : public virtual Service, public IInitializable {
 public:
  void Initialize() override;

 private:
  template <class TNews>
  void Count(QuestType type) {
    news->On<TNews>().Add(*this, [this, type](const TNews&) { quests->SendProgress(type, 1); });
  }
  Needs<News> news;
  Needs<QuestMessageBus> quests;
};

}  // namespace Talvero::Ottrel::Commons::inline Quests
