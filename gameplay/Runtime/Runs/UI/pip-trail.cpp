#include "gameplay/Runtime/Runs/UI/pip-trail.h"

#include "engine/data/describe.h"
#include "game-commons/Runtime/Worlds/room-list.h"

namespace Talvero::Ottrel::Gameplay {

const SceneObject& PipTrail::TemplateFor(const WorldConfiguration& world, const SkillPoolCategorizations& skillPools,
                                         int room) const {
  const auto& entry = RoomConfigurationProvider::GetRoomConfigurationForIndex(world, room);
  if (dynamic_cast<const BossRoomConfiguration*>(entry.get()))
    return room + 1 == world.RoomCount() ? *finalBossPip : *bossPip;
  if (const auto* gift = dynamic_cast<const RewardRoomConfiguration*>(entry.get()))
    return skillPools.GetCategoryForPool(gift->skillPool) == SkillPoolCategory::Heals ? *healPip : *specialPip;
  return *normalPip;
}

void PipTrail::SetupPips(const WorldConfiguration& world, const SkillPoolCategorizations& skillPools, int firstRoom,
                         int count) {
  DestroyChildren(*pipContainer);
  pips.clear();
  lines.clear();
  for (int i = 0; i < count; ++i) {
    if (i > 0) lines.push_back(&Clone(*lineSegment, pipContainer.TryGet()));
    pips.push_back(&Clone(TemplateFor(world, skillPools, firstRoom + i), pipContainer.TryGet()));
    SetNumber(i, std::to_string(RoomConfigurationProvider::GetRoomVisualIndex(world, firstRoom + i)));
  }
  Ui::LayoutNow();
}

void PipTrail::SetNumber(int index, std::string text) {
  if (SceneObject* number = pips[index]->Child("Number")) number->Get<Text>()->text = std::move(text);
}

void PipTrail::AdjustOpacityForPips(int current) {
  const auto fade = [this](SceneObject& object) {
    const Ref<CanvasGroup> group = object.Get<CanvasGroup>();
    (group ? *group : object.Add<CanvasGroup>()).alpha = progressedAlpha;
  };
  for (int i = 0; i <= current; ++i) fade(*pips[i]);
  for (int i = 0; i < current; ++i) fade(*lines[i]);
}

Vec2 PipTrail::GetPipPosition(int index) const { return Flat(pips[index]->LocalPosition()); }

REGISTER(PipTrail)

}  // namespace Talvero::Ottrel::Gameplay
