// What players do that quests may ask for. Whoever sees it happen tells the quests:
//
//   MessageBus<QuestProgress>::SendMessage({QuestType::KillBosses, 1});
#pragma once

#include <boost/describe/enum.hpp>

#include "commons/talvero.h"

namespace Talvero::Ottrel::Commons::inline Quests {

// Stored by their numbers.
enum class QuestType {
  Login,
  PlayDozovuvi,
  OpenGacha,
  ClaimHarvestRewards,
  QuickHarvestRewards,
  KillTomatoes,
  UpgradeHero,
  GetDozovuviBalls,
  BuyInShop,
  PlayMainGameMode,
  KillBosses,
  ClearDeathAlley,
  ClearDailyChallenge,
  ClearTargetPractice,
  TakeDamage,
  UseGems,
  UseGold,
  BuyEnergy,
  UseDozovuviBalls,
  UnlockHeroes,
  StarUpHeroes,
  DrawTalent,
  UnlockTalent,
  StarUpTalent
};
BOOST_DESCRIBE_ENUM(QuestType, Login, PlayDozovuvi, OpenGacha, ClaimHarvestRewards, QuickHarvestRewards, KillTomatoes,
                    UpgradeHero, GetDozovuviBalls, BuyInShop, PlayMainGameMode, KillBosses, ClearDeathAlley,
                    ClearDailyChallenge, ClearTargetPractice, TakeDamage, UseGems, UseGold, BuyEnergy, UseDozovuviBalls,
                    UnlockHeroes, StarUpHeroes, DrawTalent, UnlockTalent, StarUpTalent)

struct QuestProgress {
  QuestType Type;
  int Amount;
};

}  // namespace Talvero::Ottrel::Commons::inline Quests
