#include "gameplay/Runtime/Mechanics/hit-source.h"

#include "gameplay/Runtime/Characters/character.h"
#include "gameplay/Runtime/Projectiles/projectiles.h"

namespace Talvero::Ottrel::Gameplay {

std::optional<HitSource> SourceOf(const SceneObject& object) {
  if (object.Get<Character>()) return HitSource::Characters;
  if (object.Get<Projectile>()) return HitSource::Projectiles;
  if (object.Get<Breakable>()) return HitSource::Blocks;
  return std::nullopt;
}

}  // namespace Talvero::Ottrel::Gameplay
