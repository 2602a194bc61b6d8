#include "commons/Runtime/Geometry/mesh-outlines.h"

#include <gmock/gmock.h>

namespace Talvero::Commons {
namespace {

using testing::ElementsAre;
using Triangles = std::vector<uint32_t>;

const Path corners{{0, 0}, {1, 0}, {1, 1}, {0, 1}};
const Triangles square{0, 1, 2, 0, 2, 3};

TEST(MeshOutlines, LeaveOutWhatLiesBetweenTriangles) {
  EXPECT_THAT(ExtractAllContours2D(square), ElementsAre(Contour{0, 1, 2, 3}));
  EXPECT_THAT(ExtractAllContours2D(Triangles{0, 1, 2, 3, 2, 0}), ElementsAre(Contour{0, 1, 2, 3})) << "turned over";
  EXPECT_THAT(ExtractAllContours2D(Triangles{}), ElementsAre());

  // A frame: four corners outside, four inside.
  const Triangles frame{0, 1, 4, 1, 5, 4, 1, 2, 5, 2, 6, 5, 2, 3, 6, 3, 7, 6, 3, 0, 7, 0, 4, 7};
  EXPECT_THAT(ExtractAllContours2D(frame), ElementsAre(Contour{0, 1, 2, 3}, Contour{5, 4, 7, 6}));
}

TEST(MeshOutlines, AreAChainOfEdges) {
  const std::vector<Edge> boundary = FindBoundary(GetEdges(square));
  EXPECT_THAT(boundary, ElementsAre(Edge{0, 1}, Edge{1, 2}, Edge{2, 3}, Edge{3, 0}));
  const std::vector<Edge> mixed{boundary[0], boundary[2], boundary[1], boundary[3]};
  EXPECT_EQ(SortEdges(mixed), boundary);
  EXPECT_EQ(GetPolygon(boundary, corners), corners);
}

TEST(MeshOutlines, TrianglesMergeWhileTheyAreConvex) {
  EXPECT_THAT(MergeTrianglesIntoConvexPolygons(corners, square), ElementsAre(Contour{0, 1, 2, 3}));
  const Path arrow{{0, 0}, {2, 1}, {0.5f, 1}, {0, 2}};
  EXPECT_THAT(MergeTrianglesIntoConvexPolygons(arrow, Triangles{0, 1, 2, 2, 1, 3}),
              ElementsAre(Contour{0, 1, 2}, Contour{2, 1, 3}));
}

}  // namespace
}  // namespace Talvero::Commons
