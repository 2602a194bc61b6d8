// Visual effects as large as what they show.
#pragma once

#include "commons/Runtime/Vfx/vfx.h"
#include "engine/drawing/render.h"

namespace Talvero::Ottrel::Gameplay {

struct IRadialVfx {
  virtual void SetRadius(float radius) = 0;
  virtual void SetIntensity(float intensity) {}
};

class PoolableRadialVfx : public PoolableVfx, public IRadialVfx {
 public:
  void SetRadius(float radius) override;
  void OnCreated() override;
  DESCRIBE(PoolableRadialVfx, (PoolableVfx))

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

}  // namespace Talvero::Ottrel::Gameplay
