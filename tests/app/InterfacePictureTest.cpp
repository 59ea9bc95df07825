/*
 * Builds small interface pages in code, draws them once and checks the result as a whole picture
 * or by colours read at chosen points. The fixture sets up a camera and a root at whose scale one
 * unit is one pixel, with the origin in the middle of the screen; its helpers hang panels, sprites
 * and labels below that root. The tests run no world frames, so each refreshes the panels itself
 * after building the page and before drawing.
 */
#include "engine/ui/Label.h"
#include "engine/ui/Panel.h"
#include "engine/ui/Picture.h"
#include "engine/ui/Root.h"
#include "engine/ui/Sprite.h"
#include "engine/ui/Types.h"
#include "engine/ui/input/ProgressBar.h"
#include "interface/hud/sprites/HpBar.h"
#include "tests/app/SampleAssets.h"
#include "tests/engine/draw/Studio.h"

namespace engine {
namespace {

using ui::Label;
using ui::Panel;
using ui::Sprite;
using ui::Widget;

class InterfacePictureTest : public draw::Studio {
 protected:
  InterfacePictureTest() {
    ui::RegisterTypes();
    draw::UseSampleShaders();
    Context().Resize({480, 270});
    screen_.width = 480;
    screen_.height = 270;
    Camera& camera = AddCamera({0.13f, 0.2f, 0.3f, 1});
    camera.settings.orthographic = true;
    camera.settings.orthographicSize = 1;
    auto& root = world.CreateObject("GUI").AddComponent<ui::Root>();
    root.manualHeight = 270;
    root.UpdateScale();
    top_ = &root.GetTransform();
  }
  template <class T>
  T& Add(Transform& parent, Vector3 place, int32_t width, int32_t height, int32_t depth) {
    SceneObject& object = world.CreateObject("widget", &parent);
    object.GetTransform().SetLocalScale({1, 1, 1});
    object.GetTransform().SetLocalPosition(place);
    T& widget = object.AddComponent<T>();
    widget.SetSize(width, height);
    widget.SetDepth(depth);
    return widget;
  }
  Sprite& AddSprite(Transform& parent, const char* name, Vector3 place, int32_t width, int32_t height,
                    int32_t depth) {
    auto& sprite = Add<Sprite>(parent, place, width, height, depth);
    sprite.SetAtlas(static_cast<Atlas*>(assets_.Find("InterfaceAtlas", TypeOf<Atlas>())));
    sprite.SetSpriteName(name);
    return sprite;
  }
  // Depth 5 puts text above the sprites of these tests, which lie at 0 and 1.
  Label& AddLabel(Transform& parent, const char* text, Vector3 place, int32_t width, int32_t height) {
    auto& label = Add<Label>(parent, place, width, height, 5);
    label.SetFont(static_cast<Font*>(assets_.Find("Letters", TypeOf<Font>())));
    label.SetText(text);
    return label;
  }
  Panel& AddPanel(Transform& parent, Vector3 place, int32_t depth) {
    SceneObject& object = world.CreateObject("panel", &parent);
    object.GetTransform().SetLocalScale({1, 1, 1});
    object.GetTransform().SetLocalPosition(place);
    Panel& panel = object.AddComponent<Panel>();
    panel.SetDepth(depth);
    return panel;
  }

