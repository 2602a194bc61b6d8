// The ground of a room: pieces that things are cut out of.
//
// What the player sees and what bodies stand on are the same outlines, only drawn a little rounder. A piece has one
// outer outline and any number of holes; where a cut splits it, a new piece takes over each further part.
#pragma once

#include "commons/names.h"
#include "engine/drawing/render.h"
#include "engine/geometry.h"
#include "game-commons/Runtime/Destruction/terrain-cutout.h"
#include "game-commons/Runtime/Terrains/terrains.h"

namespace Talvero::Ottrel::Gameplay {

class GameplayTerrainView : public Component {
 public:
  Ref<PolygonCollider> terrainCollider;
  Ref<ShapeRenderer> terrainRenderer;  // shows the collider's outlines
  Ref<ShapeRenderer> depth;            // shows them as they were at first: what is seen where something was cut out

  Paths GetPaths() const;  // in the world
  void SetPaths(const Paths& world);
  void OnCreated() override;
  DESCRIBE(GameplayTerrainView, (Component), terrainCollider, terrainRenderer, depth)
};

class TerrainSettings : public Settings {
 public:
  LayerMask terrainCutoutCollisionMask;
  AssetReference<GameplayTerrainView> TerrainTemplate;  // of pieces that were cut off
  DESCRIBE(TerrainSettings, (), terrainCutoutCollisionMask, TerrainTemplate)
};

class DestructionSettings : public Settings {
 public:
  float minChunkArea = 0.2f;  // smaller pieces vanish
  FeedbackName blockDestroyedFeedbackKey;
  DESCRIBE(DestructionSettings, (), minChunkArea, blockDestroyedFeedbackKey)
};

// Where the pictures of holes lie that are still being dug. A cut mask there takes them out of the ground.
class GameplayTerrainMask : public Component {
 public:
  Ref<SceneObject> cutoutContainer;
  void AddCutoutGraphic(SceneObject& graphic);
  DESCRIBE(GameplayTerrainMask, (Component), cutoutContainer)
};

struct GameplayTerrainContext {
  Ref<GameplayTerrainMask> Mask;
  Ref<RoomTerrain> Terrain;
};

// The outline that a cut has.
Path ClipPath(const PrimitiveClipColliderDescription& clip);

struct IPolygonClipper {
  virtual void Clip(GameplayTerrainView& piece, const Paths& clips) = 0;  // all clips at once
};

}  // namespace Talvero::Ottrel::Gameplay
