// One frame's work for what hangs over heads, without its drawing.
#include <benchmark/benchmark.h>

#include "battle/data/GameLayer.h"
#include "battle/fighters/Types.h"
#include "engine/Instantiate.h"
#include "engine/ObjectFile.h"
#include "engine/base/Files.h"
#include "engine/stage/StageTypes.h"
#include "engine/ui/Panel.h"
#include "engine/ui/Root.h"
#include "engine/ui/Types.h"
#include "interface/Types.h"
#include "interface/followers/UIFollowTarget.h"
#include "interface/heads/CharacterHeadInfo.h"
#include "tests/collision/AllocationCount.h"

namespace {

using engine::SceneObject;

// 40 fighters on a field, each with the sample's bars and name.
class Heads final : engine::Assets {
 public:
  static constexpr int32_t kHeads = 40;

  Heads() {
    engine::RegisterStageTypes();
    engine::ui::RegisterTypes();
    battle::RegisterFighterTypes();
    interface::RegisterTypes();
    engine::Layers::SetNames({battle::GameLayer::Name::Default, "UI"});
    texture_.width = texture_.height = 64;
    auto& atlas = Make<engine::Atlas>();
    atlas.texture = &texture_;
    atlas.sprites = {{"Plain", {2, 37, 6, 6}, {}, {}}, {"Disc", {36, 1, 20, 20}, {}, {}}};
    Make<engine::Font>().file = &file_;
    MakeCamera("scene", 0).GetTransform().SetPosition({0, 0, -40});
    SceneObject& root = world.CreateObject("root");
    root.AddComponent<engine::ui::Root>();
    auto& page = MakeCamera("page", 1);
    page.GetTransform().SetParent(&root.GetTransform(), false);
    page.settings.orthographic = true;
    page.settings.orthographicSize = 1;
    page.settings.nearClipPlane = -10;
    SceneObject& panel = world.CreateObject("panel", &root.GetTransform());
    panel.AddComponent<engine::ui::Panel>();
    player = &world.CreateBlank("player").AddComponent<battle::Player>();
    const std::string path = "sample/interface/PlayerHead.json";
    const SceneObject& original = engine::ReadTemplate(engine::ReadFile(path), path, *this);
    for (int32_t i = 0; i < kHeads; ++i) {
      SceneObject& fighter = world.CreateObject("fighter");
      fighter.GetTransform().SetPosition(
          {static_cast<float>(i % 8) * 4 - 14, static_cast<float>(i / 8) * 4 - 8, 0});
      SceneObject& widget = engine::Instantiate(original, &panel.GetTransform());
      auto& follower = widget.AddComponent<UIFollowTarget>();
      follower.target = &fighter.GetTransform();
      follower.disableIfInvisible = false;
      fighters.push_back(&fighter.GetTransform());
      infos.push_back(widget.GetComponent<CharacterHeadInfo>());
      infos.back()->SetName("Player " + std::to_string(i));
      infos.back()->SetHP(400, 400, *player);
    }
    for (int32_t i = 0; i < 60; ++i) Frame();
  }
  ~Heads() override { engine::Layers::SetNames({}); }

  void Frame() {
    world.Frame(0.016);
    engine::ui::Panel::RefreshAll();
  }

  engine::World world;
  std::vector<engine::Transform*> fighters;
  std::vector<CharacterHeadInfo*> infos;
  battle::Player* player;

 private:
  engine::Camera& MakeCamera(const char* name, int32_t layer) {
    auto& camera = world.CreateObject(name).AddComponent<engine::Camera>();
    camera.settings.cullingMask = {engine::LayerMask::Bit(layer)};
    return camera;
  }
  template <class T>
  T& Make() {
    return static_cast<T&>(*assets_.emplace_back(engine::TypeOf<T>().Create()));
  }
  engine::Object* Find(std::string_view, const engine::Type& wanted) override {
    const auto found =
        std::ranges::find_if(assets_, [&](const auto& asset) { return asset->GetType().Is(wanted); });
    return found == assets_.end() ? nullptr : found->get();
  }
  std::string NameOf(const engine::Object&) const override { return {}; }

  engine::Texture texture_;
  engine::TextAsset file_{"Letters", engine::ReadFile("sample/Resources/Letters.ttf")};
  std::vector<std::unique_ptr<engine::Object>> assets_;
};

void Rest(benchmark::State& state) {
  Heads heads;
  const uint64_t before = Lockstep::Collision::CountAllocations();
  for (auto _ : state) heads.Frame();
  state.counters["allocations"] = static_cast<double>(Lockstep::Collision::CountAllocations() - before) /
                                  static_cast<double>(state.iterations());
}
BENCHMARK(Rest)->Name("Hud/Rest")->Unit(benchmark::kMicrosecond);

// All of them run, and ten are hit.
void Update(benchmark::State& state) {
  Heads heads;
  int32_t frame = 0;
  for (auto _ : state) {
    ++frame;
    const float step = frame % 200 < 100 ? 0.02f : -0.02f;
    for (engine::Transform* const fighter : heads.fighters) fighter->Translate({step, 0, 0});
    for (size_t i = 0; i < 10; ++i)
      heads.infos[(static_cast<size_t>(frame) * 10 + i) % heads.infos.size()]->SetHP(frame % 400, 400,
                                                                                     *heads.player);
    heads.Frame();
  }
}
BENCHMARK(Update)->Name("Hud/Update")->Unit(benchmark::kMicrosecond);

}  // namespace
