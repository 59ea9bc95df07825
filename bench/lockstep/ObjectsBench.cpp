// Tick/20: a whole tick of 20 simulated objects that walk, dash, rest and meet among 80 crates, so 100
// colliders, with the memory it takes. Objects/20: the objects' own steps of it.
#include <benchmark/benchmark.h>

#include "digest/Arena.h"
#include "tests/collision/AllocationCount.h"

namespace {

template <class Step>
void Run(benchmark::State& state, Step step) {
  UtilEx::intSeed = 8;
  digest::Arena arena(static_cast<int32_t>(state.range(0)), 80);
  // Until every list has found its size.
  for (int i = 0; i < 2000; ++i) arena.Tick();
  const uint64_t before = Lockstep::Collision::CountAllocations();
  for (auto _ : state) step(arena);
  state.counters["allocations"] =
      benchmark::Counter(static_cast<double>(Lockstep::Collision::CountAllocations() - before),
                         benchmark::Counter::kAvgIterations);
}

void Tick(benchmark::State& state) {
  Run(state, [](digest::Arena& arena) { arena.Tick(); });
}
BENCHMARK(Tick)->Arg(20);

void Objects(benchmark::State& state) {
  Run(state, [](digest::Arena& arena) {
    for (digest::ArenaFighter* fighter : arena.GetFighters()) fighter->OnFixedUpdate();
  });
}
BENCHMARK(Objects)->Arg(20);

}  // namespace
