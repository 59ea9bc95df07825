// Measures one tick of the collision world: CollisionPass/<colliders>/<moving colliders>. The density is
// always the same. CollisionPassPlain compares each collider with all others, and shows what the world's own
// search saves.
#include <benchmark/benchmark.h>

#include "tests/collision/Colliders.h"
#include "tests/collision/PlainCollisionSystem.h"

namespace {

using namespace Lockstep::Collision;

// A world with `registered` colliders. `moved` of them go to and fro, the others stand still.
template <class System>
class Battle {
 public:
  Battle(int64_t registered, int64_t moved) {
    engine::Registry::Add<VTColliderProxy>();
    Draws draws(1);
    // Half the length of the world's sides, so that there is one collider on 25 square metres.
    const double reach = std::sqrt(static_cast<double>(registered) * 25) / 2;
    for (int64_t i = 0; i < registered; ++i) {
      const LVector3 place = draws.Point(reach);
      const bool moves = i * moved / registered != (i + 1) * moved / registered;
      VTColliderProxy& collider =
          MakeCollider("collider", {place.x, LFloat::zero, place.z}, DrawInfo(draws), !moves);
      system.AddCollider(collider);
      if (moves) walkers_.push_back(collider.VTTransform());
    }
    Tick();
  }

  void Tick() {
    step_ = -step_;
    for (VTTransform* const pose : walkers_) pose->position(pose->position() + step_);
    system.DoUpdate();
  }

  engine::World world;
  System system;

 private:
  std::vector<VTTransform*> walkers_;
  LVector3 step_{F(0.2), LFloat::zero, F(0.1)};
};

template <class System>
void RunPass(benchmark::State& state) {
  Battle<System> battle(state.range(0), state.range(1));
  int64_t contacts = 0;
  battle.system.funcGlobalOnTriggerEvent = [&](VTColliderProxy&, VTColliderProxy&, ECollisionEvent) {
    ++contacts;
  };
  for (auto _ : state) battle.Tick();
  state.counters["contacts"] =
      benchmark::Counter(static_cast<double>(contacts), benchmark::Counter::kAvgIterations);
}

void CollisionPass(benchmark::State& state) {
  RunPass<VTCollisionSystem>(state);
}
void CollisionPassPlain(benchmark::State& state) {
  RunPass<PlainCollisionSystem>(state);
}
BENCHMARK(CollisionPass)->Args({400, 100})->Args({4000, 100});
BENCHMARK(CollisionPassPlain)->Args({400, 100})->Args({4000, 100});

// Casts rays along the ground, each from another place in another direction. Some hit nothing.
template <class System>
void RunRays(benchmark::State& state) {
  const Battle<System> battle(state.range(0), 0);
  Draws draws(2);
  struct Look {
    LVector3 from, to;
  };
  std::vector<Look> looks(256);
  for (Look& look : looks) {
    const LVector3 from = draws.Point(100);
    const LVector3 to = draws.Point(100);
    look = {{from.x, F(0.5), from.z}, LVector3(to.x, LFloat::zero, to.z).normalized()};
  }
  LVector3 p;
  LFloat t;
  int32_t id;
  int64_t hits = 0, rays = 0;
  for (auto _ : state) {
    const Look& look = looks[static_cast<size_t>(rays++) % looks.size()];
    hits += battle.system.Raycast(look.from, look.to, p, t, id, F(50), 0);
  }
  state.counters["hits"] = static_cast<double>(hits) / static_cast<double>(rays);
}
void Raycast(benchmark::State& state) {
  RunRays<VTCollisionSystem>(state);
}
void RaycastPlain(benchmark::State& state) {
  RunRays<PlainCollisionSystem>(state);
}
BENCHMARK(Raycast)->Arg(400)->Arg(4000);
BENCHMARK(RaycastPlain)->Arg(4000);

// Finds the colliders near another one, as walking characters do in each tick.
void QueryRegion(benchmark::State& state) {
  Battle<VTCollisionSystem> battle(state.range(0), 100);
  std::vector<engine::Ref<VTColliderProxy>> near;
  int32_t id = 0;
  for (auto _ : state) {
    near.clear();
    battle.system.QueryRegion(*battle.system.GetCollider(id = (id + 37) % 4000), near);
    benchmark::DoNotOptimize(near.data());
  }
}
BENCHMARK(QueryRegion)->Arg(4000);

}  // namespace
