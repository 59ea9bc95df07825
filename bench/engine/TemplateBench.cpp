#include <benchmark/benchmark.h>

#include "engine/Instantiate.h"
#include "engine/World.h"

namespace engine {
namespace {

class Part : public Component {
 public:
  static void Describe(TypeBuilder<Part>& type) {
    type.Name("Bench.Part").Base<Component>();
    type.Fields<&Part::speed, &Part::offset, &Part::life, &Part::label, &Part::target, &Part::values>();
  }
  void OnCreated() override { ++life; }
  void OnFrame() override { ++life; }
  float speed = 1;
  Vector3 offset;
  int32_t life = 3;
  std::string label = "part";
  Ref<Part> target;
  std::vector<int32_t> values{1, 2, 3};
};

// Makes a template of 50 objects in three levels. Each has three components, which refer to each other.
SceneObject& MakeTemplate(World& world) {
  constexpr int kObjects = 50;
  SceneObject& root = world.CreateBlank("template");
  std::vector<SceneObject*> objects{&root};
  Part* last = nullptr;
  while (objects.size() < kObjects) {
    Transform& parent = objects[objects.size() / 8]->GetTransform();
    objects.push_back(&world.CreateBlank("part", &parent));
  }
  for (SceneObject* object : objects) {
    for (int i = 0; i < 3; ++i) {
      Part& part = object->AddComponent<Part>();
      part.target = last;
      last = &part;
    }
  }
  return root;
}

// Creates and destroys one copy of the template in each round.
void InstantiateTree(benchmark::State& state) {
  Registry::Add<Part>();
  World world;
  const SceneObject& original = MakeTemplate(world);
  for (auto _ : state) {
    world.DestroyNow(Instantiate(original, {1, 2, 3}, {}));
    world.Frame(0);
  }
  state.SetItemsProcessed(state.iterations() * 50);
}
BENCHMARK(InstantiateTree)->Name("Template/Instantiate");

}  // namespace
}  // namespace engine
