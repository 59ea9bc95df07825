/*
 * Checks the helpers that find, place, copy and lay out objects of the interface, and a container
 * that reuses its children. Lookups start from root objects, or from a list supplied by scripts
 * once there is one, and they depend on names, activity and the order of creation. Because the
 * helpers keep caches and a hook that outlive a single test, the fixture clears the caches before
 * each test and the hook after it.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/base/Log.h"
#include "engine/ui/layout/Grid.h"
#include "engine/ui/layout/Table.h"
#include "engine/ui/tween/Tweens.h"
#include "interface/lists/UIDynamicContainer.h"
#include "interface/toolkit/UIHelper.h"
#include "interface/toolkit/UIUtils.h"
#include "script_slots/LuaFunctionHelper.h"
#include "tests/engine/ui/Page.h"

namespace interface {
namespace {

using engine::SceneObject;
using engine::Value;
using engine::Vector3;
using testing::ElementsAre;

// A list of scene objects, as a script would pass it.
struct ObjectList final : engine::ScriptTable::Body {
  explicit ObjectList(std::vector<SceneObject*> list) : objects(std::move(list)) {}
  Value Get(std::string_view) const override { return {}; }
  // Scripts count from 1, the vector from 0. An index outside the list throws.
  Value Get(int64_t index) const override { return Value::Of(objects.at(static_cast<size_t>(index - 1))); }
  void Set(std::string_view, const Value&) override {}
  void Set(int64_t, const Value&) override {}
  int64_t Length() const override { return static_cast<int64_t>(objects.size()); }
  // Visits nothing, so the list can be read only through Length and the numbered Get.
  void ForEach(const std::function<bool(const Value&, const Value&)>&) const override {}
  bool Same(const Body& other) const override { return this == &other; }
  std::vector<SceneObject*> objects;
};

class LookupTest : public testing::Test, protected engine::ui::Page {
 protected:
  // What was cached belongs to the world of an earlier test.
  LookupTest() { UIUtils::ClearCaches(); }
  // The hook set by a test refers to one of its locals.
  ~LookupTest() override { script_slots::LuaFunctionHelper::GetLoadedUIObjects = {}; }
  SceneObject& MakeRoot(std::string name, const char* child) {
    SceneObject& object = world.CreateObject(std::move(name));
    object.AddComponent<engine::ui::Root>();
    world.CreateObject(child, &object.GetTransform());
    return object;
  }
};

TEST_F(LookupTest, FindsObjectsBelowRootsByName) {
  SceneObject& bag = MakeRoot("Bag(Clone)", "Frame");
  SceneObject& second = MakeRoot("Bag", "List");
  // The "(Clone)" that a copy carries is ignored, so both roots match and the one made first wins.
  EXPECT_EQ(UIUtils::FindRootUI("Bag", false, false), &bag);
  EXPECT_EQ(UIUtils::FindRootUI("", false, false), nullptr);
  // The search goes on through all roots of that name: "List" is only below the second. An empty
  // root name, as in the next lookup, admits every root.
  EXPECT_EQ(UIUtils::FindUIObject("Bag", "List", false, false)->GetTransform().GetParent(),
            &second.GetTransform());
  EXPECT_EQ(UIUtils::FindUIObject("", "Frame", false, false)->GetTransform().GetParent(),
            &bag.GetTransform());
  bag.SetActive(false);
  // With the third argument set, inactive roots are passed over, and so is everything below them.
  EXPECT_EQ(UIUtils::FindRootUI("Bag", true, false), &second);
  EXPECT_EQ(UIUtils::FindUIObject("Bag", "Frame", true, false), nullptr);

  const engine::LogCapture log;
  // An empty name is no failed search, so nothing is logged even though logging is asked for.
  EXPECT_EQ(UIUtils::FindUIObject("Bag", "", false, true), nullptr);
  EXPECT_FALSE(log.Contains("[UI]"));
  UIUtils::FindUIObject("Bag", "a/b", false, true);
  EXPECT_TRUE(log.Contains("[UI] Cannot find ui: a/b"));

  // Once scripts list them, only those count.
  script_slots::LuaFunctionHelper::GetLoadedUIObjects = [&second] {
    return Value::Of(engine::ScriptTable(std::make_shared<ObjectList>(std::vector{&second})));
  };
  // The first root is still in the world but not in the scripts' list, so neither it nor its
  // "Frame" may be found.
  EXPECT_EQ(UIUtils::FindRootUI("Bag", false, false), &second);
  EXPECT_EQ(UIUtils::FindUIObject("Bag", "Frame", false, false), nullptr);
}

TEST_F(LookupTest, NamesPathsAndSizes) {
  const SceneObject& leaf = MakeRoot("x", "y").GetTransform().GetChild(0).GetSceneObject();
  // The number limits how many names are kept, counted from the object upwards. It keeps the
  // object's own name even at 0, and one beyond the root gives the whole path.
  EXPECT_EQ(UIUtils::GetFullPath(world.CreateObject("z", &leaf.GetTransform()), 2), "y/z");
  EXPECT_EQ(UIUtils::GetFullPath(leaf, 0), "y");
  EXPECT_EQ(UIUtils::GetFullPath(leaf, 9), "x/y");
  // Units change at powers of 1024: 1023 is still given in bytes, and 1536 / 1024 is 1.50KB.
  for (const auto& [size, text] :
       {std::pair(0.0, "0.00B"), {1023, "1023.00B"}, {1536, "1.50KB"}, {1048576, "1.00MB"}})
    EXPECT_EQ(UIUtils::HumanReadableSize(size), text);
}

TEST_F(LookupTest, MovesBetweenCameras) {
  // A second camera that shows layer 3 at half the size.
  camera.GetCamera()->settings.cullingMask = {1};
  auto& other = world.CreateObject("other").AddComponent<engine::Camera>();
  other.settings = camera.GetCamera()->settings;
  other.settings.cullingMask = {1 << 3};
  other.settings.orthographicSize = 2;
  SceneObject &near = world.CreateObject("near"), &far = world.CreateObject("far");
  near.GetTransform().SetPosition({0.5f, 0, 0});
  // Both objects are on the layer of one camera, so the position stays as it is.
  EXPECT_EQ(UIUtils::CalcPosAtSameCameraSpace(near.GetTransform(), far.GetTransform()), Vector3(0.5f, 0, 0));
  far.SetLayer(3);
  // The second camera shows things at half the size, so 0.5 has to become 1 to appear at the same
  // spot.
  EXPECT_LT(Distance(UIUtils::CalcPosAtSameCameraSpace(near.GetTransform(), far.GetTransform()), {1, 0, 0}),
            1e-3);

  Vector3 place;
  // The spot of near is carried over to the camera of far, which gives x = 1, and from there along
  // the line of sight to the plane at z = 5.
  EXPECT_TRUE(UIUtils::TryGetFXPos(far, Plane::Through({0, 0, 5}, {0, 0, -1}), near, place));
  EXPECT_EQ(place, Vector3(1, 0, 5));
  // This plane runs parallel to the line of sight and is never met. The result is reset, so the
  // earlier place can't be taken for an answer.
  EXPECT_FALSE(UIUtils::TryGetFXPos(far, Plane::Through({0, 0, 5}, {0, 1, 0}), near, place));
  EXPECT_EQ(place, Vector3());
  // The answer is kept until its camera is gone.
  world.DestroyNow(other);
  EXPECT_EQ(UIUtils::GetCamera(far), nullptr);
  // Without a camera for the target, the position is handed back unchanged.
  EXPECT_EQ(UIUtils::CalcPosAtSameCameraSpace(near.GetTransform(), far.GetTransform()), Vector3(0.5f, 0, 0));
}

TEST_F(LookupTest, LaysOutAndReplays) {
  SceneObject& object = world.CreateObject("list", &panel.GetTransform());
  int32_t done = 0;
  // Without a layout component there is nothing to arrange, which is reported as false.
  EXPECT_FALSE(UIUtils::Reposition(object, {}, true));
  object.AddComponent<engine::ui::Grid>();
  auto& table = object.AddComponent<engine::ui::Table>();
  Step();
  EXPECT_TRUE(UIUtils::Reposition(
      object, [&] { ++done; }, false));
  EXPECT_TRUE(table.onReposition);
  // The layout is put off to the next frame, and the callback waits for it.
  EXPECT_EQ(done, 0);
  Step();
  EXPECT_EQ(done, 1);
  EXPECT_TRUE(UIUtils::Reposition(object, {}, true));
  // The layout done at once must not call the earlier callback again.
  EXPECT_EQ(done, 1);

  auto& tween = engine::ui::TweenPosition::Begin(object, 1, {10, 0, 0});
  Step(2);
  Step(2);
  EXPECT_FALSE(tween.IsEnabled());
  UIUtils::ReplayTween(object);
  EXPECT_TRUE(tween.IsEnabled());
  // Replaying puts the object back to the start at once, not just on the next frame.
  EXPECT_EQ(object.GetTransform().GetLocalPosition(), Vector3());
}

TEST_F(LookupTest, CopiesAControlInItsPlaceAndFocusesIt) {
  SceneObject& control = world.CreateObject("control", &panel.GetTransform());
  control.GetTransform().SetLocalPosition({7, 8, 0});
  control.GetTransform().SetLocalScale({2, 2, 2});
  for (const char* name : {"Focus", "Deactive"}) world.CreateObject(name, &control.GetTransform());
  engine::Transform& copy = UIHelper::Clone(control.GetTransform());
  EXPECT_EQ(copy.GetParent(), &panel.GetTransform());
  EXPECT_EQ(copy.GetLocalPosition(), Vector3(7, 8, 0));
  EXPECT_EQ(copy.GetLocalScale(), Vector3(2, 2, 2));
  UIHelper::SetFocus(&copy, false);
  EXPECT_FALSE(copy.Find("Focus")->GetSceneObject().IsActiveSelf());
  EXPECT_TRUE(copy.Find("Deactive")->GetSceneObject().IsActiveSelf());
  // A missing control must be tolerated.
  UIHelper::SetFocus(nullptr, true);
}

TEST_F(LookupTest, AContainerKeepsWhatItNoLongerShows) {
  SceneObject& list = world.CreateObject("list", &panel.GetTransform());
  auto& grid = list.AddComponent<engine::ui::Grid>();
  SceneObject& control = world.CreateObject("control", &list.GetTransform());
  // The control serves as the pattern for the copies and stands in the same list.
  UIDynamicContainer container(&control.GetTransform());
  int32_t layouts = 0;
  grid.onReposition = [&] { ++layouts; };
  const auto show = [&](int32_t count) {
    container.Update(
        [=](const auto& next) {
          for (int32_t i = 0; i < count; ++i) next();
        },
        false);
    int32_t shown = 0;
    // Counts only active children, so neither the pattern nor spare copies may be left active.
    for (const auto* child : list.GetTransform().GetChildren())
      shown += child->GetSceneObject().IsActiveSelf();
    return shown;
  };
  EXPECT_EQ(show(5), 5);
  EXPECT_EQ(show(3), 3);
  // Both changes of the number caused a layout; the repeated 3 below causes none.
  EXPECT_EQ(layouts, 2);
  EXPECT_EQ(show(3), 3);
  EXPECT_EQ(layouts, 2);
  // The pattern and five copies: the two no longer shown are hidden and kept for later use.
  EXPECT_EQ(list.GetTransform().GetChildCount(), 6);
  container.Clear();
  EXPECT_EQ(container.count(), 0);
  // Without a pattern nothing can be made, so the function that fills the list must not even be
  // called.
  UIDynamicContainer(nullptr).Update([](const auto&) { FAIL(); }, true);
}

}  // namespace
}  // namespace interface
