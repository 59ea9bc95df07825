// Ways between 1,000 pairs of places on a mesh of 5,000 triangles, and what finding them is made of.
// DetourBench.cpp does the same with another library.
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

void Locate(benchmark::State& state) {
  LoadTown();
  const auto queries = MakeQueries(1000);
  size_t next = 0;
  for (auto _ : state) {
    LVector3 place;
    LFloat distance;
    benchmark::DoNotOptimize(NavMeshManager::GetClosetNode(queries[next].first, place, distance));
    next = (next + 1) % queries.size();
  }
}
BENCHMARK(Locate)->Name("Navigation/Locate");

void Load(benchmark::State& state) {
  const std::string text = LoadTown().ToText();
  for (auto _ : state) TriangleNavMesh mesh(text);
}
BENCHMARK(Load)->Name("Navigation/Load")->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace navigation
