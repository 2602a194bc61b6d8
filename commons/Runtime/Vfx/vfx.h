// Visual effects that come and go many times: each is shown by its template's name, and used again when it is over.
#pragma once

#include <map>
#include <optional>

#include "commons/talvero.h"
#include "engine/data/assets.h"
#include "engine/event.h"
#include "engine/pool.h"

namespace Talvero::Commons::inline Vfx {

// On the root of an effect's template. It is over when the particles of the root, and of those below it, are gone.
class PoolableVfx : public Component {
 public:
  std::string Key;               // its template's name
  Event<PoolableVfx&> Finished;  // once each time it is shown

  virtual void Restart();
  void OnCreated() override;
  DESCRIBE(PoolableVfx, (Component))

 private:
  friend class VfxPool;
  std::optional<Tracked> showing;  // while it is shown: what the Refs of those who show it go by
};

class VfxPoolSettings : public Settings {
 public:
  static constexpr std::string_view AssetLabel = "poolable_vfx";
  int PoolWarmupCount = 2, PoolMaxCount = 20;  // for each effect
  DESCRIBE(VfxPoolSettings, (), PoolWarmupCount, PoolMaxCount)
};

// A Ref that it hands out tests as none as soon as the effect is over, also when the same object is shown again
// elsewhere.
class VfxPool {
 public:
  VfxPool(const Owner& owner, const VfxPoolSettings& settings, const PoolableVfx& vfxTemplate);
  Ref<PoolableVfx> Get(Vec3 position);       // playing
  void Return(const Ref<PoolableVfx>& vfx);  // also twice, or when it is over already

 private:
  Ref<PoolableVfx> Create(const PoolableVfx& vfxTemplate);

  const Owner& owner;
  const Ref<SceneObject> holder;  // of those that wait
  Pool<Ref<PoolableVfx>> pool;
};

// The templates, for the whole application. They are read when they are first needed.
class PoolableVfxProvider final : public virtual Service {
 public:
  const std::vector<const PoolableVfx*>& GetAll();
  // Counts only the first time.
  void Initialize(std::vector<const PoolableVfx*> wanted) {
    if (effects.empty()) effects = std::move(wanted);
  }

 private:
  std::vector<const PoolableVfx*> effects;
};

// The pools of one scene.
class VfxPoolManager final : public virtual Service {
 public:
  VfxPoolManager(std::shared_ptr<VfxPoolSettings> settings, std::shared_ptr<PoolableVfxProvider> provider);
  VfxPool* GetPool(std::string_view key);                             // nullptr when there is no such effect
  Ref<PoolableVfx> Show(std::string_view vfxKey, Vec3 position);      // none when there is no such effect
  Ref<PoolableVfx> Show(const Ref<PoolableVfx>& vfx, Vec3 position);  // by its template
  void Return(const Ref<PoolableVfx>& vfx) {                          // to its pool, if there is one
    if (VfxPool* pool = vfx ? GetPool(vfx->Key) : nullptr) pool->Return(vfx);
  }

 private:
  std::map<std::string, VfxPool, std::less<>> pools;
};

struct RootVfxBindings {
  static void Configure(Builder& builder);
};
struct VfxBindings {
  static void Configure(Builder& builder);
};

}  // namespace Talvero::Commons::inline Vfx
