// Some of a world's rooms side by side, each as a mark that tells its kind.
#pragma once

#include "engine/ui/ui.h"
#include "game-commons/Runtime/Skills/skill.h"
#include "game-commons/Runtime/Worlds/world-configuration.h"

namespace Talvero::Ottrel::Gameplay {

class PipTrail : public Component {
 public:
  Ref<SceneObject> pipContainer;  // lays them out in a row
  // Templates: of a usual room, of the bosses, and of what rooms give that have no fight.
  Ref<SceneObject> normalPip, bossPip, finalBossPip, healPip, specialPip, lineSegment;
  float progressedAlpha = 0.35f;  // of what lies behind

  void SetupPips(const WorldConfiguration& world, const SkillPoolCategorizations& skillPools, int firstRoom, int count);
  void AdjustOpacityForPips(int current);       // in the trail, counted from 0; it is done, too
  void SetNumber(int index, std::string text);  // where a fight waits; from the start it is that of the room
  SceneObject& GetPip(int index) const { return *pips[index]; }
  Vec2 GetPipPosition(int index) const;  // in the container
  int Count() const { return static_cast<int>(pips.size()); }
  DESCRIBE(PipTrail, (Component), pipContainer, normalPip, bossPip, finalBossPip, healPip, specialPip, lineSegment,
           progressedAlpha)

 private:
  const SceneObject& TemplateFor(const WorldConfiguration& world, const SkillPoolCategorizations& skillPools,
                                 int room) const;
  std::vector<Ref<SceneObject>> pips, lines;  // a line follows each pip but the last
};

}  // namespace Talvero::Ottrel::Gameplay
