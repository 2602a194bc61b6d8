// How blocks of each material weigh, hold, look and blow up.
#pragma once

#include <cfloat>

#include "commons/Runtime/Trajectories/trajectories.h"
#include "commons/names.h"
#include "engine/data/assets.h"
#include "engine/drawing/render.h"
#include "engine/lists.h"
#include "engine/physics/physics.h"
#include "game-commons/Runtime/Blocks/block-material.h"
#include "game-commons/Runtime/Effects/effect.h"
#include "game-commons/names.h"

namespace Talvero::Ottrel::Commons::inline Blocks {

struct DensitySettings {
  FloatRange MinMaxRange{-FLT_MAX, FLT_MAX};
  float DensityPerSquareMeter = 0.1f;
  DESCRIBE(DensitySettings, (), MinMaxRange, DensityPerSquareMeter)
};
struct MaterialDensitySettings {
  BlockMaterial Material = BlockMaterial::Cardboard;
  Commons::DensitySettings DensitySettings;
  DESCRIBE(MaterialDensitySettings, (), Material, DensitySettings)
};

struct MaterialPhysicsSettings {
  BlockMaterial Material = BlockMaterial::Cardboard;
  std::shared_ptr<Engine::PhysicsMaterial> PhysicsMaterial;
  DESCRIBE(MaterialPhysicsSettings, (), Material, PhysicsMaterial)
};

struct MaterialVisualSettings {
  BlockMaterial Material = BlockMaterial::Cardboard;
  std::shared_ptr<Surface> RenderMaterial;
  EffectName SpawnVfx;
  DESCRIBE(MaterialVisualSettings, (), Material, RenderMaterial, SpawnVfx)
};

// What a block's shape becomes when its material changes.
struct BlockMeshReplacement {
  Commons::BlockMaterial BlockMaterial = Commons::BlockMaterial::Cardboard;
  std::shared_ptr<Mesh> OriginalMesh, ReplacementMesh;
  DESCRIBE(BlockMeshReplacement, (), BlockMaterial, OriginalMesh, ReplacementMesh)
};

struct ExplosionFuseSettings {
  std::shared_ptr<Engine::Mesh> Mesh;  // of the block it sits on
  Vec3 PositionOffset{0};
  DESCRIBE(ExplosionFuseSettings, (), Mesh, PositionOffset)
};
struct ExplosiveBlockSettings {
  float Delay = 0.5f;  // seconds that the fuse burns
  Ref<SceneObject> FuseTemplate;
  std::vector<ExplosionFuseSettings> FuseSettings;
  DESCRIBE(ExplosiveBlockSettings, (), Delay, FuseTemplate, FuseSettings)
};

// Rockets that a firework block lets off.
struct FireworkBlockParameters {
  int count = 1;
  float spawnInterval = 0.1f;  // seconds
  RandomQuadraticBezierParameters trajectoryParameters;
  float travelSpeed = 0;
  ExplosionParameters endExplosionParameters;
  bool chooseRandomTargets = false;
  Ref<SceneObject> projectileTemplate;
  DESCRIBE(FireworkBlockParameters, (), count, spawnInterval, trajectoryParameters, travelSpeed, endExplosionParameters,
           chooseRandomTargets, projectileTemplate)
};

// --- not used by any block yet

// Skills that fly to blocks of a material.
struct BlockSkillAttractionSettings {
  BlockMaterial blockMaterial = BlockMaterial::Cardboard;
  std::vector<SkillName> skillIds;
  DESCRIBE(BlockSkillAttractionSettings, (), blockMaterial, skillIds)
};

// Blocks of these shapes are hollow, and so lighter.
struct HollowBlockSettings {
  std::vector<std::shared_ptr<Mesh>> HollowMeshes;
  float Multiplier = 0.85f;
  DESCRIBE(HollowBlockSettings, (), HollowMeshes, Multiplier)
};

struct FireworkBlockReplacements {
  std::shared_ptr<Mesh> OriginalMesh;
  Ref<SceneObject> ReplacementBlock;
  DESCRIBE(FireworkBlockReplacements, (), OriginalMesh, ReplacementBlock)
};

struct BlockMaterialMultipliers {
  BlockMaterial Material = BlockMaterial::Cardboard;
  float Multiplier = 1;
  DESCRIBE(BlockMaterialMultipliers, (), Material, Multiplier)
};

// ---

// The entry of a material in one of the lists below; nullptr: none.
template <class TEntry>
const TEntry* EntryFor(const std::vector<TEntry>& entries, BlockMaterial material) {
  return FindBy(&TEntry::Material, material, entries);
}

class BlockSettings : public Settings {
 public:
  std::vector<MaterialDensitySettings> massDensitySettings, hpDensitySettings;
  std::vector<MaterialPhysicsSettings> physicsSettings;
  std::vector<MaterialVisualSettings> visualSettings;
  ExplosionParameters explodingBlockParameters;
  FireworkBlockParameters fireworkBlockParameters;
  std::vector<BlockMeshReplacement> meshReplacements;
  FeedbackName blockPlacedFeedback;
  ExplosiveBlockSettings explosiveBlockSettings;
  std::vector<BlockSkillAttractionSettings> skillAttractionSettings;
  HollowBlockSettings hollowBlockSettings;
  DESCRIBE(BlockSettings, (), massDensitySettings, hpDensitySettings, physicsSettings, visualSettings,
           explodingBlockParameters, fireworkBlockParameters, meshReplacements, blockPlacedFeedback,
           explosiveBlockSettings, skillAttractionSettings, hollowBlockSettings)
};

}  // namespace Talvero::Ottrel::Commons::inline Blocks
