// Measures one tick of the 2D collision world: PlanePass/<colliders>/<moving colliders>. The density is
// always the same.
#include <benchmark/benchmark.h>

#include "tests/collision/2d/Values2D.h"

namespace {

using namespace Lockstep::Collision2D;

void PlanePass(benchmark::State& state) {
  Draws draws(1);
  // Half the side of a square with 25 units of area for each collider: 400 colliders give
  // sqrt(10000) / 2 = 50. The world is 10 units wider than that square.
  const double reach = std::sqrt(static_cast<double>(state.range(0)) * 25) / 2;
  CollisionSystem world;
  world.worldSize = F(reach * 2 + 10);
  world.DoStart({{}, {0}});
  std::vector<std::shared_ptr<ColliderProxy>> movers;
  for (int64_t i = 0; i < state.range(0); ++i) {
    // The first colliders are the moving ones. Their places are drawn at random like the others,
    // so they are spread over the whole area.
    const bool moves = i < state.range(1);
    const auto place = draws.Point(reach);
    const auto proxy = MakeCircle(1.5, {place.x, place.z}, moves ? 1 : 0, !moves);
    world.AddCollider(proxy);
    if (moves) movers.push_back(proxy);
  }
  int64_t contacts = 0;
  world.funcGlobalOnTriggerEvent = [&](ColliderProxy&, ColliderProxy&, ECollisionEvent) { ++contacts; };
  LVector2 step = P(0.2, 0.1);
  for (auto _ : state) {
    // The step changes its sign in each round, so each mover goes back and forth between two
    // places and the density stays the same.
    step = -step;
    for (const auto& mover : movers) mover->pos(mover->pos() + step);
    world.DoUpdate();
  }
  state.counters["contacts"] =
      benchmark::Counter(static_cast<double>(contacts), benchmark::Counter::kAvgIterations);
}
BENCHMARK(PlanePass)->Args({400, 100})->Args({4000, 100});

}  // namespace
