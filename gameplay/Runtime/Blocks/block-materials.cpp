#include "gameplay/Runtime/Blocks/block-materials.h"

#include "commons/Runtime/Vfx/vfx.h"
#include "engine/drawing/particles.h"
#include "game-commons/Runtime/Blocks/block-settings.h"
#include "gameplay/announce.h"

namespace Talvero::Ottrel::Gameplay {

class BlockMaterialSwapper final : public virtual Service, public IBlockMaterialSwapper {
 public:
  void Swap(Block& block, const BlockSwap& swap) override;

 private:
  void ChangeBody(Block& block, const BlockSwap& swap) const;
  void ChangeLooks(const Block& block, const BlockSwap& swap) const;

  Needs<BlockSettings> settings;
  Needs<VfxPoolManager> vfxPools;
};

template <class TEntry>
static const TEntry& Needed(const std::vector<TEntry>& entries, BlockMaterial material) {
  if (const TEntry* entry = EntryFor(entries, material)) return *entry;
  throw std::out_of_range("The block settings lack a material");
}

void BlockMaterialSwapper::Swap(Block& block, const BlockSwap& swap) {
  ChangeBody(block, swap);
  ChangeLooks(block, swap);
  block.blockMaterial = swap.toMaterial;
}

// It weighs and withstands as much more as the new material is denser.
void BlockMaterialSwapper::ChangeBody(Block& block, const BlockSwap& swap) const {
  const auto density = [&](const auto& entries, BlockMaterial material) {
    return Needed(entries, material).DensitySettings.DensityPerSquareMeter;
  };
  Body& body = *block.GetBody();
  if (swap.changeMass)
    body.SetMass(body.Mass() * density(settings->massDensitySettings, swap.toMaterial) /
                 density(settings->massDensitySettings, swap.fromMaterial));
  body.SetMaterial(Needed(settings->physicsSettings, swap.toMaterial).PhysicsMaterial);

  const FloatRange range = Needed(settings->hpDensitySettings, swap.toMaterial).DensitySettings.MinMaxRange;
  const float hp = block.hp * density(settings->hpDensitySettings, swap.toMaterial) /
                   density(settings->hpDensitySettings, swap.fromMaterial);
  block.SetHp(std::clamp(hp, range.Min, range.Max));
}

void BlockMaterialSwapper::ChangeLooks(const Block& block, const BlockSwap& swap) const {
  const MaterialVisualSettings& looks = Needed(settings->visualSettings, swap.toMaterial);
  for (const Ref<ParticleSystem>& particles : block.object->GetAllInChildren<ParticleSystem>()) particles->Stop();
  vfxPools->Show(swap.typedEffectVfxKey.empty() ? looks.SpawnVfx : swap.typedEffectVfxKey, block.object->Position());

  const Ref<ShapeRenderer> shape = block.Shape();
  if (!shape) return;
  shape->surface = looks.RenderMaterial;
  if (!swap.checkForMeshReplacement) return;
  for (const BlockMeshReplacement& replacement : settings->meshReplacements) {
    if (replacement.BlockMaterial != swap.toMaterial || replacement.OriginalMesh != shape->mesh) continue;
    shape->mesh = replacement.ReplacementMesh;
    break;
  }
}

ROOM_SERVICES(BlockMaterialSwapper)

}  // namespace Talvero::Ottrel::Gameplay
