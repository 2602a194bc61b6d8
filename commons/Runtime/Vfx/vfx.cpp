#include "commons/Runtime/Vfx/vfx.h"

#include "engine/data/describe.h"
#include "engine/drawing/particles.h"

namespace Talvero::Commons::inline Vfx {

void PoolableVfx::OnCreated() {
  if (const Ref<ParticleSystem> particles = object->Get<ParticleSystem>())
    particles->stopped.Add(*this, [this] { Finished.Raise(*this); });
}

void PoolableVfx::Restart() {
  object->SetActive(true);
  for (const Ref<ParticleSystem>& particles : object->GetAllInChildren<ParticleSystem>())
    if (!particles->IsPlaying()) particles->Play();
}

// --- one effect

static std::string HolderName(const PoolableVfx& vfxTemplate) { return "DisabledVfx" + vfxTemplate.object->name; }

VfxPool::VfxPool(const Owner& owner, const VfxPoolSettings& settings, const PoolableVfx& vfxTemplate)
    : owner(owner),
      holder(&CreateObject(HolderName(vfxTemplate))),
      pool({.create = [this, &vfxTemplate] { return Create(vfxTemplate); },
            .release =
                [this, &vfxTemplate](Ref<PoolableVfx>& vfx) {
                  vfx->showing.reset();
                  SceneObject& object = *vfx->object;
                  object.SetActive(false);
                  object.SetParent(holder.TryGet());
                  // It may have been turned and stretched while it was shown.
                  object.SetLocalEulerAngles(vfxTemplate.object->LocalEulerAngles());
                  object.SetLocalScale(vfxTemplate.object->LocalScale());
                },
            .destroy = [](Ref<PoolableVfx>& vfx) { Destroy(*vfx->object); }},
           settings.PoolMaxCount) {
  holder->SetActive(false);
  pool.Warm(settings.PoolWarmupCount);
}

Ref<PoolableVfx> VfxPool::Create(const PoolableVfx& vfxTemplate) {
  PoolableVfx& vfx = Clone(vfxTemplate, holder.TryGet());
  vfx.object->SetActive(false);  // until it has its place
  vfx.Key = vfxTemplate.object->name;
  vfx.Finished.Add(owner, [this](PoolableVfx& finished) { Return(&finished); });
  return &vfx;
}

Ref<PoolableVfx> VfxPool::Get(Vec3 position) {
  const Ref<PoolableVfx> vfx = pool.Take();
  vfx->object->SetParent(nullptr);
  vfx->object->SetPosition(position);
  const Ref<PoolableVfx> shown(vfx.TryGet(), vfx->showing.emplace().GetId());
  vfx->Restart();
  return shown;
}

void VfxPool::Return(const Ref<PoolableVfx>& vfx) {
  const Ref<PoolableVfx> shown = vfx.TryGet();
  if (shown && shown->showing) pool.Release(shown);
}

// --- all of them

const std::vector<const PoolableVfx*>& PoolableVfxProvider::GetAll() {
  if (effects.empty())
    for (const SceneObject* vfx : Assets::Templates(VfxPoolSettings::AssetLabel))
      effects.push_back(&Assets::Component<PoolableVfx>(vfx->name));
  return effects;
}

VfxPoolManager::VfxPoolManager(std::shared_ptr<VfxPoolSettings> settings,
                               std::shared_ptr<PoolableVfxProvider> provider) {
  for (const PoolableVfx* vfx : provider->GetAll())
    if (!pools.try_emplace(vfx->object->name, *this, *settings, *vfx).second)
      throw std::logic_error("Two visual effects are named " + vfx->object->name);
}

VfxPool* VfxPoolManager::GetPool(std::string_view key) {
  const auto found = pools.find(key);
  return found == pools.end() ? nullptr : &found->second;
}

Ref<PoolableVfx> VfxPoolManager::Show(std::string_view vfxKey, Vec3 position) {
  VfxPool* pool = GetPool(vfxKey);
  return pool ? pool->Get(position) : Ref<PoolableVfx>();
}

Ref<PoolableVfx> VfxPoolManager::Show(const Ref<PoolableVfx>& vfx, Vec3 position) {
  return vfx ? Show(vfx->object->name, position) : nullptr;
}

void RootVfxBindings::Configure(Builder& builder) { builder.Register<PoolableVfxProvider>(); }
void VfxBindings::Configure(Builder& builder) { builder.Register<VfxPoolManager>(); }

REGISTER(PoolableVfx)
REGISTER(VfxPoolSettings)

}  // namespace Talvero::Commons::inline Vfx
