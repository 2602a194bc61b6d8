// A picked skill flies from its card to what it makes better.
#pragma once

#include "commons/Runtime/Trajectories/trajectories.h"
#include "game-commons/Runtime/Skills/skill-emissions.h"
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

}  // namespace Talvero::Ottrel::Gameplay
