// A picked skill flies from its card to what it makes better.
#pragma once

#include "commons/Runtime/Trajectories/trajectories.h"
#include "commons/Runtime/Utilities/Contexts/contexts.h"
#include "game-commons/Runtime/Skills/skill-emissions.h"
#include "game-commons/Runtime/Skills/skill.h"
#include "gameplay/Runtime/Daraz/daraz.h"
#include "metagame/Runtime/Commons/Rewards/reward-emissions.h"

namespace Talvero::Ottrel::Gameplay {

class SkillFlights final : public virtual Service {
 public:
  Task<> FlyAsync(std::string skillId, std::shared_ptr<Sprite> icon, Vec3 from);  // only shows it
  bool IsOnItsWay() const { return !flight.IsDone(); }                            // the last one

 private:
  Ref<SkillEmissionAttractorBase> AttractorOf(std::string_view skillId) const;

  Needs<DarazContext> daraz;
  Needs<RewardEmissions> emissions;
  Needs<SkillEmissionEffectPlayerProvider> players;
  Task<> flight;
};

// Skills that come from a place in the room, as a spark of it, and those on their way. Nothing brings any so far.
struct SkillEmissionRequestContext {
  const Commons::Skill* Skill = nullptr;
  Vec3 Position{0};
};
using SkillEmissionRequests = ReferenceContextCollectionBase<SkillEmissionRequestContext>;
struct SkillEmissionContext {
  std::string SkillId, MetaInfo;        // the second one for the effects where it arrives
  float RunningTime = 0, Duration = 0;  // seconds
  QuadraticBezierTrajectory Trajectory;
  Ref<PoolableVfx> Emission;
  Ref<SkillEmissionAttractorBase> Target;
};
using SkillEmissions = ReferenceContextCollectionBase<SkillEmissionContext>;

}  // namespace Talvero::Ottrel::Gameplay
