/*
 * Times one broadcast with two arguments to four listeners, which add the first argument to a
 * shared sum.
 */
#include <benchmark/benchmark.h>

#include "core/Messenger.h"

namespace core {
namespace {

void Broadcast(benchmark::State& state) {
  int64_t sum = 0;
  constexpr Message<int, float> onBench{"OnBench"};
  for (int i = 0; i < 4; ++i)
    Messenger::AddListener(onBench, Callback<int, float>([&](int a, float) { sum += a; }));
  for (auto _ : state) Messenger::Broadcast(onBench, 1, 2.0f);
  benchmark::DoNotOptimize(sum);
  // The listeners hold a reference to the local `sum`, so they must not outlive this call.
  Messenger::Cleanup();
}
BENCHMARK(Broadcast)->Name("Messenger/Broadcast");

}  // namespace
}  // namespace core
