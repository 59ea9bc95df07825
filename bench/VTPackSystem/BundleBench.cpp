// How much time loading adds to copying a template. Each round creates and destroys one copy of a template
// with 50 objects.
#include <benchmark/benchmark.h>

#include "VTPackSystem/ResourceManager.h"
#include "VTPackSystem/Types.h"
#include "engine/Folders.h"
#include "engine/Instantiate.h"
#include "engine/Service.h"
#include "engine/base/Files.h"
#include "engine/base/Log.h"
#include "tests/support/TestFolder.h"

namespace VTPackSystem {
namespace {

using engine::SceneObject;

class Part : public engine::Component {
 public:
  // The JSON that `Setup` writes refers to this type as "Bench.Part" and to its fields by their
  // names, so a renamed type or field must be renamed in that text too.
  static void Describe(engine::TypeBuilder<Part>& type) {
    type.Name("Bench.Part").Base<Component>();
    type.Fields<&Part::speed, &Part::label, &Part::target>();
  }
  float speed = 1;
  std::string label;
  engine::Ref<Part> target;
};

class Setup {
 public:
  Setup() {
    // Only errors are logged while a benchmark runs, so that writing messages doesn't count as
    // loading time. The destructor sets the level to `Info`.
    engine::Log::SetFilter(engine::LogLevel::Error);
    RegisterTypes();
    engine::Registry::Add<Part>();
    std::string children;
    for (int i = 1; i < 50; ++i) {
      // Braces mark the placeholders, so the JSON's own braces are passed as arguments {1} and
      // {3}. For i = 2 the result starts with a comma and an object named "part2", whose speed is
      // 2. The 49 children and their parent make 50 objects.
      children += engine::Format(
          R"({0}{1}"name": "part{2}", "components": [{1}"type": "Bench.Part", "fields": {1}"speed": {2},
          "label": "a part", "target": "part1"{3}{3}]{3})",
          i > 1 ? "," : "", "{", i, "}");
    }
    const BundleAsset asset{engine::ContentKind::Template, "Hero",
                            "{\"name\": \"Hero\", \"children\": [" + children + "]}"};
    folders.shippedAssets = folder.path;
    path = folders.shippedAssets / "android/hero.ab";
    engine::WriteFile(path, MakeBundle({&asset, 1}));
  }
  ~Setup() { engine::Log::SetFilter(engine::LogLevel::Info); }
  void CopyOnce(const SceneObject& original) {
    world.DestroyNow(engine::Instantiate(original));
    world.Frame(0);
  }

  // The order of these members matters: `replace` is built from `folders`, and `world` comes last
  // so that it is destroyed first, while the folder and its service still exist.
  const TestFolder folder;
  engine::Folders folders;
  const engine::ServiceStandIn<engine::Folders> replace{folders};
  std::filesystem::path path;
  engine::World world;
};

// The baseline for the others: the bundle is opened and read before the loop, so a round contains
// nothing but the copy.
void Plain(benchmark::State& state) {
  Setup setup;
  BundleAssets assets;
  const auto bundle = AssetBundle::Open(setup.path);
  assets.Add(bundle);
  const auto* hero = dynamic_cast<SceneObject*>(assets.LoadMainAsset(*bundle));
  for (auto _ : state) setup.CopyOnce(*hero);
}
BENCHMARK(Plain)->Name("Bundle/PlainCopy");

// Opens the bundle in each round. The template stays in memory.
void Reopened(benchmark::State& state) {
  Setup setup;
  BundleAssets assets;
  for (auto _ : state) {
    const auto bundle = AssetBundle::Open(setup.path);
    assets.Add(bundle);
    setup.CopyOnce(dynamic_cast<SceneObject&>(*assets.LoadMainAsset(*bundle)));
  }
}
BENCHMARK(Reopened)->Name("Bundle/OpenAndCopy");

// Each round has its own `BundleAssets` and destroys the template at its end, so the next round
// can't reuse what this one has loaded.
void FirstTime(benchmark::State& state) {
  Setup setup;
  for (auto _ : state) {
    BundleAssets assets;
    const auto bundle = AssetBundle::Open(setup.path);
    assets.Add(bundle);
    auto& hero = dynamic_cast<SceneObject&>(*assets.LoadMainAsset(*bundle));
    setup.CopyOnce(hero);
    setup.world.DestroyNow(hero);
  }
}
BENCHMARK(FirstTime)->Name("Bundle/OpenReadAndCopy");

// Uses `ResourceManager`, as the game does, for a template that is already loaded.
void Known(benchmark::State& state) {
  Setup setup;
  auto& manager = setup.world.CreateObject("GameManager").AddComponent<ResourceManager>();
  bool loaded = false;
  // The callback may run in a later frame and writes to `loaded`, so frames must run until it has
  // done so. Only then does the measurement start.
  manager.LoadCharacter("Hero", [&](SceneObject*) { loaded = true; });
  while (!loaded) setup.world.Frame(0);
  for (auto _ : state) manager.LoadCharacter("Hero", [&](SceneObject* hero) { setup.CopyOnce(*hero); });
}
BENCHMARK(Known)->Name("Bundle/LoadKnownAndCopy");

}  // namespace
}  // namespace VTPackSystem
