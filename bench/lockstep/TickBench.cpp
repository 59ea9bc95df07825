// Measures one lockstep tick, from receiving the server's frame to updating the last object, and the memory
// that it allocates.
#include <benchmark/benchmark.h>

#include "core/MessengerEvents.h"
#include "engine/World.h"
#include "lockstep/loop/LockstepManager.h"
#include "tests/collision/AllocationCount.h"

namespace battle {
namespace {

using engine::Json;
using Lockstep::Collision::CountAllocations;

// A fighter that does nothing but count its updates, so that the benchmark shows what the manager
// and the world cost rather than any game logic.
class Dummy : public engine::Component, public BattleObject {
 public:
  static void Describe(engine::TypeBuilder<Dummy>& type) { type.Name("Bench.Dummy").Base<Component>(); }
  void OnFixedUpdate() override { ++steps; }
  int64_t steps = 0;
};

struct Arena : Battle {
  // Makes this battle the current one for as long as it exists. In Tick it is declared after the
  // world, so it is destroyed first and `current` is cleared while the world still exists.
  Arena() { current = this; }
  ~Arena() override { current = nullptr; }
  int32_t GetRealPlayerCount() const override { return 2; }
  bool ApplyInputs(int32_t, std::span<const LockstepInput>) override { return true; }
  void OnFixedUpdate() override {}
  // Appends to `found` and does not clear it. A request for any other list leaves it as it was.
  void GetObjects(BattleList list, std::vector<BattleObjectRef>& found) const override {
    if (list != BattleList::Fighters) return;
    for (Dummy* fighter : fighters) found.emplace_back(*fighter);
  }
  std::vector<Dummy*> fighters;
};

struct Line : ReplicatorConnection {
  int32_t GetClientGuid() const override { return 1; }
  bool SimulatesLag() const override { return false; }
  void Notify(const char*, const Json&) override {}
  void RequestRaw(const char*, const Json&, TimedHandler) override {}
  // Keeps the handler whatever the event is called; a later registration would replace it. Tick
  // calls it directly in place of a network.
  uint32_t RegisterNetEventRaw(const char*, Handler handler) override {
    push = std::move(handler);
    return 1;
  }
  void UnregisterNetEvent(const char*, uint32_t) override {}
  Handler push;
};

// A frame in which six players have each pressed a key. It is already parsed.
Json MakeFrame() {
  Json players = Json::Array();
  for (int32_t player = 0; player < 6; ++player) {
    const Json key = Json::Object({{"key", 1}, {"state", 1}, {"dirX", 5}, {"dirZ", 6}, {"storageValue", 0}});
    players.Elements().Add(Json::Object({{"playerID", player}, {"inputs", Json::Array({key})}}));
  }
  return Json::Object({{"frameID", 0}, {"playerInputs", players}});
}

void Tick(benchmark::State& state) {
  engine::World world;
  Arena arena;
  engine::Registry::Add<Dummy>();
  engine::Registry::Add<LockstepManager>();
  for (int i = 0; i < 30; ++i) arena.fighters.push_back(&world.CreateObject("f").AddComponent<Dummy>());
  auto& manager = world.CreateObject("Lockstep").AddComponent<LockstepManager>();
  const auto line = std::make_shared<Line>();
  manager.InitLockstep();
  manager.SetReplicator(line);
  // Needs the replicator from the line before, and must come before the first run, because `push`
  // holds no handler until one is registered.
  manager.RegisterFrameReceiver();
  core::Messenger::Broadcast(MessengerEvents::ON_STAGE_START);

  Json frame = MakeFrame();
  int32_t number = 0;
  const auto run = [&] {
    // Each run sends the next number, starting at 0, in the same Json object. MakeFrame's own
    // frameID is never sent.
    frame.Members().Set("frameID", number++);
    line->push(frame);
    world.Frame(0.05);
  };
  // These runs come before the first count, so what they and the setup allocate is left out of the
  // result.
  for (int i = 0; i < 100; ++i) run();
  const uint64_t before = CountAllocations();
  for (auto _ : state) run();
  state.counters["allocations"] = benchmark::Counter(static_cast<double>(CountAllocations() - before),
                                                     benchmark::Counter::kAvgIterations);
  // After 100 early and 1,000 measured runs, for example, both must be 1,100. Otherwise the time
  // would belong to ticks in which frames were left waiting.
  if (manager.frameID != number) state.SkipWithError("frames were not run");
}
BENCHMARK(Tick)->Name("Lockstep/Tick");

}  // namespace
}  // namespace battle
