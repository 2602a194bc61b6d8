// The talent cards that the player has.
#pragma once

#include "commons/Runtime/News/news.h"
#include "game-commons/Runtime/GachaPulls/gacha-pulls.h"
#include "game-commons/Runtime/Quests/quest-message-bus.h"
#include "game-commons/Runtime/Stats/stat-modifier-bus.h"
#include "game-commons/Runtime/Talents/talent-cards.h"

namespace Talvero::Ottrel::Commons::inline Talents {

class PlayerTalent : public StringIdEntityBase {
 public:
  int Amount = 0;  // copies
  DESCRIBE(PlayerTalent, (StringIdEntityBase), Amount)
};
using PlayerTalentRepository = JsonFileRepository<std::string, PlayerTalent>;

struct TalentLearned {  // news
  std::string Talent;
  int Level = 0;  // 1: it is new
};

class PlayerTalentController final : public virtual Service {
 public:
  int AddTalentCount(const std::string& talentId, int count);  // gives its level then; -1 when that can't be
  int GetLevel(const std::string& talentId) const;             // 0: none yet
  GachaCardState GetState(const std::string& talentId) const;
  TalentCard::Progress GetProgress(const std::string& talentId) const;
  bool CanUpgrade(const std::string& talentId) const;  // whether copies are still of use

  Event<const std::string&, int> TalentUpgraded;  // to a level

 private:
  const TalentCard* Find(const std::string& talentId) const;  // warns when there is none
  int CountOf(const std::string& talentId) const;

  Needs<PlayerTalentRepository> talents;
  Needs<TalentCards> cards;
  Needs<TalentCardDefaults> defaults;
  Needs<StatModifierMessageBus> statChanges;
  Needs<News> news;
  Needs<QuestMessageBus> quests;
};

namespace TalentConstants {
constexpr std::string_view TalentsGachaSource = "talent_gacha", TalentsPurchaseSource = "talents";  // for analytics
}

// Packs of talents: each pull gives copies of one.
class TalentGachaController final : public GachaPullController {
 public:
  explicit TalentGachaController(std::shared_ptr<TalentCardDefaults> defaults)
      : GachaPullController(GachaType::Talent, "", std::move(defaults)) {}

 protected:
  bool ValidatePriority(std::string_view id) const override;
  void AddOptions(int pullsBefore) override;

 private:
  Needs<TalentCards> cards;
  Needs<PlayerTalentController> talents;
};

// For the whole application: the player's talents, and what they do to stats.
struct RootTalentBindings {
  static void Configure(Builder& builder);
};

// For each scene in which talents can be drawn.
struct ScopedTalentBindings {
  static void Configure(Builder& builder);
};

}  // namespace Talvero::Ottrel::Commons::inline Talents
