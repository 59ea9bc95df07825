// The time for updating the bars and names over fighters in a frame, without drawing them.
#include <benchmark/benchmark.h>

#include "bench/interface/HeadsPage.h"
#include "tests/collision/AllocationCount.h"

namespace interface {
namespace {

// 40 fighters on a field, with their bars and names.
class Heads {
 public:
  // This camera shows only layer 0, while the widgets are on layer 1 with a camera of their own.
  Heads() {
    auto& camera = world.CreateObject("scene").AddComponent<engine::Camera>();
    camera.settings.cullingMask = {engine::LayerMask::Bit(0)};
    camera.GetTransform().SetPosition({0, 0, -40});
    for (int32_t i = 0; i < 40; ++i) {
      engine::Transform& fighter = world.CreateObject("fighter").GetTransform();
      // Eight columns and five rows, 4 apart and centred on the origin: fighter 0 is at (-14, -8)
      // and fighter 39 at (14, 8).
      fighter.SetPosition({static_cast<float>(i % 8) * 4 - 14, static_cast<float>(i / 8) * 4 - 8, 0});
      fighters.push_back(&fighter);
      infos.push_back(&page.Add(fighter));
    }
    // Runs almost a second of game time, 60 * 0.016, so work done only at the start stays out of
    // the results.
    for (int32_t i = 0; i < 60; ++i) Frame();
  }

  // The world goes first, so the panels are refreshed with what it changed in this frame.
  void Frame() {
    world.Frame(0.016);
    engine::ui::Panel::RefreshAll();
  }

  engine::World world;
  HeadsPage page{world};
  std::vector<engine::Transform*> fighters;
  std::vector<CharacterHeadInfo*> infos;
};

void Rest(benchmark::State& state) {
  Heads heads;
  // Read after the setup, so only the allocations of the measured frames are counted.
  const uint64_t before = Lockstep::Collision::CountAllocations();
  for (auto _ : state) heads.Frame();
  state.counters["allocations"] = static_cast<double>(Lockstep::Collision::CountAllocations() - before) /
                                  static_cast<double>(state.iterations());
}
BENCHMARK(Rest)->Name("Hud/Rest")->Unit(benchmark::kMicrosecond);

// In each frame, all fighters move and ten are hit.
void Update(benchmark::State& state) {
  Heads heads;
  int32_t frame = 0;
  for (auto _ : state) {
    ++frame;
    // Goes right for 100 frames and back for 100, so the fighters stay within about 2 units of
    // their places.
    const float step = frame % 200 < 100 ? 0.02f : -0.02f;
    for (engine::Transform* const fighter : heads.fighters) fighter->Translate({step, 0, 0});
    // Frame 1 hits fighters 10 to 19 and frame 4 hits 0 to 9, so each is hit in every fourth
    // frame.
    for (size_t i = 0; i < 10; ++i)
      heads.infos[(static_cast<size_t>(frame) * 10 + i) % heads.infos.size()]->SetHP(frame % 400, 400,
                                                                                     *heads.page.player);
    heads.Frame();
  }
}
BENCHMARK(Update)->Name("Hud/Update")->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace interface
