#include "game-commons/Runtime/Runs/active-run.h"

namespace Talvero::Ottrel::Commons::inline Runs {

void Describe(Type& type, PickedSkills*) {
  type.kind = Kind::Map;
  type.element = &ValueType<int>();
  type.key = &ValueType<std::string>();
  type.count = [](const void* value) { return static_cast<const PickedSkills*>(value)->size(); };
  type.resize = [](void* value, size_t count) {
    if (count == 0) static_cast<PickedSkills*>(value)->clear();
  };
  type.atKey = [](void* value, std::string_view skill) -> void* {
    return &(*static_cast<PickedSkills*>(value))[skill];
  };
  type.each = [](const void* value, const std::function<void(const std::string&, void*)>& visit) {
    for (const auto& [skill, count] : *static_cast<const PickedSkills*>(value)) visit(skill, const_cast<int*>(&count));
  };
}

int ActiveRun::GetSkillPoolDrawCount(SkillPool pool) const {
  const auto found = SkillDrawCounts.find(pool);
  return found == SkillDrawCounts.end() ? 0 : found->second;
}

REGISTER(PendingRevive)
REGISTER(ReviveHistory)
REGISTER(HealthContext)
REGISTER(SkillPoint)
REGISTER(RunSeedState)
REGISTER(WorldSeed)
REGISTER(RunSeedStates)
REGISTER(ActiveRun)

}  // namespace Talvero::Ottrel::Commons::inline Runs
