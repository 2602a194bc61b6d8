#include "gameplay/Runtime/Skills/UI/collected-skills.h"

namespace Talvero::Ottrel::Gameplay {

void CollectedSkillsPresenter::Prepare() {
  for (const auto& [id, count] : tracker->TrackedSkills()) {
    const Skill* skill = collection->Get().Find(id);
    if (!skill) Log::Warning("Skill with ID {} not found in skill collection.", id);
    if (!skill || skill->Metadata.IgnoreInCollectedSkills) continue;
    SkillCard& card = Clone(Assets::Component<SkillCard>("collected-skill-card"), &*cards);
    painter->Show(card, *skill);
    card.object->Child("Count")->SetActive(count > 1);
    card.object->Child("Count")->GetInChildren<Text>()->text = fmt::format("{}x", count);
  }

  none->SetActive(cards->Children().empty());

  const StatModifierList fromSkills = modifiers->Get();
  const auto gained = [&]<class T>(StatIds::Id stat, T) {
    return stats->Get<T>(stat) - stats->GetWithoutModifiers<T>(stat, fromSkills);
  };
  attackPower->text = fmt::format("+{}", gained(StatIds::ATTACK_POWER, 0));
  maxHealth->text = fmt::format("+{}", gained(StatIds::MAX_HEALTH, 0));
  constexpr float RoundingError = 0.01f;  // or twice 20% would be shown as 39%
  luck->text = fmt::format("+{}%", static_cast<int>(gained(StatIds::LUCK, 0.0f) * 100 + RoundingError));
}

PRESENTER(CollectedSkillsPresenter, "collected-skills")

}  // namespace Talvero::Ottrel::Gameplay
