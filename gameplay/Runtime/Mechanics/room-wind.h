// A gust that crosses the view once as a windy room begins, and gives everything it sweeps over a push.
#pragma once

#include <unordered_set>

#include "commons/Runtime/Engine/ranges.h"
#include "commons/Runtime/Gameplay/gameplay-systems.h"
#include "commons/Runtime/Trajectories/trajectories.h"
#include "commons/Runtime/Utilities/Contexts/contexts.h"
#include "commons/Runtime/Vfx/vfx.h"
#include "commons/names.h"
#include "gameplay/Runtime/Modifiers/modifier-cache.h"
#include "gameplay/Runtime/Rooms/room-start.h"
#include "gameplay/rendering-stack.h"

namespace Talvero::Ottrel::Gameplay {

class RoomWindSettings : public Settings {
 public:
  EffectName vfxKey;  // drawn at its head
  bool leftToRight = true;
  RandomQuadraticBezierParameters trajectoryParameters;  // of its way from an upper corner to the lower one opposite
  FloatRange windStrength{0.75f, 1};                     // newton seconds
  float duration = 1;                                    // seconds
  float forceOffsetX = 8;  // metres from its head back to where it pushes; it begins and ends so far outside the view
  LayerMask affectedLayers = AllLayers;
  int maxAffectedBodies = 100;
  DESCRIBE(RoomWindSettings, (), vfxKey, leftToRight, trajectoryParameters, windStrength, duration, forceOffsetX,
           affectedLayers, maxAffectedBodies)
};

// A gust on its way.
struct RoomWindContext {
  QuadraticBezierTrajectory Trajectory;
  Ref<PoolableVfx> Vfx;
  float ZoneHeight = 0, Elapsed = 0;
  std::unordered_set<int32_t> Pushed = {};  // bodies, by their instance
};
using RoomWinds = ReferenceContextCollectionBase<RoomWindContext>;

class RoomWindModifierApplier final : public virtual Service, public IRoomStartModifierApplier {
 public:
  void Apply() override;

 private:
  Needs<ModifierCache> modifiers;
  Needs<RoomWinds> winds;
  Needs<RoomWindSettings> settings;
  Needs<VfxPoolManager> vfxPools;
  NeedsRef<RenderingStack> rendering;
};

class RoomWindSystem final : public GameplaySystemBase {
 public:
  void Update(float deltaTime) override;
  void FixedUpdate(float fixedDeltaTime) override;

 private:
  void Push(RoomWindContext& wind) const;
  Vec2 PlaceOf(const RoomWindContext& wind) const;  // of its head
  float Direction() const { return settings->leftToRight ? 1.f : -1.f; }

  Needs<RoomWinds> winds;
  Needs<RoomWindSettings> settings;
  Needs<VfxPoolManager> vfxPools;
  NeedsRef<RenderingStack> rendering;
};

}  // namespace Talvero::Ottrel::Gameplay
