/*
 * Draws debug shapes and checks the box around the vertices they produce, not the pixels. Seen
 * collects the pending shapes into a fresh draw list, and ExpectSeen compares the corners of their
 * box with the expected ones. Collecting also uses the shapes up, so each check sees just what was
 * drawn since the one before.
 */
#include "commons/Runtime/Engine/debug-draw.h"

#include <gmock/gmock.h>

#include "commons/Runtime/Trajectories/trajectories.h"
#include "engine/application.h"
#include "engine/drawing/draw-list.h"
#include "engine/physics/physics.h"

namespace Talvero::Commons {
namespace {

constexpr float Near = 0.05f;  // a line's own width

// Where the present frame shows something to developers; an empty box at 0, 0 when there is nothing.
Box Seen() {
  DrawList list;
  list.Clear({0, 0}, 0.01f);
  AddDebugDrawing(list);
  if (list.Vertices().empty()) return {};
  // Starts from the first vertex, since an empty box would pull the origin into the result.
  Box box{list.Vertices()[0].point, list.Vertices()[0].point};
  for (const auto& vertex : list.Vertices()) box.Include(vertex.point);
  return box;
}

void ExpectSeen(Box expected, const std::string& what) {
  const Box seen = Seen();
  EXPECT_LT(glm::distance(seen.min, expected.min), Near) << what;
  EXPECT_LT(glm::distance(seen.max, expected.max), Near) << what;
}

TEST(DebugDraw, ShowsEachShapeForOneFrame) {
  const Color red{1, 0, 0};
  DebugDraw::DrawCircle({1, 2}, 3, red);
  ExpectSeen({{-2, -1}, {4, 5}}, "circle");
  DebugDraw::DrawBox({1, 2}, {2, 4}, red);
  ExpectSeen({{0, 0}, {2, 4}}, "box");
  DebugDraw::DrawBox({1, 2}, {2, 4}, red, 0, 90);
  ExpectSeen({{-1, 1}, {3, 3}}, "turned box");
  DebugDraw::DrawCapsule({1, 2}, {2, 6}, true, 0, red);
  ExpectSeen({{0, -1}, {2, 5}}, "capsule");
  DebugDraw::DrawCapsule({1, 2}, {6, 2}, false, 90, red);
  ExpectSeen({{0, -1}, {2, 5}}, "turned capsule");
  // The two points are the tips of the capsule, not the centres of its round ends: those would
  // make it reach from -2 to 6.
  DebugDraw::Capsule({1, 5}, {1, -1}, 1, red);
  ExpectSeen({{0, -1}, {2, 5}}, "capsule between two points");
  DebugDraw::Bounds({{0, 1}, {2, 4}});
  ExpectSeen({{0, 1}, {2, 4}}, "bounds");
  DebugDraw::DrawX({1, 2}, 1, red);
  ExpectSeen({{0, 1}, {2, 3}}, "x");
  DebugDraw::DrawDirectedLine({0, 0}, {5, 0}, 1, red);
  ExpectSeen({{0, -0.7f}, {5, 0.7f}}, "arrow");
  // The curve itself rises only to 2, halfway to its middle control point, so a top of 4 shows
  // that the control points are drawn too.
  const QuadraticBezierTrajectory hill({0, 0, 0}, {2, 4, 0}, {4, 0, 0});
  DrawDebug(hill);
  ExpectSeen({{0, 0}, {4, 4}}, "a way with its control points");
  DrawDebug(hill, 20, 0, Placement::At({10, 0}, 0, {2, 1}));
  ExpectSeen({{10, 0}, {18, 4}}, "elsewhere, and twice as wide");
  EXPECT_EQ(Seen(), Box());
}

// Draws at x 0, 10 and 20 with a frame after each of the first two. Had they been kept, the box
// would begin at -1 and not at 19.
TEST(DebugDraw, ForgetsFramesThatNobodyDrew) {
  for (int frame = 0; frame < 3; ++frame) {
    DebugDraw::DrawX({10.0f * static_cast<float>(frame), 0}, 1, {});
    if (frame < 2) Application::Frame();
  }
  ExpectSeen({{19, -1}, {21, 1}}, "the last one");
}

TEST(DebugDraw, ShowsWhatIsSolid) {
  SceneObject& wall = CreateObject("Wall");
  wall.SetPosition(Vec2(10, 0));
  BoxCollider& box = wall.Add<BoxCollider>();
  box.SetSize({2, 4});
  DebugDraw::DrawColliderGizmos(wall);
  ExpectSeen({{9, -2}, {11, 2}}, "on an object");
  // The given position takes the place of the wall's own, so the box lies around 0, 5 and not
  // around 10, 0.
  DebugDraw::DrawCollider(box, {0, 5});
  ExpectSeen({{-1, 3}, {1, 7}}, "a collider by itself");
  wall.Add<CircleCollider>().SetEnabled(false);
  EXPECT_EQ(Seen(), Box());
  Graphics::ShowColliders(true);
  ExpectSeen({{9, -2}, {11, 2}}, "wall");
  // The setting is static and lasts until it is switched off.
  Graphics::ShowColliders(false);
  EXPECT_EQ(Seen(), Box());
  Scenes::Close();
}

}  // namespace
}  // namespace Talvero::Commons
