#include "gameplay/Runtime/Skills/skill-flights.h"

#include "engine/lists.h"
#include "game-commons/Runtime/Skills/skill.h"
#include "gameplay/announce.h"

namespace Talvero::Ottrel::Gameplay {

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

Task<> SkillFlights::FlyAsync(std::string skillId, std::shared_ptr<Sprite> icon, Vec3 from) {
  const Ref<SkillEmissionAttractorBase> target = AttractorOf(skillId);
  if (!target) co_return;
  co_await (flight = emissions->FlyIntoRoomAsync(std::move(icon), from, Flat(target->object->Position())));
  if (target) target->OnCollect();
  for (const Ref<SkillCollectionEffectPlayer>& player : players->FindPlayers(skillId)) player->TryPlay(skillId);
}

// What nothing else takes goes to the launcher, as all heroes start there.
Ref<SkillEmissionAttractorBase> SkillFlights::AttractorOf(std::string_view skillId) const {
  for (const auto& attractor : FindAll<SkillEmissionAttractorBase>())
    if (IsIn(skillId, attractor->SkillIds())) return attractor;
  return daraz->Daraz ? daraz->Daraz->restPoint->Get<SkillEmissionAttractorBase>() : nullptr;
}

ROOM_SERVICES(SkillFlights, SkillEmissionEffectPlayerProvider)
ROOM_QUEUE(SkillEmissionRequests, 4)
ROOM_QUEUE(SkillEmissions, 8)

}  // namespace Talvero::Ottrel::Gameplay
