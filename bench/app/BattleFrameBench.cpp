// Draws frames of a battle with its display, with this machine's OpenGL. On most test machines that is a
// software renderer.
#include <GLES3/gl3.h>
#include <benchmark/benchmark.h>

#include "bench/engine/draw/BattleScene.h"
#include "bench/interface/HeadsPage.h"
#include "engine/scene/rendering/RenderHooks.h"
#include "engine/ui/Picture.h"
#include "interface/hud/combat/CombatTextStack.h"

namespace {

using engine::Camera;
using engine::Component;
using engine::Material;
using engine::RenderTexture;
using engine::draw::BattleScene;
using interface::CombatTextStack;
using interface::HeadsPage;

// Stands for the effects on the camera's picture: copies the whole picture twice.
class PostEffect final : public Component, public engine::CameraFilter {
 public:
  static void Describe(engine::TypeBuilder<PostEffect>& type) {
    type.Name("Bench.PostEffect").Base<Component>().Base<engine::CameraFilter>();
  }
  // The picture goes from `source` through `material` into a temporary texture, and from there to
  // `target`. The temporary one is given back only after the second copy has read it. Without
  // that, each frame would take another texture.
  void OnRenderImage(RenderTexture& source, RenderTexture* target) override {
    engine::Graphics& graphics = *engine::Graphics::current;
    RenderTexture& graded = graphics.TakeTemporary({source.width, source.height});
    graphics.Copy(&source, &graded, material.Get(), 4);
    graphics.Copy(&graded, target);
    graphics.ReleaseTemporary(graded);
  }
  engine::Ref<Material> material;
};

// The layer of the marks that show fighters on the map.
constexpr int32_t kMapLayer = 2;

// The map in a corner of the page: a camera shows the battle from above.
class Map {
 public:
  // The camera draws into `picture_`, and a `Picture` on the page shows that texture. This object
  // owns the texture and the mesh, while the components get plain pointers to them, so it must
  // exist for as long as frames are drawn.
  Map(BattleScene& scene, HeadsPage& page) : mark_(engine::draw::MakeObject<engine::Mesh>()), scene_(scene) {
    mark_->SetData(engine::draw::MakeBox({1, 1, 1}));
    picture_->width = picture_->height = 256;
    auto& camera = scene.world.CreateObject("MapCamera").AddComponent<Camera>();
    camera.GetTransform().SetPosition({0, 60, 4});
    // Turned by 90 degrees about the x axis, the camera looks straight down from its height of 60.
    camera.GetTransform().SetEulerAngles({90, 0, 0});
    camera.settings.orthographic = true;
    camera.settings.orthographicSize = 19;
    camera.settings.depth = -5;
    camera.settings.clearFlags = Camera::ClearFlags::SolidColor;
    // The camera sees nothing but the marks. Without this mask it would draw the whole battle a
    // second time.
    camera.settings.cullingMask = {engine::LayerMask::Bit(kMapLayer)};
    camera.settings.targetTexture = picture_.get();
    auto& shown = scene.world.CreateObject("Map", &page.panel.GetTransform());
    shown.SetLayer(page.panel.GetLayer());
    shown.GetTransform().SetLocalPosition({520, 250, 0});
    auto& picture = shown.AddComponent<engine::ui::Picture>();
    picture.SetSize(180, 180);
    picture.SetMainTexture(picture_.get());
  }
  // The mark is a child of the fighter and so moves with it. It needs the map's layer, or the
  // map's camera would leave it out.
  void Add(engine::Transform& fighter) {
    engine::SceneObject& object = scene_.world.CreateObject("Mark", &fighter);
    object.SetLayer(kMapLayer);
    auto& renderer = object.AddComponent<engine::MeshRenderer>();
    renderer.sharedMesh = mark_.get();
    renderer.SetMaterial(scene_.ground.get());
  }

