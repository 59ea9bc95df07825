/*
 * Runs path searches on meshes generated as text, from a single cell to a town of 5,000 triangles.
 * Small floors have exact expected paths, with cells 2 units wide, while the town is compared with
 * a slow search through its triangles. Further tests feed broken texts to the reader and check
 * what the static manager answers before, between and after its meshes.
 */
#include <gmock/gmock.h>

#include "core/Logging.h"
#include "navigation/NavMeshManager.h"
#include "tests/navigation/Meshes.h"
#include "tests/navigation/Queries.h"
#include "tests/navigation/Values.h"

namespace navigation {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

// Reads the mesh anew for each call, so no search depends on an earlier one. The points are
// returned by value and outlast the claimed path.
std::vector<LVector3> PathOn(const Mesh& mesh, const LVector3& from, const LVector3& to) {
  TriangleNavMesh navigation(mesh.ToText());
  const auto path = TrianglePointPath::Claim();
  navigation.FindPath(from, to, *path);
  return path->getVectors();
}

// Returns "none" for an accepted text. An exception that isn't a std::runtime_error passes through
// and fails the test.
std::string ErrorOf(const std::string& text) {
  try {
    TriangleNavMesh mesh(text);
  } catch (const std::runtime_error& error) {
    return error.what();
  }
  return "none";
}

double Flat(const LVector3& a, const LVector3& b) {
  return std::hypot((a.x - b.x).ToDouble(), (a.z - b.z).ToDouble());
}

}  // namespace

TEST(NavMesh, GoesStraightWhereItCan) {
  const Mesh room = MakeFloor({4, 4});
  // Both places lie in the same triangle, the half of the first cell where z >= x.
  EXPECT_THAT(PathOn(room, V(0.5, 0, 1), V(0.3, 0, 1.2)), ElementsAre(V(0.5, 0, 1), V(0.3, 0, 1.2)));
  EXPECT_THAT(PathOn(room, V(0.5, 0, 1), V(7, 0, 1.5)), ElementsAre(V(0.5, 0, 1), V(7, 0, 1.5)));
  // Even a way without length has a start and an end.
  EXPECT_THAT(PathOn(room, V(1, 0, 1), V(1, 0, 1)), ElementsAre(V(1, 0, 1), V(1, 0, 1)));
}

TEST(NavMesh, TurnsAtCorners) {
  Floor floor{3, 3};
  // The wall covers x from 2 to 4 and z from 0 to 4, so the way bends at its corners (2, 4) and
  // (4, 4). The first of them is raised by 0.3.
  floor.isWall = [](int32_t x, int32_t z) { return x == 1 && z < 2; };
  floor.height = [](int32_t x, int32_t z) { return x == 1 && z == 2 ? 3000 : 0; };
  // All points lie at height 0, whatever the height of the mesh.
  EXPECT_THAT(PathOn(MakeFloor(floor), V(1, 5, 1), V(5, 5, 1)),
              ElementsAre(V(1, 0, 1), V(2, 0, 4), V(4, 0, 4), V(5, 0, 1)));
}

TEST(NavMesh, StartsAndEndsWhereTheMeshIsNearest) {
  const Mesh room = MakeFloor({4, 4});
  EXPECT_THAT(PathOn(room, V(-2, 3, 1), V(10, 0, 1.5)), ElementsAre(V(0, 0, 1), V(8, 0, 1.5)));
  // High triangles are crossed, but nobody starts or ends there.
  Floor hill{1, 5};
  hill.height = [](int32_t, int32_t z) { return z == 2 || z == 3 ? 15000 : 0; };
  const auto path = PathOn(MakeFloor(hill), V(1, 0, 5), V(1, 0, 9));
  ASSERT_EQ(path.size(), 2u);
  // The row from z = 4 to 6 lies wholly at height 1.5. From its middle, the start has to move at
  // least to one of its edges, 1 unit away; 0.9 leaves room for rounding.
  EXPECT_GT(Flat(path[0], V(1, 0, 5)), 0.9);
  EXPECT_EQ(path[1], V(1, 0, 9));
}

