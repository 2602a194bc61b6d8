#include "engine/geometry.h"

#include <gtest/gtest.h>

#include <random>

namespace Engine {
namespace {

class Outlines : public testing::Test {
 protected:
  float Draw(float from, float to) { return std::uniform_real_distribution<float>(from, to)(random); }

  // A ring of points at random distances: often hollow, never crossing itself.
  Path Star(Vec2 center, float nearest, float farthest, int points) {
    Path path;
    for (int i = 0; i < points; i++)
      path.push_back(center + Rotated({Draw(nearest, farthest), 0}, 360.0f * float(i) / float(points)));
    return path;
  }

  static int Covers(const Paths& paths, Vec2 point) {
    return int(std::ranges::count_if(paths, [&](const Path& path) { return Contains(path, point); }));
  }

  static float DistanceToEdges(const Paths& paths, Vec2 point) {
    float nearest = INFINITY;
    for (const Path& path : paths)
      for (size_t i = 0; i < path.size(); i++) {
        Vec2 from = path[i], along = path[(i + 1) % path.size()] - from;
        float t = Clamp01(glm::dot(point - from, along) / glm::dot(along, along));
        nearest = std::min(nearest, glm::distance(point, from + along * t));
      }
    return nearest;
  }

  static float Area(const Paths& paths) {
    float sum = 0;
    for (const Path& path : paths) sum += SignedArea(path);
    return sum;
  }

  std::mt19937 random{1};
  const Path square{{0, 0}, {4, 0}, {4, 4}, {0, 4}};
};

TEST_F(Outlines, CleaningKeepsTheShapeAndDropsWhatIsIdle) {
  const std::vector<std::pair<const char*, Path>> untidy{
      {"close and straight points", {{0, 0}, {2, 0}, {4, 0}, {4, 0.001f}, {4, 4}, {0, 4}, {0.001f, 4}}},
      {"points that aren't finite", {{0, 0}, {4, 0}, {4, 4}, {NAN, 1}, {0, 4}, {0, INFINITY}}},
      {"a spike of no width", {{0, 0}, {4, 0}, {4, 4}, {9, 9}, {4, 4}, {0, 4}}},
  };
  for (const auto& [what, path] : untidy) {
    const Path cleaned = Cleaned(path);
    ASSERT_EQ(cleaned.size(), 4u) << what;
    for (size_t i = 0; i < 4; i++) EXPECT_LT(glm::distance(cleaned[i], square[i]), 0.01f) << what;
  }
  for (const Path& nothing : {Path{}, Path{{1, 1}}, Path{{0, 0}, {1, 1}, {2, 2}}, Path{{0, 0}, {5, 0}, {5, 0.0001f}}})
    EXPECT_TRUE(Cleaned(nothing).empty());
}

TEST_F(Outlines, ConvexPiecesFillExactlyTheSolidPart) {
  for (int round = 0; round < 300; round++) {
    Paths paths{Star({0, 0}, 2, 6, 3 + int(random() % 100))};
    for (int hole = int(random() % 4); hole > 0; hole--)
      paths.push_back(Star(Rotated({0.7f, 0}, 90.0f * float(hole)), 0.1f, 0.4f, 3 + int(random() % 9)));
    for (Path& path : paths)
      if (random() % 2) std::ranges::reverse(path);

    Paths pieces = ConvexPieces(paths, 8);
    for (const Path& piece : pieces) {
      ASSERT_LE(piece.size(), 8u);
      for (size_t i = 0; i < piece.size(); i++) {
        Vec2 a = piece[i], b = piece[(i + 1) % piece.size()], c = piece[(i + 2) % piece.size()];
        ASSERT_GT(Cross(b - a, c - b), 0) << "round " << round;
      }
    }
    for (int i = 0; i < 100; i++) {
      Vec2 point{Draw(-6, 6), Draw(-6, 6)};
      if (DistanceToEdges(paths, point) > 0.01f)
        ASSERT_EQ(Covers(pieces, point), Covers(paths, point) % 2) << "round " << round;
    }
  }
}

TEST_F(Outlines, CrossingOutlinesAreFilledWhereTheyAreSolid) {
  Path bowTie{{0, 0}, {4, 4}, {4, 0}, {0, 4}};
  Paths pieces = ConvexPieces({bowTie}, 8);
  EXPECT_NEAR(Area(pieces), 8, 0.01f);
  EXPECT_EQ(Covers(pieces, {1, 2}), 1);
  EXPECT_EQ(Covers(pieces, {2, 1}), 0);

  for (int round = 0; round < 300; round++) {  // anything at all may come: it must end, without a piece that isn't one
    Paths paths(random() % 3);
    for (Path& path : paths)
      for (int points = int(random() % 20); points > 0; points--)
        path.push_back({float(random() % 5), float(random() % 5)});
    for (const Path& piece : ConvexPieces(paths, 8)) ASSERT_GT(SignedArea(piece), 0);
    Triangulate(paths);
  }
}

TEST_F(Outlines, TrianglesNameThePointsOfAllPaths) {
  Path hole{{1, 1}, {3, 1}, {3, 3}, {1, 3}};
  std::vector<uint32_t> triangles = Triangulate({square, hole});
  Path all = square;
  all.insert(all.end(), hole.begin(), hole.end());
  float area = 0;
  for (size_t i = 0; i < triangles.size(); i += 3)
    area += SignedArea({all.at(triangles[i]), all.at(triangles[i + 1]), all.at(triangles[i + 2])});
  EXPECT_FLOAT_EQ(area, 12);
}

TEST_F(Outlines, CuttingLeavesPartsAndHoles) {
  Paths halves = Difference({square}, {{{1.5f, -1}, {2.5f, -1}, {2.5f, 5}, {1.5f, 5}}});
  EXPECT_EQ(halves.size(), 2u);
  EXPECT_FLOAT_EQ(Area(halves), 12);

  Paths ring = Difference({square}, {{{1, 1}, {3, 1}, {3, 3}, {1, 3}}});
  ASSERT_EQ(ring.size(), 2u);
  EXPECT_FLOAT_EQ(SignedArea(ring[0]), 16);
  EXPECT_FLOAT_EQ(SignedArea(ring[1]), -4) << "holes turn the other way";

  EXPECT_TRUE(Difference({square}, {{{-1, -1}, {5, -1}, {5, 5}, {-1, 5}}}).empty());
  EXPECT_THROW(Difference({{{0, 0}, {NAN, 0}, {1, 1}}}, {}), std::invalid_argument);
}

}  // namespace
}  // namespace Engine
