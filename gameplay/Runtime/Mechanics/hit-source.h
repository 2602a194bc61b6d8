// What has hit a small thing of the room: a hero, a projectile or a block.
#pragma once

#include "commons/talvero.h"
#include "engine/scene/scene.h"

namespace Talvero::Ottrel::Gameplay {

BOOST_DEFINE_ENUM_CLASS(HitSource, Characters, Projectiles, Blocks)
std::optional<HitSource> SourceOf(const SceneObject& object);  // none: it doesn't count

}  // namespace Talvero::Ottrel::Gameplay