TEST(NavMesh, NoWayIsAnEmptyPath) {
  Floor floor{3, 3};
  floor.isWall = [](int32_t x, int32_t) { return x == 1; };
  EXPECT_THAT(PathOn(MakeFloor(floor), V(1, 0, 1), V(5, 0, 1)), IsEmpty());
  // Triangles that share only a corner are no neighbours.
  floor.isWall = [](int32_t x, int32_t z) { return x != z; };
  EXPECT_THAT(PathOn(MakeFloor(floor), V(1, 0, 1), V(3, 0, 3)), IsEmpty());
  EXPECT_THAT(PathOn(Mesh(), V(1, 0, 1), V(3, 0, 3)), IsEmpty());
}

TEST(NavMesh, EqualCornersAreOne) {
  Mesh apart = MakeFloor({2, 2});
  for (int32_t& vertex : apart.triangles) {
    // Gives each triangle corners of its own, so neighbours can only be found by equal positions,
    // not by equal indices.
    apart.vertices.push_back(apart.vertices[static_cast<size_t>(vertex)]);
    vertex = static_cast<int32_t>(apart.vertices.size()) - 1;
  }
  const TriangleGraph graph(NavMeshData::Read(apart.ToText()));
  // The 8 triangles have 24 sides: 8 on the border and 16 that pair up into 8 shared edges. A
  // shared edge counts once, though both triangles list it.
  EXPECT_EQ(graph.GetNumConnectedEdges(), 8);
  EXPECT_EQ(graph.GetNumDisconnectedEdges(), 8);
  for (const Triangle& triangle : graph.GetTriangles()) {
    int32_t previous = -1;
    for (const TriangleEdge& edge : triangle.connections) {
      EXPECT_EQ(edge.fromNode, &triangle);
      // Connections are sorted by the neighbour's index and name no neighbour twice.
      EXPECT_GT(edge.toNode->index, previous);
      previous = edge.toNode->index;
    }
  }
}

// On a large mesh every answer is compared with one found the long way round.
TEST(NavMesh, LocatesLikeASearchThroughAllTriangles) {
  const TriangleGraph graph(NavMeshData::Read(MakeTown().ToText()));
  for (const auto& [place, other] : MakeQueries(500)) {
    LVector3 found;
    LFloat distance;
    const int32_t index = graph.bspTree.GetClosetNode(place, found, distance);
    double least = 1e9;
    for (const Triangle& triangle : graph.GetTriangles()) {
      const auto flat = [](const LVector3& v) { return LVector2(v.x, v.z); };
      const LVector2 nearest =
          Utils::ClosestPointOnTriangle(flat(triangle.a), flat(triangle.b), flat(triangle.c), flat(place));
      // Only the distances are compared, not the triangles, since a place on a shared edge is
      // equally near to several.
      least = std::min(least, Flat(nearest.ToInt3(), place));
    }
    ASSERT_GE(index, 0);
    ASSERT_NEAR(Flat(found, place), least, 0.001);
    // A distance above zero is allowed only where no triangle contains the place.
    ASSERT_TRUE(distance == LFloat::zero || graph.bspTree.GetTriangle(place) < 0);
  }
}

TEST(NavMesh, WaysStayOnTheMeshAndNeverGoBack) {
  TriangleNavMesh mesh(MakeTown().ToText());
  const auto path = TrianglePointPath::Claim();
  int32_t found = 0;
  for (const auto& [from, to] : MakeQueries(300)) {
    // Walls can cut off parts of the town, so some searches may fail. The count at the end makes
    // sure that enough ways were really checked.
    if (!mesh.FindPath(from, to, *path)) continue;
    ++found;
    const auto& points = path->getVectors();
    for (size_t i = 0; i + 1 < points.size(); ++i) {
      // Samples each leg at 21 places, both ends included. A way that cut across a wall would have
      // samples away from their nearest point on the mesh.
      for (int32_t step = 0; step <= 20; ++step) {
        const LVector3 place = LVector3::Lerp(points[i], points[i + 1], F(step / 20.0));
        LVector3 onMesh;
        LFloat distance;
        mesh.GetGraph().bspTree.GetClosetNode(place, onMesh, distance);
        ASSERT_LT(Flat(place, onMesh), 0.01);
      }
    }
  }
  EXPECT_GT(found, 250);
}