  SampleAssets assets_;
  Transform* top_ = nullptr;
};

TEST_F(InterfacePictureTest, APageWithAClippedListMarkupAndChineseText) {
  Transform& page = AddPanel(*top_, {}, 0).GetTransform();
  AddSprite(page, "Box", {-110, 0, 0}, 230, 230, 0).SetKind(ui::Image::Kind::Sliced);

  Panel& list = AddPanel(page, {-110, 0, 0}, 1);
  list.SetClipping(true);
  // The region reaches from -95 to 95 in height, while the rows' centres run from 105 down to
  // -105. The first row spans 86 to 124, so the upper edge cuts it, and the lower edge cuts the
  // last one likewise.
  list.SetBaseClipRegion({0, 0, 210, 190});
  list.SetClipSoftness({4, 20});
  for (int32_t i = 0; i < 6; ++i) {
    const auto y = static_cast<float>(105 - i * 42);
    auto& row = AddSprite(list.GetTransform(), "Box", {0, y, 0}, 200, 38, 0);
    row.SetKind(ui::Image::Kind::Sliced);
    row.SetColor(i % 2 == 0 ? Color{0.2f, 0.35f, 0.55f, 1} : Color{0.55f, 0.3f, 0.2f, 1});
    AddLabel(row.GetTransform(), "[b]Row[/b] 第[FFD060]三[-]行", {0, 0, 0}, 190, 30).SetFontSize(20);
  }

  auto& text = AddLabel(page, "Wrapped, [i]slanted[/i] and [u]underlined[/u]: 中文字符，也会换行。",
                        {115, 60, 0}, 200, 100);
  text.SetOverflow(Label::Overflow::ClampContent);
  text.SetEffect(Label::Effect::Outline);
  auto& title = AddLabel(page, "Gradient", {115, -20, 0}, 200, 40);
  title.SetFontSize(36);
  title.SetGradient(true);
  title.SetGradientTop({1, 1, 0.4f, 1});
  title.SetGradientBottom({1, 0.3f, 0.1f, 1});

  auto& turn = AddSprite(page, "Disc", {60, -85, 0}, 60, 60, 1);
  turn.SetKind(ui::Image::Kind::Filled);
  turn.SetFillAmount(0.7f);
  auto& faded = AddSprite(page, "Box", {150, -85, 0}, 80, 50, 1);
  faded.SetAlpha(0.4f);
  // The text is a child of the faded box, so the picture shows what the box's alpha does to it.
  AddLabel(faded.GetTransform(), "faded", {}, 70, 30);

  Panel::RefreshAll();
  ASSERT_TRUE(painter.DrawFrame());
  ExpectPicture("Page");
}

// Sixteen bars: each direction has a sliced pair above and a tiled pair below, one bar of a pair
// at 0.65 and the other at 0.15.
TEST_F(InterfacePictureTest, BarsOfSlicedAndTiledPicturesInAllDirections) {
  Transform& page = AddPanel(*top_, {}, 0).GetTransform();
  for (int32_t i = 0; i < 4; ++i) {
    const auto direction = static_cast<ui::ProgressBar::FillDirection>(i);
    const bool across = i < 2;
    const int32_t width = across ? 100 : 24, height = across ? 24 : 100;
    for (int32_t k = 0; k < 4; ++k) {
      const bool tiled = k >= 2;
      // Moves the two bars of a pair apart across their length. For i = 0 the sliced pair lies at
      // y 86 and 46; for i = 2 it stands at x 38 and 78.
      const float aside = k % 2 == 0 ? 20 : -20;
      const Vector3 place{static_cast<float>(i * 116 - 174) - (across ? 0 : aside),
                          (tiled ? -66.0f : 66.0f) + (across ? aside : 0), 0};
      // A dark copy at full size lies beneath, so the empty part of the bar can be seen.
      AddSprite(page, "Plain", place, width, height, 0).SetColor({0, 0, 0, 0.5f});
      auto& shown = AddSprite(page, tiled ? "Disc" : "Box", place, width, height, 1);
      shown.SetKind(tiled ? ui::Image::Kind::Tiled : ui::Image::Kind::Sliced);
      shown.SetColor({0.4f, 0.9f, 0.5f, 1});
      auto& bar = shown.GetSceneObject().AddComponent<ui::ProgressBar>();
      bar.foreground = &shown;
      bar.fillDirection = direction;
      bar.SetValue(k % 2 == 0 ? 0.65f : 0.15f);
    }
  }
  Panel::RefreshAll();
  ASSERT_TRUE(painter.DrawFrame());
  ExpectPicture("Bars");
}

TEST_F(InterfacePictureTest, AHealthBarIsAsLongAsHealthAndShield) {
  Registry::Add<interface::HpBar>();
  Transform& page = AddPanel(*top_, {}, 0).GetTransform();
  // One white pixel serves both textures and leaves the colours to hpCol and sheildCol. The bars
  // get a plain pointer, and this owner lives until the test ends.
  const auto white = PixelTexture::Make(1, 1, PixelTexture::Format::Rgba);
  std::ranges::fill(white->ChangePixels(), 255);
  // In the last case health and shield add up to 1.2. Scaled to fit, health takes 0.8 / 1.2, or
  // 5.3 of eight places, so five places are red and three green.
  const struct {
    float health, shield;
    std::string shown;  // at eight places from the left: health, shield or the bar's background
  } cases[] = {
      {0, 0, "________"}, {0.5f, 0, "hhhh____"}, {0.5f, 0.25f, "hhhhss__"}, {0.8f, 0.4f, "hhhhhsss"}};
  float y = 90;
  for (const auto& one : cases) {
    Sprite& sprite = AddSprite(page, "Plain", {0, y, 0}, 400, 30, 0);
    sprite.SetColor(draw::kBlue);
    sprite.GetSceneObject().AddComponent(TypeOf<interface::HpBar>(), [&](Component& made) {
      auto& bar = static_cast<interface::HpBar&>(made);
      bar.shader = "Interface/HealthBar";
      bar.hpTex = bar.sheildTex = white.get();
      bar.hpCol = draw::kRed;
      bar.sheildCol = draw::kGreen;
      bar.hpRate = one.health;
      bar.sheildRate = one.shield;
    });
    y -= 60;
  }
  Panel::RefreshAll();
  ASSERT_TRUE(painter.DrawFrame());
  y = 90;
  for (const auto& one : cases) {
    std::string shown;
    for (int32_t i = 0; i < 8; ++i) {
      // A bar is 400 wide in the middle of 480, so it begins at 40 and each eighth takes 50; 65 is
      // the middle of the first. The bar at y = 90 is read at 225 of 270.
      const Color color = At((65 + 50 * static_cast<float>(i)) / 480, (135 + y) / 270);
      shown += color.r > 0.5f ? 'h' : color.g > 0.5f ? 's' : '_';
    }
    EXPECT_EQ(shown, one.shown);
    y -= 60;
  }
}

}  // namespace
}  // namespace engine
