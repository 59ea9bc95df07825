/*
 * Builds a page of nested widgets once, then times refreshing the panels after a few labels change
 * or after the whole panel moves. Page owns the world, the atlas and the font, and exposes its
 * panel and labels for the benchmarks to alter. Each round makes its changes first and then calls
 * Panel::RefreshAll, which does the work to be measured.
 */
#include <benchmark/benchmark.h>

#include "engine/World.h"
#include "engine/base/Files.h"
#include "engine/ui/Label.h"
#include "engine/ui/Panel.h"
#include "engine/ui/Root.h"
#include "engine/ui/Sprite.h"
#include "engine/ui/Types.h"

namespace engine::ui {
namespace {

// A page with a list. Each row has a frame, an icon and two texts.
class Page {
 public:
  explicit Page(int32_t widgets) {
    RegisterTypes();
    texture_.width = texture_.height = 1024;
    atlas_.texture = &texture_;
    atlas_.sprites = {{"frame", {0, 0, 60, 60}, {8, 8, 8, 8}, {}}, {"icon", {60, 0, 40, 40}, {}, {}}};
    font_.file = &file_;
    SceneObject& root = world.CreateObject("root");
    root.AddComponent<Root>();
    panel = &world.CreateObject("panel", &root.GetTransform()).AddComponent<Panel>();
    // A row has four widgets, so 1,000 widgets give 250 rows.
    for (int32_t i = 0; i < widgets / 4; ++i) {
      Sprite& frame = AddSprite("frame", panel->GetTransform(), 0);
      frame.SetKind(Image::Kind::Sliced);
      // Rows go down in steps of 60: row 3 is at y = -180. The icon and texts are children of the
      // frame and move with it.
      frame.GetTransform().SetLocalPosition({0, static_cast<float>(i) * -60, 0});
      AddSprite("icon", frame.GetTransform(), 1);
      // Only the names are kept, one for each row. The second text of a row isn't in `labels`.
      labels.push_back(&AddLabel("Player " + std::to_string(i), frame.GetTransform()));
      AddLabel("等级 " + std::to_string(i % 60), frame.GetTransform());
    }
  }

  World world;
  Panel* panel;
  std::vector<Label*> labels;

 private:
  Sprite& AddSprite(const char* name, Transform& parent, int32_t depth) {
    auto& sprite = world.CreateObject(name, &parent).AddComponent<Sprite>();
    sprite.SetAtlas(&atlas_);
    sprite.SetSpriteName(name);
    sprite.SetDepth(depth);
    return sprite;
  }
  Label& AddLabel(std::string text, Transform& parent) {
    auto& label = world.CreateObject("label", &parent).AddComponent<Label>();
    label.SetFont(&font_);
    label.SetSize(200, 24);
    label.SetDepth(2);
    label.SetText(std::move(text));
    return label;
  }
  Texture texture_;
  Atlas atlas_;
  TextAsset file_{"Letters", ReadFile("sample/Resources/Letters.ttf")};
  Font font_;
};

// Changes ten widgets in each frame: the text of five, the position of the others. Measures the preparation
// of the page, without drawing it.
void Change(benchmark::State& state) {
  Page page(static_cast<int32_t>(state.range(0)));
  // Does the first refresh outside the loop, so preparing the new page isn't counted.
  Panel::RefreshAll();
  int32_t frame = 0;
  for (auto _ : state) {
    ++frame;
    for (size_t i = 0; i < 5; ++i) {
      // The five labels move on in each frame: with 250 labels, frame 1 changes 5 to 9, and frame
      // 50 is back at 0 to 4.
      Label& label = *page.labels[(static_cast<size_t>(frame) * 5 + i) % page.labels.size()];
      label.SetText("Player " + std::to_string(frame % 1000));
      // Takes labels 0, 7, 14, 21 and 28, so the page needs at least 29 rows, or 116 widgets.
      Transform& moved = page.labels[i * 7]->GetTransform();
      moved.SetLocalPosition({static_cast<float>(frame % 100), 0, 0});
    }
    Panel::RefreshAll();
  }
}
BENCHMARK(Change)->Name("Interface/Page")->Arg(1000)->Unit(benchmark::kMicrosecond);

// Scrolls the list by moving its panel.
void Scroll(benchmark::State& state) {
  Page page(static_cast<int32_t>(state.range(0)));
  page.panel->SetClipping(true);
  float y = 0;
  for (auto _ : state) {
    y += 1;
    page.panel->GetTransform().SetLocalPosition({0, y, 0});
    // The offset cancels the movement of the panel: after three rounds the panel is at y = 3 and
    // the offset is -3.
    page.panel->SetClipOffset({0, -y});
    Panel::RefreshAll();
  }
}
BENCHMARK(Scroll)->Name("Interface/Scroll")->Arg(1000)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace engine::ui