 private:
  std::unique_ptr<RenderTexture> picture_ = engine::draw::MakeObject<RenderTexture>();
  std::unique_ptr<engine::Mesh> mark_;
  BattleScene& scene_;
};

// The numbers belong to the page's panel and not to the fighter, so `UIFollowTarget` has to keep
// them at the fighter's place.
CombatTextStack& AddNumbers(HeadsPage& page, engine::Transform& fighter) {
  engine::SceneObject& object =
      engine::Service<engine::World>().CreateObject("Numbers", &page.panel.GetTransform());
  object.SetLayer(page.panel.GetLayer());
  object.AddComponent<interface::UIFollowTarget>().target = &fighter;
  auto& numbers = object.AddComponent<CombatTextStack>();
  numbers.trueTypeFont = page.font;
  numbers.effect = engine::ui::Label::Effect::Outline;
  numbers.randomOffsetToTarget = {0.3f, 0.1f};
  return numbers;
}

// Twelve fighters with bars and names, thirty rising damage numbers and the map.
void Battle(benchmark::State& state) {
  constexpr int32_t kHeads = 12;
  engine::Registry::Add<PostEffect>();
  BattleScene scene;
  const auto post = Material::Make(engine::Shader::Find("Custom/QJ/Camera/NewBloom"));
  post->SetFloat("_Contrast", 1.1f);
  post->SetFloat("_Saturation", 1.1f);
  scene.camera.GetSceneObject().AddComponent<PostEffect>().material = post.get();
  HeadsPage page(scene.world);
  Map map(scene, page);
  std::vector<interface::CharacterHeadInfo*> heads;
  std::vector<CombatTextStack*> numbers;
  for (int32_t i = 0; i < kHeads; ++i) {
    engine::Transform& fighter = scene.world.CreateObject("Fighter").GetTransform();
    // Three rows of four fighters, 3 apart in x and 4 apart in z. Fighter 5 stands at x = 1 * 3 -
    // 5 = -2 and z = 1 * 4 = 4.
    fighter.SetPosition({static_cast<float>(i % 4) * 3 - 5, 2, static_cast<float>(i / 4) * 4});
    heads.push_back(&page.Add(fighter));
    numbers.push_back(&AddNumbers(page, fighter));
    map.Add(fighter);
  }

  // One fighter is hit in every sixth frame. Its damage number is visible for three seconds.
  int32_t frame = 0;
  const auto show = [&] {
    if (frame % 6 == 0) {
      // The hits go round all fighters: frame 42 hits fighter 42 / 6 = 7, shows "-42" and leaves
      // it 358 of 400 points. The same fighter is hit again 72 frames later.
      const auto hit = static_cast<size_t>(frame / 6 % kHeads);
      numbers[hit]->Add(std::to_string(-frame), engine::Color{1, 0.3f, 0.2f, 1}, 0);
      heads[hit]->SetHP(400 - frame % 400, 400, *page.player);
    }
    ++frame;
    // The world's frame comes first, so that the panels are refreshed with the new state of bars
    // and numbers before the painter draws them.
    scene.world.Frame(0.016);
    engine::ui::Panel::RefreshAll();
    scene.painter.DrawFrame();
  };
  // Three seconds are about 188 frames of 0.016 seconds. After 200 frames the first numbers have
  // gone, and as many disappear as are added, so the measured frames all have a similar load.
  for (int32_t i = 0; i < 200; ++i) show();
  for (auto _ : state) {
    show();
    // OpenGL may return before it has drawn anything. Waiting here makes the round include the
    // drawing itself, and the real time is reported because other threads or the graphics
    // processor may do that work.
    glFinish();
  }
  // Reported with the result, so that a run in which the numbers are missing can be told from a
  // fast one.
  size_t shown = 0;
  for (const CombatTextStack* const stack : numbers) shown += stack->GetEntries().size();
  state.counters["numbers"] = static_cast<double>(shown);
}
BENCHMARK(Battle)->Name("Frame/Battle")->Unit(benchmark::kMillisecond)->UseRealTime();

}  // namespace
