/*
 * Fills a page with targets in 40 columns and 25 rows, then times picking at a point that moves
 * right by 1 in each round and wraps at 1280.
 */
#include <benchmark/benchmark.h>

#include "tests/engine/ui/Page.h"

namespace engine::ui {
namespace {

// Finds the widget under a finger among 1,000 widgets.
void Pick(benchmark::State& state) {
  Page page;
  for (int32_t i = 0; i < 1000; ++i) {
    const Vector2 place{static_cast<float>(i % 40) * 30 - 600, static_cast<float>(i / 40) * 28 - 340};
    page.MakeTarget("target", place, {28, 26}, i % 7);
  }
  page.Step();
  int32_t x = 0;
  for (auto _ : state)
    benchmark::DoNotOptimize(PointerCamera::PickAny({static_cast<float>(++x % 1280), 300}));
}
BENCHMARK(Pick)->Name("Interface/Pick")->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace engine::ui
