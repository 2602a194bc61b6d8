// Cuts in the ground are asked for and made together, at the end of a physics step. Some are dug for a while first: a
// tunnel behind a moving hero, a hole around a growing one; the ground itself is cut when the digging is over.
#pragma once

#include "commons/Runtime/Utilities/Contexts/contexts.h"
#include "gameplay/Runtime/Characters/character.h"
#include "gameplay/Runtime/Terrain/terrain.h"

namespace Talvero::Ottrel::Gameplay {

struct ClipDestructionContext {
  PrimitiveClipColliderDescription Clip;
  std::vector<Ref<GameplayTerrainView>> TerrainsClipped;
};
using ClipDestructionQueue = ReferenceContextCollectionBase<ClipDestructionContext>;

struct ProgressiveDestructionContext {
  Ref<SceneObject> Source;  // that digs
  Ref<ProgressiveTerrainCutout> Cutout;
  bool Terminating = false;
};
using ProgressiveDestructionQueue = ReferenceContextCollectionBase<ProgressiveDestructionContext>;

struct GrowthClipContext {
  Ref<Gameplay::Caster> Caster;
  Ref<ProgressiveTerrainCutout> Cutout;
  bool Terminating = false;
  Vec2 Direction{0};  // in which it grows
};
using GrowthClips = ReferenceContextCollectionBase<GrowthClipContext>;

class TerrainCutoutPool final : public PoolableTemplatePool<ProgressiveTerrainCutout> {};

struct IDestructionClipHitDetector {
  // The pieces of ground that a cut reaches.
  virtual std::vector<Ref<GameplayTerrainView>> EstablishHits(const PrimitiveClipColliderDescription& clip) = 0;
};

}  // namespace Talvero::Ottrel::Gameplay
