// Tick/20: a whole simulation tick, and the memory that it allocates. 20 objects walk, dash, rest and meet
// among 80 crates. Objects/20: only the part of the tick in which these objects are updated.
#include <benchmark/benchmark.h>

#include "digest/Arena.h"
#include "tests/collision/AllocationCount.h"

namespace {

template <class Step>
void Run(benchmark::State& state, Step step) {
  UtilEx::intSeed = 8;
  digest::Arena arena(static_cast<int32_t>(state.range(0)), 80);
  // Run until all containers have reached their final size and allocate nothing more.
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
