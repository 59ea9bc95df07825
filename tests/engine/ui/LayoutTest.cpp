/*
 * Checks the containers that place their children, and scrolling lists moved by simulated fingers.
 * The objects stand on a Page, where each touch takes one frame, so the number and order of the
 * touches decide what is scrolled and how fast. Reposition works at once, while RepositionLater
 * and changes of the safe area wait for a step. The layout tests compare rounded positions of
 * children; the scroll tests read how far the list has moved from its own local position.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/ui/AddChild.h"
#include "engine/ui/layout/CenterOnChild.h"
#include "engine/ui/layout/Grid.h"
#include "engine/ui/layout/SafeArea.h"
#include "engine/ui/layout/ScrollDrag.h"
#include "engine/ui/layout/Table.h"
#include "tests/engine/ui/Page.h"

namespace engine::ui {
namespace {

using testing::ElementsAre;
using testing::FloatNear;

class LayoutTest : public testing::Test, protected Page {
 protected:
  // Gives each child as its name and rounded position, such as "a100,0". They come in the order of
  // the hierarchy, which sorting in a layout doesn't change here.
  static std::vector<std::string> Places(const Component& parent) {
    std::vector<std::string> places;
    for (const Transform* child : parent.GetTransform().GetChildren()) {
      const Vector3 place = child->GetLocalPosition();
      places.push_back(child->GetSceneObject().GetName() + ToText(std::round(place.x)) + "," +
                       ToText(std::round(place.y)));
    }
    return places;
  }
};

TEST_F(LayoutTest, AGridPlacesCellsAroundItsPivot) {
  auto& grid = world.CreateObject("grid", &panel.GetTransform()).AddComponent<Grid>();
  for (const char* name : {"c", "a", "d", "b"}) MakeArea(name, {}, {10, 10}, 0, &grid);
  // This is "d". While hidden it gets no cell and keeps its place at 0,0, so b moves up to be
  // third and begins the second line.
  grid.GetTransform().GetChild(2).GetSceneObject().SetActive(false);
  grid.cellWidth = 100;
  grid.cellHeight = 50;
  grid.maxPerLine = 2;
  int32_t done = 0;
  grid.onReposition = [&] { ++done; };
  Step();
  EXPECT_EQ(done, 1);
  EXPECT_THAT(Places(grid), ElementsAre("c0,0", "a100,0", "d0,0", "b0,-50"));

  // In alphabetic order, with two to a column, a and b fill the left column and c and d the right
  // one. The positions span 100 x 50, and half of that is taken off to centre them, so a stands at
  // -50,25.
  grid.sorting = Layout::Sorting::Alphabetic;
  grid.hideInactive = false;
  grid.arrangement = Grid::Arrangement::Vertical;
  grid.pivot = Widget::Pivot::Center;
  // Only asks for a new layout; the count stays at 1 until the next step.
  grid.RepositionLater();
  EXPECT_EQ(done, 1);
  Step();
  EXPECT_EQ(done, 2);
  EXPECT_THAT(Places(grid), ElementsAre("c50,25", "a-50,25", "d50,-25", "b-50,-25"));
}

TEST_F(LayoutTest, ATemplateBecomesAChildInItsParentsPlace) {
  SceneObject& prefab = MakeArea("row", {50, 50}, {10, 10}).GetSceneObject();
  // Scale and place of the template are set so that the child's come out as defaults only if they
  // are reset.
  prefab.GetTransform().SetLocalScale({2, 2, 2});
  top.SetLayer(5);
  const SceneObject& child = AddChild(top.GetTransform(), prefab);
  EXPECT_EQ(child.GetTransform().GetParent(), &top.GetTransform());
  EXPECT_EQ(child.GetLayer(), 5);
  EXPECT_EQ(child.GetTransform().GetLocalPosition(), Vector3());
  EXPECT_EQ(child.GetTransform().GetLocalScale(), Vector3::One());
}

TEST_F(LayoutTest, ATableIsAsWideAsItsContents) {
  auto& table = world.CreateObject("table", &panel.GetTransform()).AddComponent<Table>();
  MakeArea("a", {7, 7}, {20, 40}, 0, &table);
  MakeArea("b", {}, {60, 20}, 0, &table).SetPivot(Widget::Pivot::TopLeft);
  MakeArea("c", {}, {40, 10}, 0, &table);
  // An object without a widget has no size but still takes a cell, and stands at the cell's padded
  // corner.
  world.CreateObject("empty", &table.GetTransform());
  table.columns = 2;
  table.padding = {5, 1};
  table.Reposition();
  // The columns are 40 + 2 * 5 = 50 and 60 + 2 * 5 = 70 wide, the rows 42 and 12 high. So a,
  // pivoted at its middle, is at 5 + 10 and -(1 + 20), and b, pivoted at its top left, at 50 + 5
  // and -1.
  EXPECT_THAT(Places(table), ElementsAre("a15,-21", "b55,-1", "c25,-48", "empty55,-43"));
  // Again, nothing moves.
  table.Reposition();
  EXPECT_THAT(Places(table), ElementsAre("a15,-21", "b55,-1", "c25,-48", "empty55,-43"));
  table.cellAlignment = Widget::Pivot::Center;
  table.pivot = Widget::Pivot::Bottom;
  table.direction = Table::Direction::Up;
  table.Reposition();
  // The table is 120 wide, so a pivot at the bottom shifts all by -60: a is at 25 - 60. The rows
  // now go upwards, and c is in the middle of the second one, at 42 + 6.
  EXPECT_THAT(Places(table), ElementsAre("a-35,21", "b-5,31", "c-35,48", "empty25,48"));
}

TEST_F(LayoutTest, ATableMeasuresAnchoredWidgetsAtTheirNewSize) {
  Area& frame = MakeArea("frame", {}, {200, 100});
  auto& table = world.CreateObject("table", &panel.GetTransform()).AddComponent<Table>();
  table.columns = 1;
  Transform& row = world.CreateObject("row", &table.GetTransform()).GetTransform();
  // Anchored to all four sides of the frame, the text is always as high as the frame, and the
  // table's first row with it.
  MakeArea("text", {}, {10, 10}, 0, &row).SetAnchor(&frame.GetTransform(), 0, 0, 0, 0);
  MakeArea("next", {}, {10, 10}, 0, &table);
  // No step comes between resizing and laying out, so the table has to bring the anchored size up
  // to date itself. Growing and shrinking are both tried.
  for (const int32_t height : {100, 300, 50}) {
    frame.SetHeight(height);
    table.Reposition();
    // The first row takes the frame's height, and "next", 10 high, has its middle 5 below it.
    EXPECT_EQ(table.GetTransform().GetChild(1).GetLocalPosition().y, -5 - static_cast<float>(height));
  }
}

TEST_F(LayoutTest, ATableCountsOfScrollingListsWhatTheirWindowsShow) {
  auto& table = world.CreateObject("table", &panel.GetTransform()).AddComponent<Table>();
  table.columns = 1;
  const auto addList = [&](SceneObject& parent, int32_t length) -> ScrollView& {
    Panel& window = MakePanel("list", parent);
    window.SetClipping(true);
    window.SetBaseClipRegion({0, 0, 100, 60});
    // At first, the content begins at the window's top.
    MakeArea("content", {0, 30 - 0.5f * static_cast<float>(length)}, {100, static_cast<float>(length)}, 0,
             &window);
    auto& view = window.GetSceneObject().AddComponent<ScrollView>();
    view.movement = ScrollView::Movement::Vertical;
    return view;
  };
  ScrollView& inRow = addList(world.CreateObject("row", &table.GetTransform()), 300);
  ScrollView& isRow = addList(table.GetSceneObject(), 300);
  addList(world.CreateObject("short", &table.GetTransform()), 20);
  Transform& closed = world.CreateObject("closed", &table.GetTransform()).GetTransform();
  addList(closed.GetSceneObject(), 300);
  // A scale of zero leaves nothing to count, so "closed" takes no height and "last" comes directly
  // below "short".
  closed.SetLocalScale({});
  MakeArea("last", {}, {10, 10}, 0, &table);
  // The long lists count as the 60 pixels that their windows show, not as 300, while the short one
  // counts as its own 20: rows begin at 0, -60, -120 and -140.
  const auto expected = ElementsAre("row50,-30", "list50,-90", "short50,-150", "closed0,-140", "last5,-145");
  table.Reposition();
  EXPECT_THAT(Places(table), expected);

  // One list is inside a row and the other is itself the row. Scrolling moves a list's own object,
  // so only for the second does it change the position that the table sets.
  for (ScrollView* const list : {&inRow, &isRow}) list->MoveBy({0, 100, 0});
  table.Reposition();
  // The table had put it at -90, and the 100 that it was scrolled are kept on top.
  EXPECT_EQ(isRow.GetTransform().GetLocalPosition().y, 10) << "the row's own list stays scrolled";
  // Only this list is moved back, as Places shows just the table's own children and not the list
  // inside "row".
  isRow.MoveBy({0, -100, 0});
  EXPECT_THAT(Places(table), expected);
  // Beyond its end, from where it springs back.
  for (ScrollView* const list : {&inRow, &isRow}) list->MoveBy({0, -150, 0});
  table.Reposition();
  isRow.MoveBy({0, 150, 0});
  EXPECT_THAT(Places(table), expected);
}

TEST_F(LayoutTest, AFrameStaysClearOfTheNotch) {
  Area& frame = MakeArea("Frame", {}, {10, 10});
  frame.SetAnchor(&panel.GetTransform(), 10, 0, 0, 0);
  panel.GetSceneObject().AddComponent<SafeArea>();
  Step();
  // Anchored 10 pixels from the left edge of a page 1280 wide.
  EXPECT_EQ(frame.GetWidth(), 1270);
  screen.safeArea = {128, 0, 1088, 700};
  Step();
  // The safe area is 1088 wide, and the frame's own margin of 10 still comes off.
  EXPECT_EQ(frame.GetWidth(), 1078);
  EXPECT_EQ(frame.GetHeight(), 700);
  // The page's left edge is at -640; the notch adds 128 and the margin 10.
  EXPECT_THAT(frame.GetLocalCorners()[0].x + frame.GetTransform().GetLocalPosition().x,
              FloatNear(-502, 0.1f));
  screen.safeArea = {0, 0, 1280, 720};
  Step();
  // Insets must not add up: with the whole screen free again, the frame is back at its first
  // width.
  EXPECT_EQ(frame.GetWidth(), 1270);
}

// A list of ten rows, each 100 pixels high, in a window that is 300 pixels high. At first, the first row is
// at the window's top.
class ScrollTest : public LayoutTest {
 protected:
  ScrollTest() {
    region.SetClipping(true);
    region.SetBaseClipRegion({0, 0, 200, 300});
    view.movement = ScrollView::Movement::Vertical;
    for (int32_t i = 0; i < 10; ++i) {
      Area& row = MakeTarget("row" + std::to_string(i), {0, 100.0f - 100.0f * static_cast<float>(i)},
                             {200, 100}, 0, &region);
      row.GetSceneObject().AddComponent<ScrollDrag>();
    }
  }
  // How far the list is scrolled: 0 at its top and 700 at its end, as 1000 pixels of rows pass a
  // window of 300. It grows when the finger goes up.
  float Y() const { return view.GetTransform().GetLocalPosition().y; }
  // 200 frames of 0.02 seconds, four seconds in which coasting, springing and gliding come to an
  // end.
  void Rest() {
    for (int i = 0; i < 200; ++i) Step();
  }
  // Built after the Page, a base class, whose panel it needs, and before the view, which is added
  // to it.
  Panel& region = MakePanel("region", panel.GetSceneObject());
  ScrollView& view = region.GetSceneObject().AddComponent<ScrollView>();
};

TEST_F(ScrollTest, FollowsTheFingerAndCoasts) {
  int32_t started = 0;
  Vector2 momentum;
  view.onDragStarted = [&] { ++started; };
  view.onDragFinished = [&] { momentum = view.GetCurrentMomentum(); };
  Down({0, -100});
  Move({0, -50});
  Move({30, 0});
  Move({30, 50});
  // The first move only starts the drag and doesn't scroll. From -50 to 50 makes 100, not the 150
  // from where the finger came down.
  EXPECT_THAT(Y(), FloatNear(100, 0.1f));
  // The window itself stands still.
  EXPECT_THAT(region.GetFinalClipRegion().y, FloatNear(-100, 0.1f));
  Up({30, 50});
  EXPECT_EQ(started, 1);
  EXPECT_GT(momentum.y, 500);
  // The finger went 30 to the side, but a vertical list takes no momentum from that.
  EXPECT_EQ(momentum.x, 0);
  Rest();
  EXPECT_GT(Y(), 150);
  EXPECT_LT(Y(), 700);
  // The row under the finger was dragged, not clicked.
  EXPECT_THAT(Hearer::heard, testing::Not(testing::Contains(testing::HasSubstr("click"))));
}

TEST_F(ScrollTest, ATapThatStopsWhatAFingerSetMovingClicksNothing) {
  const auto clicks = [&] {
    // Drops what earlier touches left, so that only clicks of this tap are counted.
    Hearer::Taken();
    Tap({0, 0});
    return std::ranges::count_if(Hearer::Taken(), [](const auto& one) { return one.ends_with("click"); });
  };
  // Ends while the finger is still moving, so the list is flung, and one more step lets it go on
  // by itself.
  const auto drag = [&](float from, float to) {
    Down({0, from});
    Move({0, (from + to) / 2});
    Move({0, to});
    Up({0, to});
    Step();
  };
  drag(-100, 100);
  EXPECT_EQ(clicks(), 0) << "flung";
  EXPECT_EQ(clicks(), 1) << "it stands now";
  drag(-100, 100);
  while (view.GetCurrentMomentum().y > 10) Step();
  // The loop before has let it slow down until it hardly moves; from then on a tap counts as a
  // click again, though the list isn't quite at rest.
  EXPECT_EQ(clicks(), 1) << "it seems to stand";
  view.ResetPosition();
  // Pulls the list down past its top, so that after the release it is springing back.
  drag(100, -140);
  EXPECT_EQ(clicks(), 0) << "on its way back from its end";
  Rest();
  view.GlideTo({0, 300, 0});
  Step();
  EXPECT_EQ(clicks(), 1) << "a script scrolls";

  region.GetSceneObject().AddComponent<CenterOnChild>();
  Rest();
  drag(-100, 60);
  EXPECT_EQ(clicks(), 0) << "on its way to a child";
  // The first tap only held the list up; it went on to its child, so the second finds it moving
  // once more.
  EXPECT_EQ(clicks(), 0) << "again";
  view.GlideTo({0, 300, 0});
  Step();
  EXPECT_EQ(clicks(), 1) << "a script scrolls again";
  EXPECT_EQ(clicks(), 1) << "the tap before only stopped the script";
}

TEST_F(ScrollTest, ATapThatStopsTheListLetsItGoOnToAChild) {
  region.GetSceneObject().AddComponent<CenterOnChild>();
  // The list is stopped in mid-flight once after a fling and once in a script's glide; both times
  // it must end with a row in the middle.
  for (const bool byFinger : {true, false}) {
    Rest();
    if (byFinger) {
      Down({0, -100});
      Move({0, 60});
      Move({0, 100});
      Up({0, 100});
    } else {
      view.GlideTo({0, 700, 0});
    }
    Step();
    Tap({0, 0});
    Rest();
    // The remainder is the distance to the nearest multiple of 100, the places where a row is in
    // the middle; 99.7 gives -0.3.
    EXPECT_THAT(std::remainder(Y(), 100.0f), FloatNear(0, 0.6f)) << byFinger;
  }
}

TEST_F(ScrollTest, SpringsBackFromBeyondItsEnds) {
  Down({0, 0});
  Move({0, -50});
  Move({0, -150});
  // Past its end the list follows at half the finger's pace: 100 pixels of dragging give 50.
  EXPECT_THAT(Y(), FloatNear(-50, 0.1f));
  Up({0, -150});
  Rest();
  EXPECT_THAT(Y(), FloatNear(0, 0.6f));

  // With this effect the list doesn't go beyond its end at all, so the same drag leaves it at 0.
  view.dragEffect = ScrollView::DragEffect::Momentum;
  Down({0, 0});
  Move({0, -50});
  Move({0, -150});
  EXPECT_THAT(Y(), FloatNear(0, 0.1f));
}

TEST_F(ScrollTest, KeepsTheFirstFingerThoughItsRowIsGone) {
  Down({0, 0}, 1);
  Move({0, 50}, 1);
  Down({0, -100}, 2);
  // The row that the first finger pressed. The drag must live on in the view without it.
  world.Destroy(view.GetTransform().Find("row1")->GetSceneObject());
  Move({0, -20}, 2);
  Move({0, 90}, 1);
  // Only the first finger counts: 90 - 50 = 40. The 80 pixels that the second one moved add
  // nothing.
  EXPECT_THAT(Y(), FloatNear(40, 0.1f));
  Up({0, -20}, 2);
  EXPECT_TRUE(view.IsPressed());
  Up({0, 90}, 1);
  EXPECT_FALSE(view.IsPressed());
}

TEST_F(ScrollTest, HiddenInMidDragItLetsGo) {
  int32_t finished = 0;
  view.onDragFinished = [&] { ++finished; };
  Down({0, -100});
  Move({0, 0});
  Move({0, 20});
  // The release comes while the list is hidden and never reaches it, so hiding has to end the
  // drag, once.
  view.GetSceneObject().SetActive(false);
  Up({0, 20});
  // The same finger does something else when the list comes back.
  Down({600, 0});
  Move({600, 100});
  view.GetSceneObject().SetActive(true);
  Step();
  // Still one: neither the release nor the list's return may report an end a second time.
  EXPECT_EQ(finished, 1);
  EXPECT_FALSE(view.IsPressed());
}

TEST_F(ScrollTest, FollowsAFingerWhoseRowWentBeforeItMoved) {
  Down({0, 0});
  world.Destroy(view.GetTransform().Find("row1")->GetSceneObject());
  // The press was taken by a row that no longer exists when the drag starts here; the view has to
  // know the finger by itself.
  Move({0, 50});
  Move({0, 90});
  EXPECT_THAT(Y(), FloatNear(40, 0.1f));
}

TEST_F(ScrollTest, ShowsTheAmountAskedForAndInItsBar) {
  Area& track = MakeArea("track", {300, 0}, {20, 300});
  auto& bar = track.GetSceneObject().AddComponent<ScrollBar>();
  bar.fillDirection = ProgressBar::FillDirection::TopToBottom;
  bar.foreground = &MakeArea("thumb", {300, 0}, {20, 20});
  track.GetSceneObject().AddComponent<BoxCollider>().size = {20, 300, 0};
  view.SetVerticalScrollBar(&bar);

  // The 0.7 is for the horizontal direction and does nothing in a vertical list; the 1 means its
  // end, at 700.
  view.SetDragAmount(0.7f, 1, true);
  EXPECT_EQ(region.GetTransform().GetLocalPosition(), Vector3(0, 700, 0));
  EXPECT_FLOAT_EQ(bar.GetValue(), 1);
  // The window shows 300 of 1000 pixels. The thumb gets the same share of the track, 0.3 * 300 =
  // 90, and at the end its middle is 45 above the track's lower edge at -150.
  EXPECT_FLOAT_EQ(bar.GetBarSize(), 0.3f);
  EXPECT_EQ(bar.foreground->GetHeight(), 90);
  EXPECT_THAT(bar.foreground->GetTransform().GetLocalPosition().y, FloatNear(-105, 0.1f));
  view.ResetPosition();
  EXPECT_THAT(Y(), FloatNear(0, 0.1f));
  EXPECT_THAT(bar.GetValue(), FloatNear(0, 1e-5f));
  bar.SetValue(0.5f);
  EXPECT_THAT(Y(), FloatNear(350, 0.5f));
  view.ResetPosition();
  // Held at its middle, the bar goes along: half of its way is half of the list.
  Down({300, 105});
  // The middle of the thumb can go from 105 to -105. At 0 it is halfway, which is 350 of the
  // list's 700.
  Move({300, 0});
  EXPECT_THAT(Y(), FloatNear(350, 0.5f));
}

TEST_F(ScrollTest, IsReadyBeforeItsPageHasGrown) {
  view.SetDragAmount(0, 0.5f, false);
  panel.GetTransform().SetLocalScale({});
  // A page with a scale of zero has no size on the screen, so the reset mustn't depend on one.
  view.ResetPosition();
  Step();
  panel.GetTransform().SetLocalScale(Vector3::One());
  EXPECT_THAT(Y(), FloatNear(0, 0.1f));
}

TEST_F(ScrollTest, IsLaidOutWhileItsPageIsHidden) {
  Area& track = MakeArea("track", {300, 0}, {20, 300});
  auto& bar = track.GetSceneObject().AddComponent<ScrollBar>();
  bar.foreground = &MakeArea("thumb", {300, 0}, {20, 20});
  view.SetVerticalScrollBar(&bar);
  auto& table = world.CreateObject("table", &region.GetTransform()).AddComponent<Table>();
  table.columns = 1;
  table.GetTransform().SetLocalPosition({0, 150, 0});
  for (int32_t i = 0; i < 10; ++i) {
    // Always the first child, since each row leaves the region as it gets its new parent and the
    // next one moves up. The table, added last, isn't reached.
    Transform& row = region.GetTransform().GetChild(0);
    row.SetParent(&table.GetTransform());
    row.SetLocalPosition({});
  }
  Step();
  // Hidden once through its page and once by itself.
  for (SceneObject* const hidden : {&panel.GetSceneObject(), &region.GetSceneObject()}) {
    hidden->SetActive(false);
    table.GetTransform().GetChild(0).GetSceneObject().SetActive(false);
    table.Reposition();
    // With one row away, 900 pixels are left, of which 300 are shown. No step is made: Reposition
    // itself has to bring the bar up to date.
    EXPECT_FLOAT_EQ(bar.GetBarSize(), 1 / 3.0f);
    table.GetTransform().GetChild(0).GetSceneObject().SetActive(true);
    table.Reposition();
    EXPECT_EQ(table.GetTransform().GetChild(9).GetLocalPosition().y, -950);
    EXPECT_FLOAT_EQ(bar.GetBarSize(), 0.3f);
    view.ResetPosition();
    EXPECT_EQ(Y(), 0);
    hidden->SetActive(true);
  }
}

TEST_F(ScrollTest, AListInsideLeavesOthersWhatGoesAcross) {
  Panel& inner = MakePanel("inner", view.GetTransform().Find("row1")->GetSceneObject());
  // Above the outer list, so that the strip gets the touch first.
  inner.SetDepth(1);
  auto& strip = inner.GetSceneObject().AddComponent<ScrollView>();
  inner.SetClipping(true);
  inner.SetBaseClipRegion({0, 0, 200, 100});
  MakeTarget("strip", {200, 0}, {600, 100}, 0, &inner).GetSceneObject().AddComponent<ScrollDrag>();
  Down({0, 0});
  Move({0, 50});
  Move({0, 90});
  EXPECT_THAT(Y(), FloatNear(40, 0.1f));
  // The first movement went up, so the inner list gives the finger over to the outer one for the
  // whole drag.
  EXPECT_FALSE(strip.IsPressed());
  Up({0, 90});
  view.ResetPosition();
  Down({0, 0});
  Move({-50, 0});
  Move({-90, 0});
  EXPECT_THAT(Y(), FloatNear(0, 0.1f));
  EXPECT_THAT(strip.GetTransform().GetLocalPosition().x, FloatNear(-40, 0.1f));
  Up({-90, 0});
  Rest();

  // Stops the outer list, clicks nothing, and may still go across.
  strip.ResetPosition();
  for (const bool goesAcross : {false, true}) {
    view.ResetPosition();
    Down({0, -100});
    Move({0, -50});
    Move({0, 0});
    Up({0, 0});
    Hearer::Taken();
    // The strip has moved up with its row, so 80 lies on it. Pressing there stops the outer list,
    // which still coasts.
    Down({0, 80});
    EXPECT_THAT(Hearer::Taken(), ElementsAre("strip.press"));
    const float stopped = Y();
    if (goesAcross) {
      Move({-50, 80});
      Move({-90, 80});
    }
    Step();
    EXPECT_EQ(Y(), stopped);
    Up({goesAcross ? -90.0f : 0.0f, 80});
    EXPECT_THAT(Hearer::Taken(), testing::Not(testing::Contains("strip.click")));
    // Across, the strip moves by -90 + 50 = -40; without that it must not have moved at all.
    EXPECT_EQ(strip.GetTransform().GetLocalPosition().x < -30, goesAcross);
    Rest();
  }
}

TEST_F(ScrollTest, AChildComesToTheMiddle) {
  auto& center = region.GetSceneObject().AddComponent<CenterOnChild>();
  std::vector<std::string> heard;
  center.onCenter = [&](SceneObject* object) { heard.push_back(object->GetName()); };
  center.onFinished = [&] { heard.emplace_back("there"); };
  Rest();
  Down({0, -100});
  Move({0, -50});
  Move({0, 80});
  Rest();  // held still, it has no momentum
  Up({0, 80});
  Rest();
  // Row1 is in the middle from the start. Dragging by 130 brings row2 to 30 and row3 to -70, so
  // row2 is the nearest and settles at 100.
  EXPECT_THAT(heard, ElementsAre("row1", "there", "row2", "there"));
  EXPECT_THAT(Y(), FloatNear(100, 0.6f));
}

}  // namespace
}  // namespace engine::ui
