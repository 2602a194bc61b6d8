// Visual effects as large as what they show, and those that follow something.
#pragma once

#include "commons/Runtime/Utilities/Contexts/contexts.h"
#include "commons/Runtime/Vfx/vfx.h"
#include "engine/drawing/render.h"

namespace Talvero::Ottrel::Gameplay {

struct IRadialVfx {
  virtual void SetRadius(float radius) = 0;
  virtual void SetIntensity(float intensity) {}
};

class PoolableRadialVfx : public PoolableVfx, public IRadialVfx {
 public:
  Ref<SpriteRenderer> ring;  // what fades on its way outwards, if anything
  Curve fade;                // over 0..1 of that way
  void SetRadius(float radius) override;
  void SetIntensity(float intensity) override;
  void OnCreated() override;
  DESCRIBE(PoolableRadialVfx, (PoolableVfx), ring, fade)

 private:
  Vec3 initialScale{1};
};

// Bends what lies behind it, for a renderer with the material effect "Shockwave".
class ShockwaveVfx : public PoolableVfx, public IRadialVfx {
 public:
  Ref<Renderer> fxRenderer;
  Curve intensityCurve;  // how much, over 0..1 of its way
  void SetRadius(float radius) override { object->SetLocalScale(initialScale * radius); }
  void SetIntensity(float intensity) override;
  void OnCreated() override;
  DESCRIBE(ShockwaveVfx, (PoolableVfx), fxRenderer, intensityCurve)

 private:
  Vec3 initialScale{1};
};

class VfxSettings : public Settings {
 public:
  float MinCollisionEffectVelocity = 5;  // slower hits don't show
  DESCRIBE(VfxSettings, (), MinCollisionEffectVelocity)
};

struct TrackedVfx {
  std::string VfxKey;
  Ref<SceneObject> TrackedObject;
  float Lifetime = 0;  // seconds
  bool Initialized = false;
  Ref<PoolableVfx> VfxInstance = {};
};
using TrackedVfxQueue = ReferenceContextCollectionBase<TrackedVfx>;

}  // namespace Talvero::Ottrel::Gameplay
