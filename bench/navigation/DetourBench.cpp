// The same path queries as Navigation/FindPath, on the same mesh, but answered by the library Detour, for
// comparison.
#include <benchmark/benchmark.h>
#include <recastnavigation/DetourNavMesh.h>
#include <recastnavigation/DetourNavMeshBuilder.h>
#include <recastnavigation/DetourNavMeshQuery.h>

#include <algorithm>
#include <map>
#include <memory>

#include "tests/navigation/Meshes.h"
#include "tests/navigation/Queries.h"

namespace navigation {
namespace {

constexpr int kMaxPoints = 1024;

// Lets unique_ptr own both kinds of Detour object. Detour allocates them with its own functions,
// so they must go back through the matching free functions and not through delete.
struct Ending {
  void operator()(dtNavMesh* mesh) const { dtFreeNavMesh(mesh); }
  void operator()(dtNavMeshQuery* query) const { dtFreeNavMeshQuery(query); }
};

// Detour stores corners as multiples of a cell's size. The corners of the town's mesh fit into this
// exactly.
std::unique_ptr<dtNavMesh, Ending> MakeDetourMesh(const Mesh& town) {
  constexpr unsigned short kNone = 0xffff;
  std::vector<unsigned short> corners, polygons;
  for (const auto& [x, y, z] : town.vertices) {
    // A raw value of 20,000 is 2 units, which is the cell size set below as `cs` and `ch`. A
    // corner at 30 units has the raw value 300,000 and is stored as 15; Detour multiplies by 2 to
    // get 30 again. The two numbers must be changed together.
    for (const int64_t raw : {x, y, z}) corners.push_back(static_cast<unsigned short>(raw / 20000));
  }
  // Write each polygon as its corners, followed by the polygon behind each of its edges.
  std::map<std::pair<int32_t, int32_t>, size_t> open;
  for (size_t i = 0; i < town.triangles.size(); i += 3) {
    // Each triangle takes six entries, three corners and then three neighbours, so triangle i / 3
    // begins at 2 * i. Neighbours start as kNone, which is what edges on the border keep.
    for (size_t k = 0; k < 3; ++k) polygons.push_back(static_cast<unsigned short>(town.triangles[i + k]));
    polygons.insert(polygons.end(), 3, kNone);
    for (size_t k = 0; k < 3; ++k) {
      const int32_t from = town.triangles[i + k], to = town.triangles[i + (k + 1) % 3];
      const size_t place = 2 * i + 3 + k;
      // Neighbouring triangles with the same winding run along their common edge in opposite
      // directions, so the search is for the reversed edge. When the second triangle finds it,
      // both sides are filled in. For i = 3 and k = 2, `place` is 11, and 11 / 6 leads back to
      // triangle 1.
      if (const auto other = open.find({to, from}); other != open.end()) {
        polygons[place] = static_cast<unsigned short>(other->second / 6);
        polygons[other->second] = static_cast<unsigned short>(i / 3);
      }
      open[{from, to}] = place;
    }
  }
  const auto count = static_cast<int>(town.triangles.size() / 3);
  // Detour's default filter accepts only polygons that have at least one flag set. With 0 here, no
  // polygon could be walked on.
  std::vector<unsigned short> flags(static_cast<size_t>(count), 1);
  std::vector<unsigned char> areas(static_cast<size_t>(count), 0);

  dtNavMeshCreateParams params{};
  params.verts = corners.data();
  params.vertCount = static_cast<int>(town.vertices.size());
  params.polys = polygons.data();
  params.polyFlags = flags.data();
  params.polyAreas = areas.data();
  params.polyCount = count;
  params.nvp = 3;
  std::ranges::fill(params.bmax, 120.0f);
  params.cs = params.ch = 2;
  params.walkableHeight = 2;
  params.walkableClimb = 1;
  params.buildBvTree = true;
  unsigned char* data = nullptr;
  int size = 0;
  std::unique_ptr<dtNavMesh, Ending> mesh(dtAllocNavMesh());
  if (!dtCreateNavMeshData(&params, &data, &size) ||
      dtStatusFailed(mesh->init(data, size, DT_TILE_FREE_DATA))) {
    mesh.reset();
  }
  return mesh;
}

struct Walker {
  // The query keeps a pointer to the mesh, so the mesh must outlive the walker. The number limits
  // how many nodes a search can use.
  explicit Walker(const dtNavMesh& mesh) { query->init(&mesh, 8192); }

  int FindPath(const LVector3& from, const LVector3& to) {
    // Half the size of the search box: a place may be up to 8 units off the mesh along x and z,
    // and 2 in height.
    constexpr float kReach[] = {8, 2, 8};
    const auto locate = [&](const LVector3& place, float* onMesh) {
      const float at[] = {place.x.ToFloat(), place.y.ToFloat(), place.z.ToFloat()};
      dtPolyRef polygon = 0;
      query->findNearestPoly(at, kReach, &filter, &polygon, onMesh);
      return polygon;
    };
    float start[3], end[3];
    const dtPolyRef first = locate(from, start), last = locate(to, end);
    int length = 0, points = 0;
    query->findPath(first, last, start, end, &filter, route, &length, kMaxPoints);
    // If the goal cannot be reached, Detour returns a route to the polygon nearest to it. Such a
    // partial route does not end in `last` and counts as no path, as does an empty one.
    if (length == 0 || route[length - 1] != last) return 0;
    // Turns the row of polygons into corner points, including start and end, so a clear straight
    // walk gives 2. The flags and polygons of the points are not needed, hence the null pointers.
    query->findStraightPath(start, end, route, length, line, nullptr, nullptr, &points, kMaxPoints);
    return points;
  }

  std::unique_ptr<dtNavMeshQuery, Ending> query{dtAllocNavMeshQuery()};
  dtQueryFilter filter;
  dtPolyRef route[kMaxPoints];
  float line[3 * kMaxPoints];
};

void FindPath(benchmark::State& state) {
  const auto mesh = MakeDetourMesh(MakeTown());
  if (!mesh) return state.SkipWithError("the mesh was refused");
  Walker walker(*mesh);
  const auto queries = MakeQueries(1000);
  int64_t points = 0;
  for (auto _ : state) {
    for (const auto& [from, to] : queries) points += walker.FindPath(from, to);
  }
  // The number of points in one round of queries. It shows whether the paths resemble those of
  // Navigation/FindPath, which reports the same counter.
  state.counters["points"] = static_cast<double>(points) / static_cast<double>(state.iterations());
  state.SetItemsProcessed(state.iterations() * 1000);
}
BENCHMARK(FindPath)->Name("Detour/FindPath")->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace navigation
