// Effects whose first show takes long are played once on each machine while the game starts, behind its picture. They
// would lie in the folder "preload_vfx_graph" of the content. No effect takes that long, so there is none yet.
#pragma once

#include "commons/Runtime/Bootstrap/loading-steps.h"
#include "commons/Runtime/Json/json-file-repository.h"
#include "engine/scene/scene.h"

namespace Talvero::Commons::inline Vfx {

class PreloadVfxKey : public StringIdEntityBase {  // by the address of an effect that was played
 public:
  DESCRIBE(PreloadVfxKey, (StringIdEntityBase))
};
using PreloadVfxKeyRepository = JsonFileRepository<std::string, PreloadVfxKey>;

class VfxGraphPreloader final : public virtual Service, public ILoadingStep {
 public:
  std::string Description() const override { return "Preload VFX Graphs"; }
  Task<> LoadAsync() override { return PreloadAsync("preload_vfx_graph"); }
  Task<> PreloadAsync(std::string label);

 private:
  void Play(const SceneObject& effect);

  Needs<PreloadVfxKeyRepository> played;
};

}  // namespace Talvero::Commons::inline Vfx
