// A room to put things into: the throwing range without its towers, high above the ground. Nothing falls unless it
// should.
#pragma once

#include <gmock/gmock.h>

#include "engine/drawing/draw-list.h"
#include "engine/sound/audio.h"
#include "gameplay/Runtime/Blocks/block.h"
#include "gameplay/Runtime/Characters/character.h"
#include "gameplay/Runtime/Enemies/enemy.h"
#include "gameplay/Runtime/Towers/room-towers.h"
#include "tests/in-the-range.h"

namespace Talvero::Ottrel::Gameplay {

struct RoomTest : InTheRange {
  RoomTest() {
    for (const TowerContext& tower : The<RoomTowerContext>().Towers) Destroy(*tower.Tower->object);
    The<RoomTowerContext>().Towers.clear();
    // As long as there is an enemy, no new towers come.
    Enemy& enemy = Clone(Assets::Component<Enemy>("hills-medium-enemy"), Vec3(0, 100, 0), 0);
    enemy.GetBody()->SetSimulated(false);
    The<RoomEnemyContext>().Enemies = {&enemy};
    Run(0.2f);
  }

  static void Run(float seconds) {
    for (int steps = RoundToInt(seconds / Time::FixedDelta); steps >= 0; --steps) Application::Frame(Time::FixedDelta);
  }

  static Block& Put(std::string_view block, Vec2 place) {
    Block& put = Clone(Assets::Component<Block>(block), Vec3(place, 0), 0);
    put.GetBody()->SetGravityScale(0);
    put.Initialize();
    return put;
  }

  // All corners of what this frame shows to developers.
  static std::vector<Vec2> SeenByDevelopers() {
    DrawList list;
    list.Clear({-20, 0}, 0.01f);
    AddDebugDrawing(list);
    std::vector<Vec2> corners;
    for (const DrawList::Vertex& vertex : list.Vertices()) corners.push_back(vertex.point);
    return corners;
  }

  static Character& PutHero(const std::string& id, Vec2 place) {
    Character& hero = *The<ICharacterPool>().Get(id);
    hero.characterRigidbody->SetGravityScale(0);
    hero.characterRigidbody->SetSimulated(true);
    hero.object->SetPosition(place);
    return hero;
  }
};

}  // namespace Talvero::Ottrel::Gameplay
