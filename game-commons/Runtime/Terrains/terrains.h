// The ground of rooms: what a terrain template carries, and which there are.
#pragma once

#include "commons/talvero.h"
#include "engine/data/assets.h"
#include "engine/data/describe.h"
#include "engine/lists.h"
#include "engine/physics/physics.h"

namespace Talvero::Ottrel::Commons::inline Terrains {

// Sets: combine them with |.
enum class Theme { None = 0, FanToaster = 1, WaterSlide = 2, MovingRubber = 4, RubberSlide = 8, Tube = 16 };
BOOST_DESCRIBE_ENUM(Theme, None, FanToaster, WaterSlide, MovingRubber, RubberSlide, Tube)
enum class TerrainType {
  Single = 1,
  Double = 2,
  Triple = 4,
  Boss = 8,
  Plinko = 16,
  Reward = 32,
  Tutorial = 64,
  ZoomSingle = 128
};
BOOST_DESCRIBE_ENUM(TerrainType, Single, Double, Triple, Boss, Plinko, Reward, Tutorial, ZoomSingle)

// A set of either, authored as a list of names.
template <class Flag>
struct Flags {
  std::vector<Flag> flags;

  Flags() = default;
  Flags(std::initializer_list<Flag> flags) : flags(flags) {}
  bool Empty() const { return flags.empty(); }
  bool AllWithin(const Flags& others) const {  // true for an empty set
    return std::ranges::all_of(flags, [&](Flag flag) { return IsIn(flag, others.flags); });
  }
  friend void Describe(Type& type, Flags*) { type = ValueType<std::vector<Flag>>(); }
};

// An area that the camera shows.
class CameraFocus : public Component {
 public:
  Ref<BoxCollider> boxCollider;
  Vec2 Center() const;
  Vec2 Size() const;
  DESCRIBE(CameraFocus, (Component), boxCollider)
};

// The root of a terrain template.
class RoomTerrain : public Component {
 public:
  Flags<Commons::Theme> theme;
  Flags<Commons::TerrainType> terrainType;
  std::vector<Ref<CameraFocus>> cameraFocuses;  // the first one from the start
  int difficulty = 3;
  DESCRIBE(RoomTerrain, (Component), theme, terrainType, cameraFocuses, difficulty)
};
using RoomTerrainReference = AssetReference<RoomTerrain>;

struct TerrainMetadata {
  std::string Name;
  Flags<Commons::TerrainType> TerrainType;
  RoomTerrainReference Terrain;
  int Difficulty = 0;
  Flags<Commons::Theme> Theme;
  DESCRIBE(TerrainMetadata, (), Name, TerrainType, Terrain, Difficulty, Theme)
};

class TerrainCollection : public Settings {
 public:
  std::vector<TerrainMetadata> terrains;
  // Those whose kinds are all among the wanted ones; one without a kind fits everywhere.
  std::vector<const TerrainMetadata*> GetTerrainsByType(const Flags<Commons::TerrainType>& types) const;
  DESCRIBE(TerrainCollection, (), terrains)
};

}  // namespace Talvero::Ottrel::Commons::inline Terrains
