/*
 * Drives a UIWrapContentPlus through a ScrollView on a test page and checks which rows it moves,
 * fills and hides. Make builds a clipped window with the view and the list in it. The first Step
 * lets the list place its rows; after that MoveBy, FocusByRealIndex or SortBasedOnScrollMovement
 * make it reuse them and report through onInitializeItem. Tests that set maxIndex or replace the
 * callback do so before that Step. Results are read from the recorded calls, or from a map of each
 * row's latest index together with what is active and visible.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "interface/Types.h"
#include "interface/lists/UIWrapContentPlus.h"
#include "tests/engine/ui/Page.h"

namespace interface {
namespace {

using engine::ui::Panel;
using engine::ui::ScrollView;
using testing::ElementsAre;

// A scrolling list. Its items are 100 pixels long, its window 300. The first child of the list is not an
// item.
class WrapContentTest : public testing::Test, protected engine::ui::Page {
 protected:
  WrapContentTest() { RegisterTypes(); }
  struct Strip {
    // References to what Make built. They dangle once the region is destroyed, so tests that
    // destroy it do so at the very end of a loop round.
    Panel& region;
    ScrollView& view;
    UIWrapContentPlus& list;
  };
  Strip Make(int32_t count, bool horizontal = true) {
    Panel& region = MakePanel("region", panel.GetSceneObject());
    region.SetClipping(true);
    // Middle x and y, then width and height: the window shows -150 to 150 both ways until the view
    // moves.
    region.SetBaseClipRegion({0, 0, 300, 300});
    auto& view = region.GetSceneObject().AddComponent<ScrollView>();
    view.movement = horizontal ? ScrollView::Movement::Horizontal : ScrollView::Movement::Vertical;
    auto& list = world.CreateObject("list", &region.GetTransform()).AddComponent<UIWrapContentPlus>();
    // The starting places are one unit apart, to the right and downwards, so the rows have the
    // same order by place as by number in either direction.
    for (int32_t i = -1; i < count; ++i)
      MakeArea("i" + std::to_string(i), {static_cast<float>(i), static_cast<float>(-i)}, {100, 100}, 0,
               &list);
    list.onInitializeItem = [this](engine::SceneObject* item, int32_t wrap, int32_t real) {
      filled.push_back(item->GetName() + ":" + std::to_string(wrap) + ":" + std::to_string(real));
    };
    return {region, view, list};
  }
  static float X(const UIWrapContentPlus& list, const char* name) {
    return list.GetTransform().Find(name)->GetLocalPosition().x;
  }
  // Takes the records and leaves none behind, so a check sees just the fills since the last call.
  std::vector<std::string> Filled() { return std::exchange(filled, {}); }
  std::vector<std::string> filled;
};

TEST_F(WrapContentTest, WhatLeavesOneEndComesBackAtTheOther) {
  auto [region, view, list] = Make(5);
  list.cullContent = false;
  // Five rows span 500, so a row may lie up to 250 from the window's middle. i3 at 300 and i4 at
  // 400 are beyond that and go back by 500 to -200 and -100. That makes their real indices -2 and
  // -1, while the wrap index stays 3 and 4.
  Step();
  // Placed, and filled once more by the first pass where it stayed.
  EXPECT_THAT(Filled(), ElementsAre("i0:0:0", "i1:1:1", "i2:2:2", "i3:3:3", "i4:4:4", "i0:0:0", "i1:1:1",
                                    "i2:2:2", "i3:3:-2", "i4:4:-1"));
  view.MoveBy({-110, 0, 0});
  // The middle is at 110 now. i3 at -200 is 310 away and goes on by 500 to 300, but i4 at -100 is
  // 210 away and stays.
  EXPECT_THAT(Filled(), ElementsAre("i3:3:3"));
  EXPECT_EQ(X(list, "i3"), 300);
  // By their distance from the middle, which is 110 now.
  const auto size = [&](const char* name) { return list.GetTransform().Find(name)->GetLocalScale().x; };
  // i1 at 100 is 10 from the middle, i0 at 0 is 110 away and i3 at 300 is 190 away.
  EXPECT_EQ(size("i1"), 1);
  EXPECT_EQ(size("i0"), 0.85f);
  EXPECT_EQ(size("i3"), 0.7f);
  EXPECT_FALSE(view.restrictWithinPanel);
}

TEST_F(WrapContentTest, ShowsItsItemsThoughItsPageHasYetToGrow) {
  for (const bool growsItself : {false, true}) {
    auto [region, view, list] = Make(5);
    (growsItself ? list.GetTransform() : panel.GetTransform()).SetLocalScale({});
    Step();
    EXPECT_TRUE(list.GetTransform().Find("i0")->GetSceneObject().IsActiveSelf()) << growsItself;
    // The next round shrinks just the list, so the page must be back at full size.
    panel.GetTransform().SetLocalScale(engine::Vector3::One());
  }
}

TEST_F(WrapContentTest, StaysBetweenItsIndices) {
  auto [region, view, list] = Make(5);
  list.maxIndex = 4;
  Step();
  Filled();
  // Without the limit i4 would go back to -100 as index -1. That lies before the first index, so
  // it stays at 400.
  EXPECT_EQ(X(list, "i4"), 400);
  EXPECT_TRUE(view.restrictWithinPanel);
  list.FocusByRealIndex(2);
  EXPECT_THAT(Filled(), testing::Contains("i0:2:2"));
}

// Rows that would be cut off or empty, wherever the list jumps and its window lies.
TEST_F(WrapContentTest, JumpsToAnyRowAndShowsAllAroundIt) {
  struct Case {
    bool horizontal;
    int32_t last;
    engine::Vector4 region;
    int32_t focus;
    std::vector<int32_t> shown;
  };
  // Three rows fit the window, so a jump shows the focused row and the two after it. Close to the
  // end too few follow: focus 498 with last index 499 shows 497 to 499. A last index of 0 sets no
  // limit, which is why row 70 can be reached with it.
  const Case cases[] = {
      {false, 499, {0, 0, 300, 300}, 250, {250, 251, 252}},
      {false, 499, {0, 0, 300, 300}, 498, {497, 498, 499}},
      {false, 499, {0, -400, 300, 300}, 0, {0, 1, 2}},
      {false, 0, {90, 330, 300, 300}, 70, {70, 71, 72}},
      {true, 499, {700, 0, 300, 300}, 498, {497, 498, 499}},
      {true, 499, {-700, 0, 300, 300}, 250, {250, 251, 252}},
  };
  for (const Case& one : cases) {
    auto [region, view, list] = Make(7, one.horizontal);
    list.maxIndex = one.last;
    region.SetBaseClipRegion(one.region);
    std::map<engine::SceneObject*, int32_t> indices;
    // Keeps the latest index of each row object, since the jumps fill the same rows repeatedly.
    // The callback refers to this round's map, so the region with its list is destroyed before the
    // round ends.
    list.onInitializeItem = [&](engine::SceneObject* item, int32_t, int32_t real) { indices[item] = real; };
    Step();
    // The same focus is reached from the front and from row 400, so the outcome cannot depend on
    // where the rows lay before.
    for (const int32_t from : {0, 400}) {
      list.FocusByRealIndex(from);
      list.FocusByRealIndex(one.focus);
      Step();
      std::vector<int32_t> shown;
      for (const auto& [item, index] : indices) {
        if (item->IsActiveSelf() && region.IsVisible(item->GetTransform().GetPosition()))
          shown.push_back(index);
      }
      EXPECT_THAT(shown, testing::UnorderedElementsAreArray(one.shown)) << one.focus << " from " << from;
    }
    world.DestroyNow(region.GetSceneObject());
  }
}

TEST_F(WrapContentTest, KeepsItsRowsWhenFocusedWhileItFillsThem) {
  auto [region, view, list] = Make(7);
  list.maxIndex = 499;
  std::map<engine::SceneObject*, int32_t> indices;
  int32_t calls = 0;
  list.onInitializeItem = [&](engine::SceneObject* item, int32_t, int32_t real) {
    // Noted before the nested jumps below. If it were noted after them, the outer call would
    // overwrite the newer index that a jump gave to the same row.
    indices[item] = real;
    ASSERT_LT(++calls, 1000);
    // This jumps while the list is still going over its rows. Filling 253 asks for the same jump
    // again, and the call count above ends a chain that would not stop by itself.
    if (real == 3) list.FocusByRealIndex(250);
    if (real == 253) list.FocusByRealIndex(250);
  };
  Step();
  std::vector<int32_t> shown;
  for (const auto& [item, index] : indices) {
    if (item->IsActiveSelf() && region.IsVisible(item->GetTransform().GetPosition())) shown.push_back(index);
  }
  EXPECT_THAT(shown, testing::Contains(250));
  EXPECT_THAT(shown, testing::Contains(251));
}

TEST_F(WrapContentTest, IsFilledAnewWhileItsPageIsHidden) {
  auto [region, view, list] = Make(5);
  Step();
  panel.GetSceneObject().SetActive(false);
  Filled();
  // Sorting goes by place, which after the first pass is i3, i4, i0, i1, i2. Laid out anew from 0,
  // i2 is the fifth row, at 400 with wrap index 4.
  list.SortBasedOnScrollMovement(0);
  EXPECT_EQ(Filled().size(), 5u);
  panel.GetSceneObject().SetActive(true);
  view.MoveBy({-110, 0, 0});
  // With the middle at 110, i2 at 400 is 290 away and goes back to -100, index -1. i1 at 300 is
  // 190 away and stays.
  EXPECT_THAT(Filled(), ElementsAre("i2:4:-1"));
}

TEST_F(WrapContentTest, HidesWhatIsFarAwayButNotUnderAFinger) {
  auto [region, view, list] = Make(8);
  const engine::Transform& items = list.GetTransform();
  const auto shown = [&](const char* name) { return items.Find(name)->GetSceneObject().IsActiveSelf(); };
  for (const char* name : {"i1", "i2"})
    items.Find(name)->GetSceneObject().AddComponent<engine::BoxCollider>().size = {100, 100, 0};
  Step();
  EXPECT_TRUE(shown("i2"));
  EXPECT_FALSE(shown("i3"));
  Down({100, 0});
  // The middle goes to -300. The pressed i1 at 100 is then far outside the window but must stay
  // active, while i2 has a collider too but no finger on it.
  view.MoveBy({300, 0, 0});
  EXPECT_TRUE(shown("i1"));
  EXPECT_FALSE(shown("i2"));
}

// Lists of 7 rows with 100 items, in a window for 3.
class LongListTest : public WrapContentTest {
 protected:
  LongListTest() {
    // Child 0 is i-1, which is not an item. While it is inactive, just the rows are left as
    // content of the view.
    strip.list.GetTransform().GetChild(0).GetSceneObject().SetActive(false);
    strip.list.maxIndex = 99;
    strip.list.onInitializeItem = [this](engine::SceneObject* item, int32_t, int32_t real) {
      indices[item] = real;
    };
    Step();
  }
  std::vector<int32_t> Shown() {
    std::vector<int32_t> shown;
    for (const auto& [item, index] : indices) {
      if (item->IsActiveSelf() && strip.region.IsVisible(item->GetTransform().GetPosition()))
        shown.push_back(index);
    }
    return shown;
  }
  std::map<engine::SceneObject*, int32_t> indices;
  // Initialized before the constructor's body, which already uses it, and after `indices`, which
  // the callback fills.
  Strip strip = Make(7, false);
};

TEST_F(LongListTest, ComesBackFromFarBehindItsEnds) {
  for (const auto& [way, shown] : {std::pair{12'000.0f, std::vector{97, 98, 99}}, {-12'000.0f, {0, 1, 2}}}) {
    // 100 rows are 10,000 long, so 12,000 leads past the end. Steps of 500 stay below the 700 that
    // the seven rows span.
    for (int i = 0; i < 24; ++i) strip.view.MoveBy({0, way / 24, 0});
    EXPECT_TRUE(strip.view.restrictWithinPanel);
    strip.view.RestrictWithinBounds(true);
    EXPECT_THAT(Shown(), testing::UnorderedElementsAreArray(shown));
  }
}

TEST_F(LongListTest, BeginsAtItsFirstRowWithNewData) {
  for (const float scrolled : {250.0f, 299.0f, 5'060.0f}) {
    strip.view.MoveBy({0, scrolled, 0});
    strip.list.SortBasedOnScrollMovement(0);
    strip.view.ResetPosition();
    EXPECT_THAT(Shown(), testing::UnorderedElementsAre(0, 1, 2));
  }
}

TEST_F(WrapContentTest, RowsWithoutAnItemStayHidden) {
  struct Case {
    int32_t friends;
    bool cullContent;
    bool hidesRows;  // by `onInitializeItem`
  };
  for (const Case& one :
       {Case{5, true, false}, Case{5, false, false}, Case{5, true, true}, Case{1, true, true}}) {
    // Friends times ten plus the culling flag, so 50 in a failure means five friends without
    // culling.
    SCOPED_TRACE(one.friends * 10 + one.cullContent);
    auto [region, view, list] = Make(12, false);
    list.cullContent = one.cullContent;
    // For one friend this is 0, which sets no limit, so that case relies on the callback to hide
    // the other rows.
    list.maxIndex = one.friends - 1;
    std::map<engine::SceneObject*, int32_t> indices;
    list.onInitializeItem = [&](engine::SceneObject* item, int32_t, int32_t real) {
      indices[item] = real;
      if (one.hidesRows) item->SetActive(real >= 0 && real < one.friends);
    };
    const auto expectFriends = [&](const char* when) {
      std::vector<int32_t> shown;
      for (const auto& [item, index] : indices) {
        if (item->IsActiveSelf()) shown.push_back(index);
      }
      // The map is ordered by address. Sorting does not affect the checks, it just makes a failure
      // readable.
      std::ranges::sort(shown);
      EXPECT_EQ(shown.size(), static_cast<size_t>(one.friends)) << when;
      EXPECT_THAT(shown, testing::Each(testing::AllOf(testing::Ge(0), testing::Lt(one.friends)))) << when;
    };
    Step();
    expectFriends("first");
    view.MoveBy({0, 120, 0});
    expectFriends("scrolled");
    view.RestrictWithinBounds(true);
    list.SortBasedOnScrollMovement(0);
    expectFriends("with new data");
    list.FocusByRealIndex(one.friends - 1);
    expectFriends("focused");
    world.DestroyNow(region.GetSceneObject());
  }
}

TEST_F(WrapContentTest, JumpsToRowsThatCutOffTheirOwnContent) {
  auto [region, view, list] = Make(5, false);
  for (engine::Transform* const row : list.GetTransform().GetChildren()) {
    auto& window = row->GetSceneObject().AddComponent<Panel>();
    window.SetClipping(true);
    window.SetBaseClipRegion({0, 0, 100, 100});
    MakeArea("scrolled", {0, 50}, {100, 300}, 0, &window);
  }
  list.maxIndex = 499;
  int32_t index = 0;
  list.onInitializeItem = [&](engine::SceneObject* item, int32_t, int32_t real) {
    if (item->GetName() == "i0") index = real;
  };
  Step();
  list.FocusByRealIndex(250);
  ASSERT_EQ(index, 250);
  const engine::Vector3 place = list.GetTransform().Find("i0")->GetPosition();
  // Half a row below the window's upper edge, so the row of 100 lies flush with it. Its inner
  // content reaches 50 + 150 = 200 above the row's middle and would push it down if the clipped
  // part counted.
  EXPECT_EQ(region.GetTransform().GetWorldToLocal().Point(place).y - region.GetClipRectangle()[1].y, -50);
}

TEST_F(WrapContentTest, AListWhoseItemsAllHaveRowsSpringsBack) {
  // One item is left out because its last index, 0, would mean no limit.
  for (const int32_t items : {0, 2, 3, 4}) {
    auto [region, view, list] = Make(4, false);
    list.GetTransform().GetChild(0).GetSceneObject().SetActive(false);
    list.maxIndex = items - 1;
    Step();
    for (const float way : {60.0f, -60.0f}) {
      view.ResetPosition();
      view.MoveBy({0, way, 0});
      EXPECT_TRUE(view.restrictWithinPanel) << items << " items, moved by " << way;
    }
    world.DestroyNow(region.GetSceneObject());
  }
}

TEST_F(LongListTest, ScrollsFreelyWhenOpenedAtItsEnd) {
  strip.list.SortBasedOnScrollMovement(97);
  strip.view.ResetPosition();
  // Moves towards the earlier rows. The window held 97 to 99, so 96 has to come in, and the view
  // must not be held back at 97.
  strip.view.MoveBy({0, -60, 0});
  EXPECT_FALSE(strip.view.restrictWithinPanel);
  EXPECT_THAT(Shown(), testing::Contains(96));
}

TEST_F(WrapContentTest, TheOnlyShownRowComesBackFromFarAway) {
  auto [region, view, list] = Make(5, false);
  list.GetTransform().GetChild(0).GetSceneObject().SetActive(false);
  list.onInitializeItem = [](engine::SceneObject* item, int32_t, int32_t real) {
    item->SetActive(real == 0);
  };
  Step();
  const engine::Transform& row = *list.GetTransform().Find("i0");
  // 260 is just over the 250 at which one of five rows changes ends. The row would then get
  // another index and be hidden by the callback, leaving nothing to spring back to.
  for (const float way : {260.0f, -260.0f}) {
    view.ResetPosition();
    view.MoveBy({0, way, 0});
    view.RestrictWithinBounds(true);
    EXPECT_TRUE(row.GetSceneObject().IsActiveSelf()) << way;
    const float middle = region.GetFinalClipRegion().y;
    // Half the window less half a row: 150 - 50 = 100.
    EXPECT_LE(std::abs(row.GetLocalPosition().y - middle), 100) << "whole within the window: " << way;
  }
}

TEST_F(WrapContentTest, ARowThatAScriptShowsAgainStaysWhileTheListMoves) {
  auto [region, view, list] = Make(5, false);
  list.onInitializeItem = [](engine::SceneObject* item, int32_t, int32_t real) {
    item->SetActive(real != 1);
  };
  Step();
  engine::SceneObject& row = list.GetTransform().Find("i1")->GetSceneObject();
  // Two moves of 10 bring no row beyond 250 from the middle, so none is filled again and the
  // callback does not interfere.
  view.MoveBy({0, 10, 0});
  EXPECT_FALSE(row.IsActiveSelf());
  row.SetActive(true);
  view.MoveBy({0, 10, 0});
  EXPECT_TRUE(row.IsActiveSelf());
}

TEST_F(WrapContentTest, EachListMovesItsOwnItems) {
  auto first = Make(5);
  Step();
  auto second = Make(3, false);
  // A size of 0 puts no distance between the rows. The next sort must still find i2 in third
  // place, at 2 * -100.
  second.list.itemSize = 0;
  second.list.SortAlphabetically();
  second.list.itemSize = 100;
  second.list.SortAlphabetically();
  EXPECT_EQ(second.list.GetTransform().Find("i2")->GetLocalPosition().y, -200);
  first.list.cullContent = false;
  // Both lists record into the same vector, so the exact match below also shows that the second
  // list filled nothing.
  Filled();
  first.view.MoveBy({-110, 0, 0});
  EXPECT_THAT(Filled(), ElementsAre("i3:3:3"));

  UIWrapContentPlus::Refresh(1);  // only lists that go sideways
  EXPECT_EQ(second.list.GetTransform().Find("i2")->GetLocalPosition().y, -200);
  first.list.SortBasedOnScrollMovement(0);
  UIWrapContentPlus::Refresh(2);  // i4 came to the front
  EXPECT_EQ(X(first.list, "i0"), 110);
  // Places count from 1 and the list has five rows, so 6 and 0 name none and must change nothing.
  UIWrapContentPlus::Refresh(6);
  UIWrapContentPlus::Refresh(0);
  EXPECT_EQ(X(first.list, "i0"), 110);
}

}  // namespace
}  // namespace interface
