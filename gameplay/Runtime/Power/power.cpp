#include "gameplay/Runtime/Power/power.h"
#include "engine/lists.h"
#include "gameplay/announce.h"

namespace Talvero::Ottrel::Gameplay {

// The world gets harder from room to room.
class WorldStatModifierProvider final : public virtual Service, public IStatModifierProvider {
 public:
  WorldStatModifierProvider(std::shared_ptr<WorldConfiguration> world, std::shared_ptr<ActiveRun> run,
                            std::shared_ptr<IStatDefinitionProvider> definitions);
  StatModifierList Get() const override { return modifiers; }

 private:
  StatModifierList modifiers;
};

// And each room may have its own rules.
class RoomStatProvider final : public virtual Service, public IStatModifierProvider {
 public:
  StatModifierList Get() const override { return room->StatModifiers().Modifiers; }

 private:
  Needs<IRoomConfiguration> room;
};

class LuckEvaluator final : public virtual Service, public ILuckEvaluator {
 public:
  bool LuckCheck(float skillValue, float skillTarget, bool& lucky) const override;

 private:
  Needs<IStatProvider> stats;
};

float PowerScaleProvider::Get() const {
  const float attackPower = static_cast<float>(stats->Get<int>(StatIds::ATTACK_POWER));
  const float room = static_cast<float>(run->CurrentRoomIndex) / static_cast<float>(std::max(world->RoomCount(), 1));
  const float ratio = attackPower / world->recommendedAttackPowerCurve(room);
  const float scale = std::isfinite(ratio) && ratio > 0 ? configuration->attackPowerToScaleCurve(ratio) : 1;
  return std::isfinite(scale) && scale > 0 ? scale : 1;
}

WorldStatModifierProvider::WorldStatModifierProvider(std::shared_ptr<WorldConfiguration> world,
                                                     std::shared_ptr<ActiveRun> run,
                                                     std::shared_ptr<IStatDefinitionProvider> definitions) {
  for (const StatAdjustmentCurve& adjustment : world->statAdjustments) {
    const StatDefinition* definition = FindBy(&StatDefinition::Id, adjustment.statId, definitions->Get());
    if (!definition) continue;
    const float value = adjustment.adjustmentCurve(static_cast<float>(run->CurrentRoomIndex + 1));
    const int whole = static_cast<int>(value);
    const auto add = [&]<class T>(T amount) {
      modifiers.push_back(std::make_shared<TypedStatModifier<T>>(adjustment.statId, amount, adjustment.operation));
    };
    switch (definition->Type) {
      case StatType::Int:
        add(whole);
        break;
      case StatType::Float:
        add(value);
        break;
      case StatType::IntRange:
        add(IntRange{whole, whole});
        break;
      case StatType::FloatRange:
        add(FloatRange{value, value});
        break;
    }
  }
}

bool LuckEvaluator::LuckCheck(float skillValue, float skillTarget, bool& lucky) const {
  const bool passed = skillTarget <= stats->Get<float>(StatIds::LUCK) * skillValue;
  lucky = passed && skillValue <= skillTarget;
  return passed;
}

ROOM_SERVICES(PowerScaleProvider, LuckEvaluator, WorldStatModifierProvider, RoomStatProvider)

}  // namespace Talvero::Ottrel::Gameplay
