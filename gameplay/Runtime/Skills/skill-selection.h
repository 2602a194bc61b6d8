// What a picked skill does to the run. All of it holds from the moment it is picked; the run keeps it when the room is
// won.
#pragma once

#include "game-commons/Runtime/Parameters/parameter-controller.h"
#include "game-commons/Runtime/Skills/skill.h"
#include "game-commons/Runtime/Stats/stat-provider.h"
#include "gameplay/Runtime/Abilities/abilities.h"
#include "gameplay/Runtime/Modifiers/modifier-consumer.h"

namespace Talvero::Ottrel::Gameplay {

// News of skills.
struct SkillsPresented {
  std::vector<std::string> Skills;
  SkillPool Pool = SkillPool::Xp;
};
struct SkillSelected {
  std::string Skill;
  std::vector<std::string> Presented;  // with it
  SkillPool Pool = SkillPool::Xp;
};

// How often each skill was picked.
class SkillTracker final : public virtual Service {
 public:
  int GetDrawCount(std::string_view skillId) const { return picked.CountOf(skillId); }
  bool HasSelectedSkill(std::string_view skillId) const { return GetDrawCount(skillId) > 0; }
  void TrackSkillSelection(const Skill& skill) { ++picked[skill.Id]; }
  const PickedSkills& TrackedSkills() const { return picked; }

 private:
  Needs<ActiveRun> run;
  PickedSkills picked = run->SelectedSkills;
};

// Their changes of stats, in the order in which they came.
class SkillStatModifierProvider final : public virtual Service, public IStatModifierProvider {
 public:
  StatModifierList Get() const override { return modifiers; }
  void AddModifiers(const StatModifierList& added);

 private:
  Needs<ActiveRun> run;
  Needs<StatModifierMessageBus> changes;
  StatModifierList modifiers = run->ActiveModifiers;
};

class SkillSelector final : public virtual Service {
 public:
  void OnSkillSelected(const Skill& skill);
  void OnRoomDisplayed(const SkillCollection& all);  // from now on there is something that modifiers can act on

 private:
  Needs<SkillTracker> tracker;
  Needs<ParameterController> operations;
  Needs<SkillStatModifierProvider> stats;
  Needs<IModifierConsumer> modifiers;
  Needs<AbilityExecutionQueue> executions;
  bool isRoomThere = false;
};

}  // namespace Talvero::Ottrel::Gameplay
