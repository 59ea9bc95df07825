#include <benchmark/benchmark.h>

#include "engine/World.h"

namespace engine {
namespace {

class Actor : public Component {
 public:
  static void Describe(TypeBuilder<Actor>& type) { type.Name("Bench.Actor").Base<Component>(); }
};

template <class Wait>
Routine WaitForEver() {
  while (true) co_await Wait();
}

Routine Sleep() {
  co_await Seconds(1e9);
}

// Measures one frame with the given number of routines. Either all of them continue in each frame, or all of
// them sleep.
void Frame(benchmark::State& state, Routine (*make)()) {
  World world;
  Registry::Add<Actor>();
  Actor& actor = world.CreateObject("actor").AddComponent<Actor>();
  for (int64_t i = 0; i < state.range(0); ++i) actor.StartRoutine(make());
  for (auto _ : state) world.Frame(0.001);
  state.SetItemsProcessed(state.iterations() * state.range(0));
}
BENCHMARK_CAPTURE(Frame, stepped, WaitForEver<NextFrame>)->Arg(1000);
BENCHMARK_CAPTURE(Frame, asleep, Sleep)->Arg(1000);

}  // namespace
}  // namespace engine
