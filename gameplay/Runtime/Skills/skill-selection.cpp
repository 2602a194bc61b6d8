#include "gameplay/Runtime/Skills/skill-selection.h"

#include "gameplay/announce.h"

namespace Talvero::Ottrel::Gameplay {

int SkillTracker::GetDrawCount(const std::string& skillId) const {
  const auto found = picked.find(skillId);
  return found == picked.end() ? 0 : found->second;
}

void SkillStatModifierProvider::AddModifiers(const StatModifierList& added) {
  for (const auto& modifier : added) {
    modifiers.push_back(modifier);
    changes->Send(*modifier);
  }
}

void SkillSelector::OnSkillSelected(const Skill& skill) {
  tracker->TrackSkillSelection(skill);
  if (const std::string hero = skill.CharacterId(); !hero.empty())
    for (const auto& operation : skill.CharacterOperations.Operations) operations->AddOperation(hero, operation);
  stats->AddModifiers(skill.StatModifiers.Modifiers);
  for (const auto& modifier : skill.Modifiers) modifiers->ConsumeModifier(modifier);
  for (const AbilityEffects& ability : skill.Abilities)
    executions->Create({.Duration = ability.duration.baseValue,
                        .Effects = std::make_shared<const std::vector<AbilityEffect>>(ability.effects),
                        .ActivationReason = ActivationReason::Skill,
                        .AbilityCastingContext = {.OverrideId = skill.Id}});
}

// A room begins without modifiers. Those of the run's skills come once there is something that they can act on, and
// before anyone hears that the room has started: some heal just then.
class RunSkillsSystem final : public GameplaySystemBase {
 public:
  void OnDisplayed() override {
    for (const auto& [id, count] : tracker->TrackedSkills())
      if (const Skill* skill = collection->Get().Find(id))
        for (int i = 0; i < count; ++i)
          for (const auto& modifier : skill->Modifiers) modifiers->ConsumeModifier(modifier);
  }

 private:
  Needs<SkillTracker> tracker;
  Needs<SkillCollectionProvider> collection;
  Needs<IModifierConsumer> modifiers;
};

ROOM_SYSTEMS(RunSkillsSystem)
ROOM_SERVICES(SkillTracker, SkillStatModifierProvider, SkillSelector)

}  // namespace Talvero::Ottrel::Gameplay
