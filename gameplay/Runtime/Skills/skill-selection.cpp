#include "gameplay/Runtime/Skills/skill-selection.h"

#include "gameplay/announce.h"

namespace Talvero::Ottrel::Gameplay {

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
  if (isRoomThere)
    for (const auto& modifier : skill.Modifiers) modifiers->ConsumeModifier(modifier);
  for (const AbilityEffects& ability : skill.Abilities)
    executions->Create({.Duration = ability.duration.baseValue,
                        .Effects = std::make_shared<const std::vector<AbilityEffect>>(ability.effects),
                        .ActivationReason = ActivationReason::Skill,
                        .AbilityCastingContext = {.OverrideId = skill.Id}});
}

void SkillSelector::OnRoomDisplayed(const SkillCollection& all) {
  isRoomThere = true;
  for (const auto& [id, count] : tracker->TrackedSkills())
    if (const Skill* skill = all.Find(id))
      for (int i = 0; i < count; ++i)
        for (const auto& modifier : skill->Modifiers) modifiers->ConsumeModifier(modifier);
}

// A room begins without modifiers. Those of the run's skills come before anyone hears that the room has started: some
// heal just then.
class RunSkillsSystem final : public GameplaySystemBase {
 public:
  void OnDisplayed() override { skills->OnRoomDisplayed(collection->Get()); }

 private:
  Needs<SkillSelector> skills;
  Needs<SkillCollectionProvider> collection;
};

ROOM_SYSTEMS(RunSkillsSystem)
ROOM_SERVICES(SkillTracker, SkillStatModifierProvider, SkillSelector)

}  // namespace Talvero::Ottrel::Gameplay
