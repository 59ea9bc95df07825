#include "engine/World.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/base/Log.h"

namespace engine {
namespace {

using testing::ElementsAre;

std::vector<std::string> calls;

// Writes down each callback and runs one action at the callback of its choice.
class Recorder : public Component {
 public:
  static void Describe(TypeBuilder<Recorder>& type) {
    type.Name("Test.Recorder").Base<Component>();
    type.Method(
        "Say", +[](Recorder& self, std::string word) { self.Note(word); });
  }
  void OnCreated() override { Note("created"); }
  void OnEnabled() override { Note("enabled"); }
  void OnStarted() override { Note("started"); }
  void OnFrame() override { Note("frame"); }
  void OnLateFrame() override { Note("late"); }
  void OnDisabled() override { Note("disabled"); }
  void OnDestroyed() override { Note("destroyed"); }
  void OnPaused(bool) override { Note("paused"); }
  void OnQuit() override { Note("quit"); }

  void Note(const std::string& what) {
    calls.push_back(GetSceneObject().GetName() + "." + what);
    if (what == when) action(*this);
  }
  static inline std::string when;
  static inline std::function<void(Recorder&)> action;
};

class Derived : public Recorder {
 public:
  static void Describe(TypeBuilder<Derived>& type) { type.Name("Test.Derived").Base<Recorder>(); }
};

class WorldTest : public testing::Test {
 protected:
  WorldTest() {
    Registry::Add<Derived>();
    calls.clear();
    Recorder::when.clear();
  }
  std::vector<std::string> Taken() { return std::exchange(calls, {}); }
  World world;
};

TEST_F(WorldTest, CallsBackInOrder) {
  SceneObject& object = world.CreateBlank("a");
  object.AddComponent<Recorder>();
  SceneObject& child = world.CreateBlank("b", &object.GetTransform());
  child.AddComponent<Recorder>();
  EXPECT_THAT(Taken(), ElementsAre());
  world.Place(object);
  EXPECT_THAT(Taken(), ElementsAre("a.created", "b.created", "a.enabled", "b.enabled"));
  world.Frame(0.1);
  EXPECT_THAT(Taken(), ElementsAre("a.started", "b.started", "a.frame", "b.frame", "a.late", "b.late"));
  object.SetActive(false);
  world.Frame(0.1);
  EXPECT_THAT(Taken(), ElementsAre("a.disabled", "b.disabled"));
  object.SetActive(true);
  child.GetComponent<Recorder>()->SetEnabled(false);
  world.Frame(0.1);
  EXPECT_THAT(Taken(), ElementsAre("a.enabled", "b.enabled", "b.disabled", "a.frame", "a.late"));
  world.Pause(true);
  world.Quit();
  world.Destroy(object);
  EXPECT_THAT(Taken(), ElementsAre("a.paused", "b.paused", "a.quit", "b.quit"));
  world.Frame(0.1);
  EXPECT_THAT(Taken(), ElementsAre("a.disabled", "a.destroyed", "b.destroyed"));
}

// Whatever callback ends its own object, the call goes on safely and the object is gone for everybody else.
TEST_F(WorldTest, AnObjectMayEndInsideAnyOfItsCallbacks) {
  for (const std::string when : {"created", "enabled", "started", "frame", "late", "disabled", "destroyed"}) {
    Ref<SceneObject> seen;
    Recorder::when = when;
    Recorder::action = [&](Recorder& self) {
      seen = &self.GetSceneObject();
      world.Destroy(self.GetSceneObject());
      EXPECT_FALSE(seen) << when;
      self.GetSceneObject().SetName("still readable");
    };
    SceneObject& object = world.CreateObject("x");
    const Ref<SceneObject> kept(&object);
    const Ref<Recorder> component(&object.AddComponent<Recorder>());
    world.Frame(0.1);
    if (kept) world.Destroy(*kept);
    world.Frame(0.1);
    EXPECT_FALSE(kept) << when;
    EXPECT_FALSE(component) << when;
    EXPECT_EQ(world.Find("x"), nullptr) << when;
  }
}

TEST_F(WorldTest, UsingAGoneReferenceIsALoggedError) {
  const LogCapture log;
  const Ref<SceneObject> object(&world.CreateObject("x"));
  world.DestroyNow(*object);
  EXPECT_THROW(object->GetName(), GoneReference);
  EXPECT_EQ(log.Lines().size(), 1u);
  EXPECT_TRUE(object == nullptr && object.WasSet());
}

TEST_F(WorldTest, AnErrorInACallbackEndsOnlyThatCallback) {
  const LogCapture log;
  Recorder::when = "frame";
  Recorder::action = [](Recorder& self) {
    if (self.GetSceneObject().GetName() == "a") throw std::runtime_error("broken");
  };
  world.CreateObject("a").AddComponent<Recorder>();
  world.CreateObject("b").AddComponent<Recorder>();
  world.Frame(0.1);
  EXPECT_THAT(Taken(), testing::IsSupersetOf({"b.frame", "a.late"}));
  EXPECT_TRUE(log.Contains("Test.Recorder on [a]: broken"));
}

TEST_F(WorldTest, LookUpsMatchBasesAndFollowTheHierarchy) {
  SceneObject& root = world.CreateObject("root");
  SceneObject& off = world.CreateObject("off", &root.GetTransform());
  SceneObject& leaf = world.CreateObject("leaf", &off.GetTransform());
  SceneObject& other = world.CreateObject("leaf", &root.GetTransform());
  Derived& first = leaf.AddComponent<Derived>();
  Recorder& second = other.AddComponent<Recorder>();
  off.SetActive(false);
  EXPECT_EQ(root.GetComponentInChildren<Recorder>(), &second);
  EXPECT_EQ(root.GetComponentInChildren<Recorder>(true), &first);
  EXPECT_THAT(root.GetComponentsInChildren<Recorder>(true), ElementsAre(&first, &second));
  EXPECT_EQ(leaf.GetComponentInParent<Transform>(true), &leaf.GetTransform());
  EXPECT_EQ(world.Find("root/leaf"), &other);
  EXPECT_EQ(root.GetTransform().Find("off/leaf"), &leaf.GetTransform());
  EXPECT_EQ(root.GetTransform().FindInTree("leaf"), &leaf.GetTransform());
  const Value word = Value::Of("hello");
  EXPECT_TRUE(leaf.SendMessage("Say", {&word, 1}));
  EXPECT_FALSE(root.SendMessage("Say", {&word, 1}));
}

TEST_F(WorldTest, ReparentingKeepsTheWorldPose) {
  SceneObject& parent = world.CreateObject("parent");
  parent.GetTransform().SetPosition({1, 2, 3});
  parent.GetTransform().SetEulerAngles({0, 90, 0});
  parent.GetTransform().SetLocalScale({2, 2, 2});
  Transform& child = world.CreateObject("child").GetTransform();
  child.SetPosition({5, 5, 5});
  const uint64_t version = child.GetPoseVersion();
  child.SetParent(&parent.GetTransform());
  EXPECT_EQ(child.GetPosition(), (Vector3{5, 5, 5}));
  EXPECT_EQ(child.GetLossyScale(), Vector3::One());
  EXPECT_EQ(child.GetLocalScale(), (Vector3{0.5f, 0.5f, 0.5f}));
  EXPECT_GT(child.GetPoseVersion(), version);
  EXPECT_THROW(parent.GetTransform().SetParent(&child), std::logic_error);
}

TEST_F(WorldTest, PersistentRootsOutliveTheirScene) {
  Scene& scene = world.CreateScene("fight");
  world.SetActiveScene(scene);
  const Ref<SceneObject> kept(&world.CreateObject("kept")), lost(&world.CreateObject("lost"));
  world.KeepAcrossScenes(*kept);
  world.UnloadScene(scene);
  EXPECT_TRUE(kept);
  EXPECT_FALSE(lost);
  EXPECT_EQ(world.Find("kept"), kept.Get());
}

}  // namespace
}  // namespace engine
