/*
 * Operates buttons, toggles, bars, text fields, draggable items and tween players with a simulated
 * finger and keyboard, and checks what they report and show. A test puts controls on the page,
 * feeds it touches, text or keys, and lets frames pass with Step, in which the controls take up
 * input and play their colour changes and tweens. Places are pixels from the middle of the screen,
 * which is (640, 360) in screen coordinates. Many tests also copy, hide or disable a control
 * halfway, because it must then still know its own colour, size and state.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/Instantiate.h"
#include "engine/base/Files.h"
#include "engine/ui/Sprite.h"
#include "engine/ui/input/Button.h"
#include "engine/ui/input/DragDropItem.h"
#include "engine/ui/input/InputField.h"
#include "engine/ui/input/Slider.h"
#include "engine/ui/input/Toggle.h"
#include "engine/ui/layout/ScrollDrag.h"
#include "engine/ui/tween/TweenPlayer.h"
#include "engine/ui/tween/Tweens.h"
#include "tests/engine/ui/Page.h"

namespace engine::ui {
namespace {

using testing::ElementsAre;

class ControlsTest : public testing::Test, protected Page {
 protected:
  // Puts a target that the finger can hit on the page and adds the control to the same object, so
  // the control finds its widget there. The object owns the control, and the reference is good as
  // long as the object exists.
  template <class T>
  T& Make(std::string name, Vector2 place, Vector2 size = {100, 100}) {
    return MakeTarget(std::move(name), place, size).GetSceneObject().template AddComponent<T>();
  }
};

TEST_F(ControlsTest, AButtonClicksAndShowsItsState) {
  auto& button = Make<Button>("a", {});
  const Widget& widget = *button.GetComponent<Widget>();
  int32_t clicks = 0;
  button.onClick.Add([&] { ++clicks; });
  Down({0, 0});
  // Two frames of a second each give the change of colour time to begin and to end. The same holds
  // after the finger is lifted.
  Step(1);
  Step(1);
  EXPECT_EQ(widget.GetColor(), button.pressed);
  Up({0, 0});
  Step(1);
  Step(1);
  EXPECT_EQ(clicks, 1);
  EXPECT_EQ(widget.GetColor(), Color());
  // The first call goes to another object by the name of its method. The second has no target and
  // is passed over without disturbing the first.
  button.calls = {{&MakeTarget("b", {300, 0}, {10, 10}).GetSceneObject(), "OnDragStart"}, {{}, "OnClick"}};
  Hearer::Taken();
  button.OnClick();
  EXPECT_THAT(Hearer::Taken(), ElementsAre("b.start"));
  // The direct OnClick above may have counted too, so the count is set anew before the tap on the
  // disabled button, which must leave it alone.
  clicks = 1;
  button.SetUsable(false);
  EXPECT_EQ(widget.GetColor(), button.disabledColor);
  Tap({0, 0});
  button.SetUsable(true);
  EXPECT_EQ(widget.GetColor(), Color());
  EXPECT_EQ(clicks, 1);
}

TEST_F(ControlsTest, AButtonKeepsTheColourThatAScriptGivesIt) {
  const Color red{1, 0, 0, 1}, blue{0, 0, 1, 1};
  auto& button = Make<Button>("a", {});
  Widget& widget = *button.GetComponent<Widget>();
  // Waits three seconds after the tap, so that the colour is read when the button has finished
  // fading back.
  const auto tapped = [&] {
    Tap({0, 0});
    for (int i = 0; i < 3; ++i) Step(1);
    return widget.GetColor();
  };
  tapped();
  widget.SetColor(red);
  EXPECT_EQ(tapped(), red);
  button.SetUsable(false);
  // The disabled shade is multiplied with the widget's own colour and doesn't replace it. The
  // button has to remember the red, because it can't be read off the widget while the shade is on
  // it.
  EXPECT_EQ(widget.GetColor(), red * button.disabledColor);
  // The copy is made while the shade is on. It has to take the remembered red along, or it would
  // hold the shade for its own colour.
  auto& copy = *Instantiate(button.GetSceneObject(), &panel.GetTransform()).GetComponent<Button>();
  copy.SetUsable(true);
  EXPECT_EQ(copy.GetComponent<Widget>()->GetColor(), red);
  copy.GetSceneObject().SetActive(false);
  widget.SetColor(blue);
  button.SetUsable(true);
  EXPECT_EQ(widget.GetColor(), blue);
  button.SetUsable(false);
  // Only the alpha is changed here, while the rest of the colour is still the disabled shade. The
  // button keeps the new alpha and puts back its own blue for the rest.
  widget.SetAlpha(0.5f);
  button.SetUsable(true);
  EXPECT_EQ(widget.GetColor(), Color(0, 0, 1, 0.5f)) << "not the shade of the disabled button";
  // The click comes while the button still fades back from its pressed colour.
  button.onClick.Add([&] { widget.SetColor(red); });
  EXPECT_EQ(tapped(), red);
  // This handler runs after the one that sets red. It sets blue and disables the button within the
  // click, so blue has to be remembered as the own colour although the fade from the pressed
  // colour isn't over.
  button.onClick.Add([&] {
    widget.SetColor(blue);
    button.SetUsable(false);
  });
  tapped();
  button.SetUsable(true);
  EXPECT_EQ(widget.GetColor(), blue);
}

// The fade lasts 0.4 seconds, which are 8 frames of 0.05. A tap after 2 frames finds the button at
// a low alpha. If the button took that for its own colour and went back to it, it would stay
// nearly invisible. The cases release the finger before the fade ends, after it, and in the same
// frame as the touch.
TEST_F(ControlsTest, AButtonTappedWhileItFadesInStaysVisible) {
  struct Case {
    int32_t framesBefore, framesHeld;
    bool pageFades;
  };
  for (const Case& one :
       {Case{2, 1, false}, Case{2, 8, false}, Case{6, 3, false}, Case{2, 8, true}, Case{7, 0, true}}) {
    SCOPED_TRACE(one.framesBefore * 10 + one.framesHeld);
    const auto steps = [&](int32_t count) {
      for (int32_t i = 0; i < count; ++i) Step(0.05);
    };
    Panel& page = MakePanel("page", panel.GetSceneObject());
    if (one.pageFades) {
      auto& fade = page.GetSceneObject().AddComponent<TweenAlpha>();
      fade.from = 0.5f;
    }
    Area& area = MakeTarget("a", {}, {100, 100}, 0, &page);
    area.SetAlpha(0);
    auto& fade = area.GetSceneObject().AddComponent<TweenAlpha>();
    fade.from = 0;
    fade.duration = 0.4f;
    area.GetSceneObject().AddComponent<Button>();
    steps(one.framesBefore);
    Down({0, 0});
    steps(one.framesHeld);
    Up({0, 0});
    steps(20);
    EXPECT_EQ(area.GetAlpha(), 1);
    // The next case builds a page with the same name at the same place, so this one must be gone
    // at once and not take its touches.
    world.DestroyNow(page.GetSceneObject());
  }
}

TEST_F(ControlsTest, AToggleThatIsItsOwnMarkIsSwitchedOnAgain) {
  Area& group = MakeArea("group", {}, {10, 10});
  Area& area = MakeTarget("own", {}, {100, 100}, 0, &group);
  auto& toggle = area.GetSceneObject().AddComponent<Toggle>();
  // The toggle hides its mark while it is off, and here the mark is the very area that is touched.
  // It must stay touchable all the same, or it could never be switched on again.
  toggle.activeSprite = &area;
  Area& page = MakeTarget("page", {400, 0}, {100, 100});
  Make<Toggle>("tab", {200, 0}).activeSprite = &page;
  Step();
  for (const bool on : {true, false, true, false}) {
    Tap({0, 0});
    EXPECT_EQ(toggle.IsOn(), on);
  }
  // The mark of the other toggle lies at x = 640 + 400. It is a separate object, so it can't be
  // touched while it is hidden.
  EXPECT_FALSE(PointerCamera::PickAny({1040, 360})) << "a mark on another object";
  group.SetAlpha(0);
  EXPECT_FALSE(PointerCamera::PickAny({640, 360})) << "hidden with what stands above";
}

TEST_F(ControlsTest, OneToggleOfAGroupIsOn) {
  std::vector<std::string> changes;
  std::vector<Toggle*> toggles;
  for (int32_t i = 0; i < 2; ++i) {
    auto& toggle = Make<Toggle>("t" + std::to_string(i), {static_cast<float>(i) * 200, 0});
    toggle.group = 3;
    toggle.startsActive = i == 0;
    toggle.onChange.Add([&] {
      Toggle& current = *Toggle::GetCurrent();
      changes.push_back(current.GetSceneObject().GetName() + (current.IsOn() ? "+" : "-"));
    });
    toggles.push_back(&toggle);
  }
  Step();
  // Each toggle reports its state once at the start, also the one that is off.
  EXPECT_THAT(std::exchange(changes, {}), ElementsAre("t0+", "t1-"));
  Tap({200, 0});
  EXPECT_THAT(std::exchange(changes, {}), ElementsAre("t0-", "t1+"));
  // A tap on the toggle that is on changes nothing. A report from it would still be in the list
  // that is compared at the end.
  Tap({200, 0});
  EXPECT_EQ(Toggle::GetActive(3), toggles[1]);
  // The current toggle is set only while a change is being reported.
  EXPECT_EQ(Toggle::GetCurrent(), nullptr);
  toggles[1]->optionCanBeNone = true;
  Tap({200, 0});
  EXPECT_THAT(std::exchange(changes, {}), ElementsAre("t1-"));
}

TEST_F(ControlsTest, TheLastChosenToggleOfAGroupStaysOn) {
  const auto make = [&](std::string name) -> Toggle& {
    auto& toggle = Make<Toggle>(std::move(name), {});
    toggle.group = 3;
    return toggle;
  };
  Toggle& a = make("a");
  Toggle& b = make("b");
  a.startsActive = true;
  // Scripts choose before the first frame.
  b.SetOn(true);
  Step();
  EXPECT_TRUE(b.IsOn() && !a.IsOn());
  // Hidden, it doesn't hear of the other.
  b.GetSceneObject().SetActive(false);
  a.SetOn(true);
  // On its return the hidden toggle finds that another of its group was chosen meanwhile, and
  // gives way.
  b.GetSceneObject().SetActive(true);
  EXPECT_TRUE(a.IsOn() && !b.IsOn());
  // Whoever is switched off chooses again.
  a.onChange.Add([&] {
    if (!a.IsOn()) a.SetOn(true);
  });
  b.SetOn(true);
  EXPECT_TRUE(a.IsOn() && !b.IsOn());
  // A list that is made anew chooses while the old one is about to go.
  world.Destroy(a.GetSceneObject());
  Toggle& c = make("c");
  c.SetOn(true);
  EXPECT_EQ(Toggle::GetActive(3), &c);
}

TEST_F(ControlsTest, ASliderIsSetByAFinger) {
  auto& slider = Make<Slider>("bar", {100, 0}, {200, 20});
  Area& fill = MakeArea("fill", {0, 0}, {200, 20});
  slider.foreground = &fill;
  std::vector<float> values;
  slider.onChange.Add([&](ProgressBar* bar) { values.push_back(bar->GetValue()); });
  Down({50, 0});
  Move({100, 0});
  Move({900, 0});
  Up({900, 0});
  // The bar reaches from x = 0 to 200, so 50 gives 0.25, 100 gives 0.5, and 900 is held at 1.
  // Lifting the finger at the same place reports nothing more.
  EXPECT_THAT(values, ElementsAre(testing::FloatEq(0.25f), testing::FloatEq(0.5f), 1));
  slider.numberOfSteps = 5;
  slider.SetValue(0.3f);
  // Five steps are the values 0, 0.25, 0.5, 0.75 and 1, and 0.3 is nearest to 0.25. The foreground
  // gets that part of its full width of 200, which is 50.
  EXPECT_EQ(slider.GetValue(), 0.25f);
  EXPECT_EQ(fill.GetWidth(), 50);
  slider.SetValue(std::numeric_limits<float>::quiet_NaN());
  EXPECT_EQ(slider.GetValue(), 0);
  slider.numberOfSteps = 0;
  Down({50, 0});
  Move({60, 0});
  EXPECT_THAT(slider.GetValue(), testing::FloatEq(0.3f)) << "follows the first pixels";
  Up({60, 0});
}

TEST_F(ControlsTest, ABarCoversThePartOfItsPictureWhereItsValueGrows) {
  using enum ProgressBar::FillDirection;
  struct Case {
    ProgressBar::FillDirection direction;
    Rect covered;  // in pixels from the picture's bottom left
    Vector2 tile;  // the place in the texture of the first covered pixel, for tiles of 40 x 40 pixels
  };
  Texture texture;
  texture.width = texture.height = 40;
  Atlas atlas;
  atlas.texture = &texture;
  atlas.sprites = {{"box", {0, 0, 40, 40}, {4, 4, 4, 4}, {}}};
  auto& picture = MakeArea("fill", {}, {}).GetSceneObject().AddComponent<Sprite>();
  picture.SetAtlas(&atlas);
  picture.SetSpriteName("box");
  picture.SetSize(200, 100);
  picture.SetEnabled(false);  // as some templates of empty bars have it
  // A quarter of 200 x 100 is covered. From the right it begins at x = 150, which is 3.75 tiles of
  // 40 pixels, so the texture begins at 0.75. From the top it begins at y = 75, which is 1.875
  // tiles, so it begins at 0.875. The tiles thus stay where they are in the full picture.
  for (const Case& one : {Case{LeftToRight, {0, 0, 50, 100}, {0, 0}},
                          {RightToLeft, {150, 0, 50, 100}, {0.75f, 0}},
                          {BottomToTop, {0, 0, 200, 25}, {0, 0}},
                          {TopToBottom, {0, 75, 200, 25}, {0, 0.875f}}}) {
    auto& bar = Make<ProgressBar>("bar", {});
    bar.foreground = &picture;
    bar.fillDirection = one.direction;
    for (const auto kind : {Image::Kind::Simple, Image::Kind::Sliced, Image::Kind::Tiled}) {
      SCOPED_TRACE(static_cast<int>(one.direction) * 10 + static_cast<int>(kind));
      picture.SetKind(kind);
      std::vector<QuadBatch::Corner> corners;
      bar.SetValue(0);
      picture.Fill(corners);
      EXPECT_TRUE(corners.empty());
      bar.SetValue(0.25f);
      picture.Fill(corners);
      EXPECT_TRUE(picture.IsEnabled());
      ASSERT_FALSE(corners.empty());
      Vector3 low = corners[0].position, high = low;
      for (const auto& corner : corners) {
        low = {std::min(low.x, corner.position.x), std::min(low.y, corner.position.y), 0};
        high = {std::max(high.x, corner.position.x), std::max(high.y, corner.position.y), 0};
      }
      // Corners are measured from the middle of the picture, so half its size is added to count
      // from the bottom left.
      EXPECT_EQ((Rect{low.x + 100, low.y + 50, high.x - low.x, high.y - low.y}), one.covered);
      if (kind == Image::Kind::Tiled) {
        EXPECT_EQ(corners[0].uv, one.tile);
      }
      // The bar cuts the picture and doesn't resize it, unlike a foreground that is a mere area.
      EXPECT_EQ(picture.GetWidth(), 200);
      EXPECT_EQ(picture.GetHeight(), 100);
    }
  }
}

TEST_F(ControlsTest, ANewBarLeavesItsHiddenPictureHidden) {
  auto& bar = Make<ProgressBar>("bar", {});
  auto& picture = MakeArea("fill", {}, {}, 0, &bar).GetSceneObject().AddComponent<Sprite>();
  bar.foreground = &picture;
  picture.SetEnabled(false);
  // The picture is a child of the bar, so the copy has a picture of its own. Copying must not
  // apply the value to it, as that would show what the template hides.
  auto& copy = *Instantiate(bar.GetSceneObject(), &panel.GetTransform()).GetComponent<ProgressBar>();
  EXPECT_FALSE(copy.foreground->IsEnabled());
  copy.SetValue(0);
  copy.SetValue(0.5f);
  EXPECT_TRUE(copy.foreground->IsEnabled());
}

TEST_F(ControlsTest, ACopyOfAnEmptyBarIsFilledBeforeItIsShown) {
  auto& bar = Make<ProgressBar>("bar", {});
  bar.foreground = &MakeArea("fill", {}, {}, 0, &bar).GetSceneObject().AddComponent<Sprite>();
  bar.SetValue(0);
  bar.GetSceneObject().SetActive(false);
  auto& copy = *Instantiate(bar.GetSceneObject(), &panel.GetTransform()).GetComponent<ProgressBar>();
  copy.SetValue(0.5f);
  copy.GetSceneObject().SetActive(true);
  EXPECT_TRUE(copy.foreground->IsEnabled());
}

TEST_F(ControlsTest, CopiesOfWhatIsInUseAreWhole) {
  auto& bar = Make<Slider>("bar", {100, 0}, {200, 20});
  bar.foreground = &MakeArea("fill", {0, 0}, {200, 20}, 0, &bar);
  bar.SetValue(0);
  auto& copiedBar = *Instantiate(bar.GetSceneObject(), &panel.GetTransform()).GetComponent<Slider>();
  copiedBar.SetValue(0.5f);
  // The original has narrowed its foreground for the value 0. The copy still has to know the full
  // width of 200, half of which is 100.
  EXPECT_EQ(copiedBar.foreground->GetWidth(), 100);

  auto& button = Make<Button>("button", {});
  button.SetUsable(false);
  SceneObject& copiedButton = Instantiate(button.GetSceneObject(), &panel.GetTransform());
  copiedButton.GetComponent<Button>()->SetUsable(true);
  EXPECT_EQ(copiedButton.GetComponent<Widget>()->GetColor(), Color());
}

TEST_F(ControlsTest, AFieldTakesWhatIsTyped) {
  auto& field = Make<InputField>("field", {});
  Label& label = world.CreateObject("text", &field.GetTransform()).AddComponent<Label>();
  field.label = &label;
  field.characterLimit = 5;
  field.SetDefaultText("[b]name[/b]");
  int32_t changes = 0;
  field.onChange.Add([&] { ++changes; });
  const auto type = [&](std::string_view text, std::initializer_list<Key> keys = {}) {
    input.ReportText(text);
    Step();
    for (const Key key : keys) {
      input.ReportKey(key, true);
      Step();
      input.ReportKey(key, false);
      Step();
    }
    return label.GetText();
  };
  EXPECT_EQ(type("x"), "[b]name[/b]");
  Tap({0, 0});
  EXPECT_TRUE(input.wantsText);
  // The line break is dropped and the limit of 5 characters cuts off zz, which leaves a中[b]. Three
  // steps to the left put the caret before the bracket. The brackets are shown as typed, since
  // markup is off during typing.
  EXPECT_EQ(type("a中\n[b]zz", {Key::Left, Key::Left, Key::Left}), "a中|[b]");
  EXPECT_FALSE(label.HasMarkup());
  EXPECT_EQ(type("", {Key::Backspace, Key::Delete}), "a|b]");
  // The typed text counts as one change and the two deletions as one each. Moving the caret counts
  // as none.
  EXPECT_EQ(changes, 3);
  // A key that is held goes on.
  input.ReportKey(Key::Backspace, true);
  Step();
  EXPECT_EQ(field.GetValue(), "b]");
  // The caret stands at the start by now, so the held Backspace finds nothing to delete. Delete
  // takes the b when it is pressed and the bracket once it has been held for 0.4 seconds.
  input.ReportKey(Key::Delete, true);
  Step();
  Step(0.41);
  EXPECT_EQ(field.GetValue(), "");

  field.inputType = InputField::InputType::Password;
  // There is one star for each character, not for each byte: é has two bytes in UTF-8.
  EXPECT_EQ(type("é1"), "**|");
  Tap({500, 0});
  EXPECT_FALSE(input.wantsText);
  EXPECT_EQ(label.GetText(), "**");
}

TEST_F(ControlsTest, AFieldWhoseKeyboardIsHiddenIsDeselected) {
  auto& field = Make<InputField>("field", {});
  Tap({0, 0});
  EXPECT_TRUE(field.IsSelected());
  input.wantsText = false;
  Step();
  EXPECT_FALSE(field.IsSelected());
  Tap({0, 0});
  EXPECT_TRUE(field.IsSelected() && input.wantsText);
}

TEST_F(ControlsTest, AFieldKeepsWhatIsTypedInTheFrameThatEndsTheTyping) {
  auto& field = Make<InputField>("field", {});
  auto& other = Make<InputField>("other", {300, 0});
  std::string sent;
  field.onSubmit.Add([&] { sent = field.GetValue(); });
  const std::pair<const char*, std::function<void()>> ends[] = {
      {"the keyboard closes", [&] { input.wantsText = false; }},
      {"the text is sent", [&] { input.ReportKey(Key::Enter, true); }},
      {"another field is touched",
       [&] {
         // This is the middle of the other field, at x = 640 + 300. The text came in the same
         // frame and still belongs to the field that was selected before.
         input.ReportTouch(0, TouchPhase::Began, {940, 360});
       }},
  };
  for (const auto& [name, end] : ends) {
    field.SetValue("");
    Tap({0, 0});
    input.ReportText("a");
    end();
    Step();
    EXPECT_EQ(field.GetValue(), "a") << name;
    EXPECT_EQ(other.GetValue(), "") << name;
  }
  // The handler reads the value when the text is sent, so the typed letter must be in it before
  // Enter is acted on.
  EXPECT_EQ(sent, "a");
}

TEST_F(ControlsTest, AFieldIsTypedInAgainAndShowsItsCaret) {
  auto& field = Make<InputField>("field", {});
  Label& label = world.CreateObject("text", &field.GetTransform()).AddComponent<Label>();
  TextAsset file{"Letters", ReadFile("sample/Resources/Letters.ttf")};
  Font font;
  font.name = "Letters";
  font.file = &file;
  label.SetFont(&font);
  label.SetOverflow(Label::Overflow::ClampContent);
  label.SetSize(120, label.GetFontSize());
  field.label = &label;
  Tap({0, 0});
  field.GetSceneObject().SetActive(false);
  EXPECT_FALSE(input.wantsText);
  field.GetSceneObject().SetActive(true);
  Tap({0, 0});
  EXPECT_TRUE(field.IsSelected());

  const std::string text = "Whoever writes more than there is room for sees its end";
  input.ReportText(text);
  Step();
  // The label is given only as much of the end as fits, with the caret behind it, because it would
  // cut off a longer text at its end. When typing is over it gets the whole text again.
  EXPECT_THAT(label.GetText(), testing::EndsWith("end|"));
  EXPECT_TRUE(label.Shows(label.GetText().size() - 1));
  EXPECT_GT(label.GetText().size(), 4u);
  EXPECT_LT(label.GetText().size(), text.size());
  Tap({500, 0});
  EXPECT_EQ(label.GetText(), text);
}

TEST_F(ControlsTest, ADraggedItemIsSeenAndLeavesItsListAlone) {
  Panel& region = MakePanel("region", panel.GetSceneObject());
  auto& view = region.GetSceneObject().AddComponent<ScrollView>();
  Panel& list = MakePanel("list", panel.GetSceneObject());
  list.SetDepth(9);
  Area& icon = MakeTarget("icon", {}, {100, 100}, 0, &region);
  auto& item = icon.GetSceneObject().AddComponent<DragDropItem>();
  icon.GetSceneObject().AddComponent<ScrollDrag>();
  Down({0, 0});
  Move({60, 0});
  Move({100, 0});
  EXPECT_TRUE(item.IsDragging());
  // The list has the higher depth and would cover the item, so the item is lifted onto a panel
  // above it while it is dragged. That panel is gone one frame after the drop.
  EXPECT_GT(icon.GetPanel()->GetDrawingOrder(), list.GetDrawingOrder());
  EXPECT_EQ(view.GetTransform().GetLocalPosition(), Vector3());
  Up({100, 0});
  EXPECT_EQ(icon.GetPanel(), &region);
  Step();
  EXPECT_EQ(world.Find("Dragged"), nullptr);
}

TEST_F(ControlsTest, AnItemGoesBackAndACopyEnds) {
  auto& item = Make<DragDropItem>("item", {});
  MakeTarget("slot", {300, 0}, {100, 100}, -1);
  Down({10, 0});
  Move({60, 0});
  Move({310, 0});
  // The drag begins at x = 60 and its way is counted from there, so the item has moved by 310 - 60
  // = 250 pixels. One unit of the world is 360 pixels.
  EXPECT_EQ(item.GetTransform().GetPosition(), Vector3(250.0f / 360, 0, 0));
  Up({310, 0});
  EXPECT_EQ(item.GetTransform().GetLocalPosition(), Vector3());
  EXPECT_THAT(Hearer::heard, testing::Contains("slot.drop item"));
  Hearer::Taken();

  item.cloneOnDrag = true;
  Down({10, 0});
  Move({60, 0});
  SceneObject* const copy = world.Find("item(Clone)");
  ASSERT_NE(copy, nullptr);
  Move({310, 0});
  EXPECT_EQ(copy->GetTransform().GetPosition(), Vector3(250.0f / 360, 0, 0));
  EXPECT_EQ(item.GetTransform().GetLocalPosition(), Vector3());
  Up({310, 0});
  EXPECT_EQ(world.Find("item(Clone)"), nullptr);
  EXPECT_THAT(Hearer::heard, testing::Contains("slot.drop item(Clone)"));
  // Switched off under the finger, it leaves nothing behind either.
  Down({10, 0});
  Move({60, 0});
  world.Find("item(Clone)")->SetActive(false);
  Up({60, 0});
  EXPECT_EQ(panel.GetTransform().Find("item(Clone)"), nullptr);
}

TEST_F(ControlsTest, HeldLongEnoughAnItemComesAlong) {
  auto& item = Make<DragDropItem>("item", {});
  item.restriction = DragDropItem::Restriction::PressAndHold;
  Down({0, 0});
  Move({50, 0});
  // The finger moved away before it had rested long enough, so even a long wait at the new place
  // doesn't start a drag.
  Step(2);
  EXPECT_FALSE(item.IsDragging());
  Up({50, 0});
  Down({0, 0});
  Step(1.1);
  EXPECT_TRUE(item.IsDragging());
  Move({50, 0});
  EXPECT_EQ(item.GetTransform().GetPosition(), Vector3(50.0f / 360, 0, 0));
  Up({50, 0});
  EXPECT_FALSE(item.IsDragging());
  EXPECT_EQ(item.GetTransform().GetLocalPosition(), Vector3());
}

TEST_F(ControlsTest, AClickPlaysTweensToAndFro) {
  auto& player = Make<TweenPlayer>("a", {});
  Area& moved = MakeArea("moved", {}, {10, 10});
  auto& tween = moved.GetSceneObject().AddComponent<TweenWidth>();
  // The tween must not run by itself. Each click then plays it the other way, to 20, back to 10
  // and to 20 again.
  tween.SetEnabled(false);
  tween.from = 10;
  tween.to = 20;
  player.target = &moved.GetSceneObject();
  player.playDirection = Tweener::Direction::Toggle;
  for (const int32_t width : {20, 10, 20}) {
    Tap({0, 0});
    Step(2);
    Step(2);
    EXPECT_EQ(moved.GetWidth(), width);
  }
}

}  // namespace
}  // namespace engine::ui
