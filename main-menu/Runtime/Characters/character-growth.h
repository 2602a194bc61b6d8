// What a hero's page tells of how it grows. Each part is seen only when it is due.
#pragma once

#include "game-commons/Runtime/Characters/character-stats.h"
#include "game-commons/Runtime/GachaPulls/UI/gacha-progress.h"
#include "metagame/Runtime/Commons/Resources/resource-settings.h"
#include "ui/presenter.h"
#include "ui/ramping.h"

namespace Talvero::Ottrel::MainMenu {

// What the next level brings and costs.
class NextLevelPanel {
 public:
  void Refresh(const PlayerCharacter& hero, bool instantly);  // numbers run to what they are now, or jump
  const Element<Button> buy{"Level/Buy"};

 private:
  void ShowGain(const CharacterStats& now, const CharacterLevelUpgradeConfiguration& next, const PlayerCharacter& hero);

  Element<SceneObject> panel{"Growing/Level"}, needs{"Level/Needs"}, done{"Level/Done"};
  Element<Text> title{"Level/Heading"};
  Element<RampingText> attackNow{"Level/Attack/Now"}, healthNow{"Level/Health/Now"};
  Element<Text> attackGain{"Level/Attack/Gain"}, healthGain{"Level/Health/Gain"};
  Element<Text> gold{"Level/Gold/Amount"}, blueprints{"Level/Blueprints/Amount"};
  Element<Image> blueprintIcon{"Level/Blueprints/Icon"};
  Needs<CharacterCollection> characters;
  Needs<PlayerCharacterProvider> heroes;
  Needs<CharacterUpgrades> upgrades;
  Needs<CharacterUpgradeAvailability> availability;
  Needs<PlayerResourceHandler> balances;
  Needs<ResourceSettings> resources;
  Needs<ResourceIconLoader> icons;
};

// What the next star brings, and the shards and the level that it takes.
class NextStarPanel {
 public:
  void Refresh(const PlayerCharacter& hero);
  const Element<Button> buy{"Star/Buy"};

 private:
  Element<SceneObject> panel{"Growing/Star"}, needs{"Star/Needs"}, done{"Star/Done"};
  Element<Text> title{"Star/Heading"}, attackNow{"Star/Attack/Now"}, healthNow{"Star/Health/Now"};
  Element<Text> attackNext{"Star/Attack/Gain"}, healthNext{"Star/Health/Gain"};
  Element<Text> shards{"Star/Shards/Amount"}, level{"Star/NeededLevel/Amount"};
  Element<Image> shardIcon{"Star/Shards/Icon"};
  Element<SceneObject> levelMissing{"Star/NeededLevel/Icon"}, levelReached{"Star/NeededLevel/Reached"};
  Needs<CharacterCollection> characters;
  Needs<PlayerCharacterProvider> heroes;
  Needs<CharacterUpgrades> upgrades;
  Needs<CharacterUpgradeAvailability> availability;
  Needs<ResourceIconLoader> icons;
};

// In place of both, for one who can't be thrown yet: what is missing.
class UnlockingPanel {
 public:
  void Refresh(const PlayerCharacter& hero);

 private:
  Element<SceneObject> panel{"Unlocking"};
  Element<Image> icon{"Unlocking/Icon"};
  Element<Text> words{"Unlocking/Words"};
  Element<GachaProgress> found{"Unlocking/Progress"};
  Needs<CharacterCollection> characters;
  Needs<PlayerCharacterProvider> heroes;
  Needs<ResourceIconLoader> icons;
};

}  // namespace Talvero::Ottrel::MainMenu
