// How hard enemies hit, world by world.
#pragma once

#include "commons/talvero.h"
#include "engine/data/assets.h"
#include "game-commons/Runtime/Enemies/enemy-type.h"

namespace Talvero::Ottrel::Commons::inline Enemies {

struct EnemyDamageCurve {
  EnemyType Type = EnemyType::Small;
  std::vector<float> DamageValues;  // one for each world; the last one holds for all later ones
  DESCRIBE(EnemyDamageCurve, (), Type, DamageValues)
};

class EnemyDamageSettings : public Settings {
 public:
  std::vector<EnemyDamageCurve> damageCurves;
  DESCRIBE(EnemyDamageSettings, (), damageCurves)
};

struct EnemyDamage {
  Commons::EnemyType EnemyType;
  float Damage;
  bool operator==(const EnemyDamage&) const = default;
};

struct IEnemyDamageProvider {
  virtual std::vector<EnemyDamage> GetEnemyDamage(int worldIndex) const = 0;
};

class EnemyDamageProvider final : public virtual Service, public IEnemyDamageProvider {
 public:
  std::vector<EnemyDamage> GetEnemyDamage(int worldIndex) const override;

 private:
  Needs<EnemyDamageSettings> settings;
};

}  // namespace Talvero::Ottrel::Commons::inline Enemies
