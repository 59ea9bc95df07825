/*
 * Times two ways of reaching components: reading a field through a stored pointer, and searching
 * an object for a component by its base class. Each benchmark fills its own World before the timed
 * loop, so creating objects isn't counted.
 */
#include <benchmark/benchmark.h>

#include "engine/World.h"

namespace engine {
namespace {

class Counter : public Component {
 public:
  static void Describe(TypeBuilder<Counter>& type) { type.Name("Bench.Counter").Base<Component>(); }
  int32_t value = 1;
};
class Special : public Counter {
 public:
  static void Describe(TypeBuilder<Special>& type) { type.Name("Bench.Special").Base<Counter>(); }
};

constexpr size_t kObjects = 1024;

// Reads the same components through plain pointers and through `Ref`.
template <class Pointer>
void Read(benchmark::State& state) {
  Registry::Add<Special>();
  World world;
  std::vector<Pointer> pointers;
  for (size_t i = 0; i < kObjects; ++i)
    pointers.emplace_back(&world.CreateObject("o").AddComponent<Counter>());
  for (auto _ : state) {
    int32_t sum = 0;
    for (const Pointer& pointer : pointers) {
      if (pointer) sum += pointer->value;
      // Inside the loop, this makes the compiler produce the sum after each component, so it can't
      // merge the reads.
      benchmark::DoNotOptimize(sum);
    }
  }
  state.SetItemsProcessed(state.iterations() * static_cast<int64_t>(kObjects));
}
BENCHMARK(Read<Counter*>)->Name("Pointer/Read");
BENCHMARK(Read<Ref<Counter>>)->Name("Ref/Read");

void FindByBase(benchmark::State& state) {
  Registry::Add<Special>();
  World world;
  SceneObject& object = world.CreateObject("o");
  object.AddComponent<Special>();
  // Only a `Special` was added, so a search for `Counter` has to match through the base type.
  for (auto _ : state) benchmark::DoNotOptimize(object.GetComponent<Counter>());
}
BENCHMARK(FindByBase)->Name("Components/FindByBase");

}  // namespace
}  // namespace engine
