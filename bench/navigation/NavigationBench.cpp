// Finds paths between 1,000 pairs of places on a mesh of 5,000 triangles. Other benchmarks measure parts of
// this. DetourBench.cpp does the same with another library.
#include <benchmark/benchmark.h>

#include "core/Logging.h"
#include "navigation/NavMeshManager.h"
#include "tests/collision/AllocationCount.h"
#include "tests/navigation/Meshes.h"
#include "tests/navigation/Queries.h"

namespace navigation {
namespace {

const Mesh& LoadTown() {
  static const Mesh town = [] {
    Lockstep::Logging::Logger::LogSeverityLevel = 0;
    Mesh mesh = MakeTown();
    NavMeshManager::DoInit(mesh.ToText());
    return mesh;
  }();
  return town;
}

void FindPath(benchmark::State& state) {
  LoadTown();
  const auto queries = MakeQueries(1000);
  int64_t points = 0;
  const auto run = [&] {
    for (const auto& [from, to] : queries) points += NavMeshManager::FindPath(from, to)->getSize();
  };
  run();
  const uint64_t before = Lockstep::Collision::CountAllocations();
  for (auto _ : state) run();
  state.counters["allocations"] = static_cast<double>(Lockstep::Collision::CountAllocations() - before);
  state.counters["points"] = static_cast<double>(points) / static_cast<double>(state.iterations() + 1);
  state.SetItemsProcessed(state.iterations() * 1000);
}
BENCHMARK(FindPath)->Name("Navigation/FindPath")->Unit(benchmark::kMicrosecond);

// Finds the triangle at a place on the mesh, or the triangle nearest to a place outside the mesh.
void Locate(benchmark::State& state, bool onMesh) {
  LoadTown();
  LVector3 found;
  LFloat distance;
  std::vector<LVector3> places;
  for (const auto& [place, other] : MakeQueries(1000)) {
    NavMeshManager::GetClosetNode(place, found, distance);
    if ((distance == LFloat::zero) == onMesh) places.push_back(place);
  }
  size_t next = 0;
  for (auto _ : state) {
    benchmark::DoNotOptimize(NavMeshManager::GetClosetNode(places[next], found, distance));
    next = (next + 1) % places.size();
  }
}
BENCHMARK_CAPTURE(Locate, OnMesh, true)->Name("Navigation/Locate");
BENCHMARK_CAPTURE(Locate, BesideMesh, false)->Name("Navigation/LocateNearest");

void Load(benchmark::State& state) {
  const std::string text = LoadTown().ToText();
  for (auto _ : state) TriangleNavMesh mesh(text);
}
BENCHMARK(Load)->Name("Navigation/Load")->Unit(benchmark::kMillisecond);

// In a natural landscape hardly two edges are on one line, so that there are more lines to compare.
void LoadLandscape(benchmark::State& state) {
  Mesh mesh = MakeFloor({73, 73});
  uint32_t draw = 1;
  for (auto& vertex : mesh.vertices) {
    for (const size_t axis : {0, 2}) vertex[axis] += (draw = draw * 1664525 + 1013904223) >> 19;
  }
  const std::string text = mesh.ToText();
  for (auto _ : state) TriangleNavMesh landscape(text);
}
BENCHMARK(LoadLandscape)->Name("Navigation/LoadLandscape")->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace navigation
