// The layers that code knows by name: content/layers.json lists them all.
#pragma once

#include "commons/talvero.h"
#include "engine/scene/layers.h"

namespace Talvero::Ottrel::Commons::LayerConstants {

inline int CharactersLayer() { return Layers::Find("Characters"); }
inline int TerrainLayer() { return Layers::Find("Terrain"); }
inline int BlocksLayer() { return Layers::Find("Blocks"); }
inline int FragmentsLayer() { return Layers::Find("Fragments"); }
inline int EnemiesLayer() { return Layers::Find("Enemies"); }
inline int ShockwaveLayer() { return Layers::Find("Shockwaves"); }
inline int InflatedObjectsLayer() { return Layers::Find("InflatedObjects"); }
inline int JointedSegmentsLayer() { return Layers::Find("JointedSegments"); }
inline int DefaultLayer() { return Layers::Find("Default"); }
inline int TowerShieldLayer() { return Layers::Find("TowerShield"); }
inline int PortalsLayer() { return Layers::Find("Portals"); }
inline int MechanicsLayer() { return Layers::Find("Mechanics"); }
inline int UiLayer() { return Layers::Find("UI"); }
inline int PostUiLayer() { return Layers::Find("PostUI"); }
inline int LevelVisibleBoundsLayer() { return Layers::Find("LevelVisibleBounds"); }

inline LayerMask AimLineColliderMask() {
  return Layers::Mask(
      {"Characters", "Terrain", "Blocks", "Fragments", "Enemies", "Portals", "Mechanics", "TowerShield"});
}
inline LayerMask SlowMoColliderMask() {
  return Layers::Mask({"Terrain", "Blocks", "Fragments", "Enemies", "Mechanics"});
}
inline LayerMask EnemyShadowCastingMask() { return Layers::Mask({"Terrain", "Blocks"}); }
inline LayerMask BlocksAndFragmentsMask() { return Layers::Mask({"Blocks", "Fragments"}); }
inline LayerMask ShockwaveMask() { return Layers::Mask({"Shockwaves"}); }
inline LayerMask BlocksMask() { return Layers::Mask({"Blocks"}); }
inline LayerMask TerrainMask() { return Layers::Mask({"Terrain"}); }

}  // namespace Talvero::Ottrel::Commons::LayerConstants
