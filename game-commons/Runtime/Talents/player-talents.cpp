#include "game-commons/Runtime/Talents/player-talents.h"

#include "commons/Runtime/Json/json-bindings.h"
#include "engine/data/describe.h"
#include "engine/log.h"
#include "game-commons/Runtime/Stats/stat-provider.h"
#include "game-commons/Runtime/Talents/UI/talent-pull.h"

namespace Talvero::Ottrel::Commons::inline Talents {

const TalentCard* PlayerTalentController::Find(const std::string& talentId) const {
  const TalentCard* card = cards->Get(talentId);
  if (!card) Log::Warning("Talent with id {} not found.", talentId);
  return card;
}

int PlayerTalentController::CountOf(const std::string& talentId) const {
  const auto talent = talents->Get(talentId);
  return talent ? talent->Amount : 0;
}

int PlayerTalentController::GetLevel(const std::string& talentId) const {
  const int count = CountOf(talentId);
  const TalentCard* card = count ? Find(talentId) : nullptr;
  return card ? card->GetLevel(count, *defaults) : 0;
}

GachaCardState PlayerTalentController::GetState(const std::string& talentId) const {
  const int count = CountOf(talentId);
  const TalentCard* card = count ? Find(talentId) : nullptr;
  return card ? card->GetState(count, *defaults) : GachaCardState::Hidden;
}

TalentCard::Progress PlayerTalentController::GetProgress(const std::string& talentId) const {
  const auto talent = talents->Get(talentId);
  const TalentCard* card = cards->Get(talentId);
  return talent && card ? card->GetProgress(talent->Amount, *defaults) : TalentCard::Progress();
}

bool PlayerTalentController::CanUpgrade(const std::string& talentId) const {
  const TalentCard* card = Find(talentId);
  return card && CountOf(talentId) < card->Thresholds(*defaults).back();
}

int PlayerTalentController::AddTalentCount(const std::string& talentId, int count) {
  quests->SendProgress(QuestType::DrawTalent, 1);
  if (count < 0) {
    Log::Error("We can't reduce count of talents in release builds, what are you doing?");
    return -1;
  }
  const int before = GetLevel(talentId);
  auto talent = talents->Get(talentId);
  if (!talent) {
    talent = std::make_shared<PlayerTalent>();
    talent->Id = talentId;
  }
  talent->Amount += count;
  talents->Update(talent);

  const int level = GetLevel(talentId);
  if (level <= before) return level;
  news->Tell(TalentLearned{talentId, level});
  TalentUpgraded.Raise(talentId, level);
  statChanges->Send(*cards->Get(talentId)->TalentLevels->ToStatModifier(level));
  return level;
}

bool TalentGachaController::ValidatePriority(std::string_view id) const {
  return cards->Get(id) && talents->CanUpgrade(std::string(id));
}

void TalentGachaController::AddOptions(int pullsBefore) {
  for (const TalentCard& card : cards->configurations)
    if (card.PullBias.pulls <= pullsBefore && talents->CanUpgrade(card.Id))
      AddOption(card.Rarity, {card.Id, card.DrawWeight, card.DrawRange});
}

class TalentCardStatModifierProvider final : public virtual Service, public IStatModifierProvider {
 public:
  StatModifierList Get() const override {
    StatModifierList modifiers;
    for (const auto& talent : talents->GetAll()) {
      const TalentCard* card = cards->Get(talent->Id);
      const int level = card ? card->GetLevel(talent->Amount, *defaults) : 0;
      if (level > 0) modifiers.push_back(card->TalentLevels->ToStatModifier(level));
    }
    return modifiers;
  }

 private:
  Needs<PlayerTalentRepository> talents;
  Needs<TalentCards> cards;
  Needs<TalentCardDefaults> defaults;
};

void RootTalentBindings::Configure(Builder& builder) {
  RegisterJsonConfig<TalentCards>(builder);
  RegisterJsonConfig<TalentCardDefaults>(builder);
  RegisterPrivateRepository<PlayerTalentRepository>(builder);
  builder.Register<TalentCardStatModifierProvider>();
}

void ScopedTalentBindings::Configure(Builder& builder) {
  builder.Register<PlayerTalentController>();
  builder.Register<TalentGachaController>();
  builder.Register<TalentGachaFlow>();
}

REGISTER(PlayerTalent)

}  // namespace Talvero::Ottrel::Commons::inline Talents