TEST(NavMesh, RefusesBrokenTexts) {
  Mesh mesh = MakeFloor({1, 1});
  EXPECT_NE(ErrorOf("{"), "none");
  EXPECT_NE(ErrorOf("[]"), "none");
  EXPECT_THAT(ErrorOf(R"({"pathTriangles": "x"})"), HasSubstr("pathTriangles"));
  // Missing lists count as empty ones, which makes a mesh without triangles.
  EXPECT_EQ(ErrorOf("{}"), "none");

  mesh.triangles.push_back(0);
  EXPECT_THAT(ErrorOf(mesh.ToText()), HasSubstr("7 entries"));
  mesh.triangles.pop_back();
  // One cell has the vertices 0 to 3, so these are the nearest invalid indices on both sides.
  for (const int32_t vertex : {-1, 4}) {
    mesh.triangles[2] = vertex;
    EXPECT_THAT(ErrorOf(mesh.ToText()), HasSubstr("names vertex " + std::to_string(vertex)));
  }

  Lockstep::Logging::Logger::LogSeverityLevel = 0;  // it has no border, which would be told for each
  Floor high{74, 74};                               // where nobody is located, as that takes long to prepare
  high.height = [](int32_t, int32_t) { return 20000; };
  mesh = MakeFloor(high);
  // The floor has 74 * 74 * 6 = 32856 entries, cut here to 10922 whole triangles. This size is
  // still accepted, and one triangle more is refused.
  mesh.triangles.resize(32766);
  EXPECT_EQ(ErrorOf(mesh.ToText()), "none");
  mesh.triangles.insert(mesh.triangles.end(), {0, 1, 2});
  EXPECT_THAT(ErrorOf(mesh.ToText()), HasSubstr("32769 entries"));
  // Thousands of copies of one triangle would all be neighbours.
  for (size_t i = 0; i < 32766; ++i) mesh.triangles[i] = static_cast<int32_t>(i % 3);
  mesh.triangles.resize(32766);
  EXPECT_THAT(ErrorOf(mesh.ToText()), HasSubstr("share an edge"));
  // The level is shared by the whole process. A failed EXPECT doesn't leave the test, so it is set
  // back then too.
  Lockstep::Logging::Logger::LogSeverityLevel = 15;
}

TEST(NavMeshManager, AnswersWithoutAMeshAndKeepsASoundOne) {
  LVector3 place;
  LFloat distance;
  // The manager's state is static, so these checks need a process in which no mesh has been loaded
  // yet.
  EXPECT_EQ(NavMeshManager::FindPath(V(1, 0, 1), V(3, 0, 3))->getSize(), 0);
  EXPECT_EQ(NavMeshManager::GetTriangle(0), nullptr);
  EXPECT_EQ(NavMeshManager::GetClosetNode(V(1, 0, 1), place, distance), -1);

  NavMeshManager::DoInit(MakeFloor({2, 2}).ToText());
  EXPECT_GE(TrianglePointPath::Pool::size(), 32u);
  // A text that can't be read throws and leaves the loaded mesh in use, as the next search shows.
  EXPECT_ANY_THROW(NavMeshManager::DoInit("nothing"));
  const auto path = NavMeshManager::FindPath(V(1, 0, 1), V(3, 0, 3));
  EXPECT_THAT(path->getVectors(), ElementsAre(V(1, 0, 1), V(3, 0, 3)));
  // A held path outlives its mesh.
  NavMeshManager::DoInit("{}");
  EXPECT_EQ(path->end, V(3, 0, 3));
  EXPECT_EQ(NavMeshManager::FindPath(V(1, 0, 1), V(3, 0, 3))->getSize(), 0);
}

}  // namespace navigation
