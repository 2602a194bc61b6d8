#include "game-commons/Runtime/Enemies/enemy-damage.h"

#include "engine/data/describe.h"
#include "engine/log.h"

namespace Talvero::Ottrel::Commons::inline Enemies {

std::vector<EnemyDamage> EnemyDamageProvider::GetEnemyDamage(int worldIndex) const {
  std::vector<EnemyDamage> damages;
  for (const EnemyDamageCurve& curve : settings->damageCurves) {
    if (curve.DamageValues.empty())
      Log::Warning("{} enemies have no damage values", NameOf(curve.Type));
    else
      damages.push_back(
          {curve.Type, curve.DamageValues[std::clamp(worldIndex, 0, int(curve.DamageValues.size()) - 1)]});
  }
  return damages;
}

REGISTER(EnemyDamageCurve)
REGISTER(EnemyDamageSettings)

}  // namespace Talvero::Ottrel::Commons::inline Enemies
