/*
 * Drags skills and other items between widgets of 100 by 100 on a page. A test builds sources and
 * slots with Target, sends a press, two moves and a release through Drag, and then compares the
 * data in the slots and the number of callbacks. The place of the release decides who gets the
 * item. Further tests follow a forwarded touch to both of its hearers, and the Enter key from a
 * text field to its helper.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/ui/Sprite.h"
#include "interface/Types.h"
#include "interface/slots/UICustomDragDropItem.h"
#include "interface/slots/UIInputHelper.h"
#include "interface/slots/UISkillItem.h"
#include "interface/widgets/UIForwardAllEvents.h"
#include "tests/engine/ui/Page.h"

namespace interface {
namespace {

using engine::SceneObject;
using engine::Value;

class SlotsTest : public testing::Test, protected engine::ui::Page {
 protected:
  SlotsTest() { RegisterTypes(); }
  SceneObject& Target(std::string name, float x) {
    return MakeTarget(std::move(name), {x, 0}, {100, 100}).GetSceneObject();
  }
  // The first move is short and the second jumps to the goal, so that the drag has begun before
  // the release looks for a slot there.
  void Drag(float from, float to) {
    Down({from, 0});
    Move({from + 50, 0});
    Move({to, 0});
    Up({to, 0});
  }
};

TEST_F(SlotsTest, ASkillIsDroppedIntoASlot) {
  SceneObject& icon = Target("icon", 0);
  icon.AddComponent<UISkillDragDropItem>();
  SceneObject& lock = world.CreateObject("Lock", &panel.GetTransform());
  auto& item = icon.AddComponent<UISkillItem>();
  item.skillID = 7;
  EXPECT_FALSE(lock.IsActiveSelf());
  auto& slot = Target("slot", 300).AddComponent<UISkillSlotItem>();
  int32_t sets = 0;
  slot.onSetItem = [&](UISkillItem* set) { sets += set->skillID; };
  Target("elsewhere", -300);
  Drag(0, -300);
  EXPECT_EQ(slot.GetSkillID(), 0);
  Drag(0, 300);
  EXPECT_EQ(slot.GetSkillID(), 7);
  EXPECT_EQ(sets, 7);
  EXPECT_EQ(icon.GetTransform().GetLocalPosition(), engine::Vector3());

  item.SetLocked(true);
  EXPECT_TRUE(lock.IsActiveSelf());
  // Emptied first: otherwise the 7 of the earlier drop would hide whether the locked icon was
  // taken.
  slot.SetSkillItemObject(nullptr);
  Drag(0, 300);
  EXPECT_EQ(slot.GetSkillID(), 0);
}

TEST_F(SlotsTest, ALockSetBeforeASkillIsFirstShownStays) {
  for (const bool locked : {true, false}) {
    // CreateBlank keeps the row out of the running world until Place, so SetLocked comes before
    // the item's own start, which must not undo it.
    SceneObject& row = world.CreateBlank("row");
    SceneObject& lock = world.CreateBlank("Lock", &row.GetTransform());
    SceneObject& icon = world.CreateBlank("icon", &row.GetTransform());
    const auto& drag = icon.AddComponent<UISkillDragDropItem>();
    auto& item = icon.AddComponent<UISkillItem>();
    item.SetLocked(locked);
    world.Place(row);
    EXPECT_EQ(item.IsLocked(), locked);
    EXPECT_EQ(lock.IsActiveSelf(), locked);
    EXPECT_EQ(drag.IsEnabled(), !locked);
  }
}

TEST_F(SlotsTest, SlotsChangePlacesAndSourcesKeepTheirData) {
  std::vector<UICustomDragDropItem*> items;
  int32_t updates = 0;
  for (int32_t i = 0; i < 3; ++i) {
    auto& item =
        Target("i" + std::to_string(i), static_cast<float>(i) * 200).AddComponent<UICustomDragDropItem>();
    // The first item is a source and the other two are slots. Read in this order, the data begin
    // as 012.
    item.isSlot = i > 0;
    item.SetItemData(Value::Of(i));
    item.onItemDataUpdated = [&](const Value&) { ++updates; };
    items.push_back(&item);
  }
  const auto data = [&] {
    std::string text;
    for (const auto* item : items) text += item->GetItemData().ToText();
    return text;
  };
  // A source gives a copy: 012 becomes 002, with one update for the slot.
  Drag(0, 200);
  EXPECT_EQ(data(), "002");
  EXPECT_EQ(updates, 1);
  // Two slots exchange their data, so 002 becomes 020 and two more updates are counted.
  Drag(200, 400);
  EXPECT_EQ(data(), "020");
  EXPECT_EQ(updates, 3);
  Drag(400, 0);  // no slot
  EXPECT_EQ(data(), "020");
  items[1]->SetInteractable(false);
  Drag(200, 400);
  EXPECT_EQ(data(), "020");
}

TEST_F(SlotsTest, WhoForwardsATouchHearsItsEndThoughACopyTakesIt) {
  SceneObject& icon = Target("icon", 0);
  icon.AddComponent<UICustomDragDropItem>();
  SceneObject& handle = Target("handle", 300);
  handle.AddComponent<UIForwardAllEvents>().target = &icon;
  Drag(300, 500);
  EXPECT_THAT(engine::ui::Hearer::heard, testing::Contains("handle.release"));
  EXPECT_THAT(engine::ui::Hearer::heard, testing::Contains("icon.release"));
}

TEST_F(SlotsTest, SubmittingATextFieldTellsTheHelper) {
  SceneObject& object = Target("field", 0);
  object.AddComponent<engine::ui::InputField>();
  auto& helper = object.AddComponent<UIInputHelper>();
  int32_t submits = 0;
  Step();
  Tap({0, 0});
  helper.onSubmit = [&] { ++submits; };
  input.ReportKey(engine::Key::Enter, true);
  Step();
  EXPECT_EQ(submits, 1);
}

}  // namespace
}  // namespace interface
