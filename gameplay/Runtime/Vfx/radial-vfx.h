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

}  // namespace Talvero::Ottrel::Gameplay
