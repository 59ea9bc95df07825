/*
 * Checks the life of objects, components and scenes in a World, above all when callbacks change
 * the world that is calling them. Recorder appends each callback to the shared list calls and runs
 * an optional action in the one named by when; a test then compares the list, which Taken also
 * empties. Objects run through created, enabled, started, frame and late, and end with disabled
 * and destroyed. Destroy takes an object out of sight at once but leaves the end callbacks to the
 * next Frame or Settle, while DestroyNow runs them before it returns. Later tests cover errors,
 * look-ups, transforms and persistent objects.
 */
#include "engine/World.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <thread>

#include "engine/Instantiate.h"
#include "engine/base/Log.h"

namespace engine {
namespace {

using testing::ElementsAre;

// Shared by all recorders of all worlds, so the fixture clears it before each test.
std::vector<std::string> calls;

// Records all callbacks that it receives. A test can set an action that runs in one of them.
class Recorder : public Component {
 public:
  static void Describe(TypeBuilder<Recorder>& type) {
    type.Name("Test.Recorder").Base<Component>();
    // Registered by name so that SendMessage can reach it.
    type.Method("Say", [](Recorder& self, std::string word) { self.Note(word); });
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

  // Notes the call before it runs the action, so whatever the action triggers is listed after its
  // cause. The action may note other words, but noting the same one as when would run it again.
  void Note(const std::string& what) {
    calls.push_back(GetSceneObject().GetName() + "." + what);
    if (what == when) action(*this);
  }
  // These outlast a test. The fixture clears when, so an action left by an earlier test, whose
  // captured locals are gone, does not run.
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
  // Returns the calls since the last time and leaves the list empty, so each check sees only its
  // own step.
  std::vector<std::string> Taken() { return std::exchange(calls, {}); }
  World world;
};

TEST_F(WorldTest, CallsBackInOrder) {
  SceneObject& object = world.CreateBlank("a");
  object.AddComponent<Recorder>();
  SceneObject& child = world.CreateBlank("b", &object.GetTransform());
  child.AddComponent<Recorder>();
  // Blank objects get no callbacks until Place puts their tree into the world.
  EXPECT_THAT(Taken(), ElementsAre());
  world.Place(object);
  // The whole tree is created before any of it is enabled, so OnEnabled can rely on objects
  // further down.
  EXPECT_THAT(Taken(), ElementsAre("a.created", "b.created", "a.enabled", "b.enabled"));
  world.Frame(0.1);
  EXPECT_THAT(Taken(), ElementsAre("a.started", "b.started", "a.frame", "b.frame", "a.late", "b.late"));
  object.SetActive(false);
  world.Frame(0.1);
  // Switching off the parent disables the child too, and the frame then passes both by.
  EXPECT_THAT(Taken(), ElementsAre("a.disabled", "b.disabled"));
  object.SetActive(true);
  child.GetComponent<Recorder>()->SetEnabled(false);
  world.Frame(0.1);
  // Started does not come a second time. The child is enabled with its parent and then disabled by
  // its own switch, so it gets no frame.
  EXPECT_THAT(Taken(), ElementsAre("a.enabled", "b.enabled", "b.disabled", "a.frame", "a.late"));
  world.Pause(true);
  world.Quit();
  world.Destroy(object);
  // Destroy has been called, but its callbacks have not come yet.
  EXPECT_THAT(Taken(), ElementsAre("a.paused", "b.paused", "a.quit", "b.quit"));
  world.Frame(0.1);
  // The child has no "disabled" here because it already was. Neither object gets another frame.
  EXPECT_THAT(Taken(), ElementsAre("a.disabled", "a.destroyed", "b.destroyed"));
}

// Whatever callback ends its own object, the call goes on safely and the object is gone for everybody else.
TEST_F(WorldTest, AnObjectMayEndInsideAnyOfItsCallbacks) {
  for (const std::string when : {"created", "enabled", "started", "frame", "late", "disabled", "destroyed"}) {
    Ref<SceneObject> seen;
    Recorder::when = when;
    // Destroying clears references at once, except during the end callbacks, where they still
    // work. The object itself stays in memory until its callback has returned, so it can still be
    // renamed.
    Recorder::action = [&](Recorder& self) {
      seen = &self.GetSceneObject();
      world.Destroy(self.GetSceneObject());
      EXPECT_EQ(seen != nullptr, when == "disabled" || when == "destroyed") << when;
      self.GetSceneObject().SetName("still readable");
    };
    SceneObject& object = world.CreateObject("x");
    const Ref<SceneObject> kept(&object);
    const Ref<Recorder> component(&object.AddComponent<Recorder>());
    world.Frame(0.1);
    // In the first five cases the object has already ended itself. For "disabled" and "destroyed"
    // it must be ended from here, or the callback would never come.
    if (kept) world.Destroy(*kept);
    world.Frame(0.1);
    EXPECT_FALSE(kept) << when;
    EXPECT_FALSE(component) << when;
    EXPECT_EQ(world.Find("x"), nullptr) << when;
  }
}

// Every callback may change the hierarchy it stands in; afterwards all of it is consistent and still runs.
TEST_F(WorldTest, AnyCallbackMayRebuildItsSurroundings) {
  const std::pair<const char*, std::function<void(Recorder&)>> changes[] = {
      {"toggles its object",
       [](Recorder& self) {
         // Disables and enables the very component whose callback is running.
         self.GetSceneObject().SetActive(false);
         self.GetSceneObject().SetActive(true);
       }},
      {"moves below an inactive object and back",
       [&](Recorder& self) {
         SceneObject& off = world.CreateObject("off");
         off.SetActive(false);
         Transform* const parent = self.GetTransform().GetParent();
         self.GetTransform().SetParent(&off.GetTransform());
         // Moving below the inactive object disables the component, and moving back enables it. It
         // must have left before that object is destroyed, or it would end too.
         self.GetTransform().SetParent(parent);
         world.Destroy(off);
       }},
      {"replaces its sibling",
       [&](Recorder& self) {
         Transform& parent = *self.GetTransform().GetParent();
         // The recorder that acts is child 0, so child 1 is its sibling. It goes at once, perhaps
         // while the world is still going through the same children.
         if (parent.GetChildCount() > 1) world.DestroyNow(parent.GetChild(1).GetSceneObject());
         world.CreateObject("c", &parent).AddComponent<Derived>();
       }},
      {"adds components",
       [](Recorder& self) {
         if (self.GetSceneObject().GetComponents<Derived>().size() < 3)
           self.GetSceneObject().AddComponent<Derived>();
       }},
  };
  for (const auto& [what, change] : changes) {
    for (const std::string when : {"created", "enabled", "started", "frame", "late", "disabled"}) {
      SCOPED_TRACE(std::string(what) + " when " + when);
      SceneObject& root = world.CreateBlank("root");
      SceneObject& first = world.CreateBlank("a", &root.GetTransform());
      first.AddComponent<Recorder>();
      world.CreateBlank("b", &root.GetTransform()).AddComponent<Recorder>();
      int depth = 0;
      Recorder::when = when;
      Recorder::action = [&](Recorder& self) {
        // Only "a" acts, and only once, because the change itself can cause the same callback
        // again. The name is tested first, so depth counts the callbacks of "a" alone.
        if (self.GetSceneObject().GetName() != "a" || ++depth > 1) return;
        change(self);
      };
      world.Place(root);
      world.Frame(0.1);
      // Switching off and on makes sure that "disabled" occurs as well.
      first.SetActive(false);
      first.SetActive(true);
      world.Frame(0.1);
      EXPECT_GE(depth, 1);
      // Ends the interference, so that the next frame shows the plain state.
      Recorder::when.clear();
      Taken();
      world.Frame(0.1);
      // Counts derived recorders too. Each change leaves at least two: "a" and either its sibling
      // or the replacement.
      const size_t running = root.GetComponentsInChildren<Recorder>().size();
      EXPECT_GE(running, 2u);
      const auto taken = Taken();
      // Each component must run exactly once, so a lost or doubled entry shows as a wrong count.
      // "late" does not end in "frame" and is left out.
      EXPECT_EQ(std::ranges::count_if(taken, [](auto& call) { return call.ends_with("frame"); }),
                static_cast<ptrdiff_t>(running));
      world.DestroyNow(root);
      const auto end = Taken();
      // Everything that ran must also end once, with one "disabled" and one "destroyed" each.
      EXPECT_EQ(std::ranges::count_if(end, [](auto& call) { return call.ends_with("disabled"); }),
                static_cast<ptrdiff_t>(running));
      EXPECT_EQ(std::ranges::count_if(end, [](auto& call) { return call.ends_with("destroyed"); }),
                static_cast<ptrdiff_t>(running));
    }
  }
}

TEST_F(WorldTest, WhatSwitchesItselfOffWhenCreatedIsEnabledLater) {
  Recorder::when = "created";
  Recorder::action = [](Recorder& self) { self.GetSceneObject().SetActive(false); };
  SceneObject& object = world.CreateObject("a");
  Recorder& component = object.AddComponent<Recorder>();
  world.Frame(0.1);
  // Created has run, but enabled and started are held back while the object is off, even through a
  // frame.
  EXPECT_THAT(Taken(), ElementsAre("a.created"));
  object.SetActive(true);
  EXPECT_THAT(Taken(), ElementsAre("a.enabled"));
  // The same for its own switch, which may not enable it before its creation is over.
  Recorder::action = [](Recorder& self) {
    self.SetEnabled(false);
    self.SetEnabled(true);
    self.Note("end of creation");
  };
  component.SetEnabled(false);
  Taken();
  object.AddComponent<Recorder>();
  // Both switches were thrown inside OnCreated, yet "enabled" comes once and only after that
  // callback has finished.
  EXPECT_THAT(Taken(), ElementsAre("a.created", "a.end of creation", "a.enabled"));
}

TEST_F(WorldTest, ADestroyedTreeIsDisabledWholeBeforeItsFirstDestroyedCallback) {
  SceneObject& parent = world.CreateObject("a");
  SceneObject& child = world.CreateObject("b", &parent.GetTransform());
  parent.AddComponent<Recorder>();
  child.AddComponent<Recorder>();
  Taken();
  world.Destroy(child);
  world.Destroy(parent);
  // A second Destroy of the same object changes nothing; "b" still gets its end callbacks once.
  world.Destroy(child);
  // An object that waits for its end no longer counts as a child.
  EXPECT_EQ(parent.GetTransform().GetChildCount(), 0u);
  // The parent is already ending, so the new object must not end with it. It becomes a root, as
  // the look-up of "/c" shows.
  world.CreateObject("c", &parent.GetTransform()).AddComponent<Recorder>();
  // A component added to an ending object gets no callbacks, and moving an ending object does not
  // save it.
  parent.AddComponent<Recorder>();
  child.GetTransform().SetParent(nullptr);
  EXPECT_THAT(Taken(), ElementsAre("c.created", "c.enabled"));
  world.Frame(0.1);
  // The frame runs first and the ends follow in the order of the Destroy calls.
  EXPECT_THAT(Taken(), ElementsAre("c.started", "c.frame", "c.late", "b.disabled", "b.destroyed",
                                   "a.disabled", "a.destroyed"));
  EXPECT_NE(world.Find("/c"), nullptr);

  SceneObject& root = world.CreateObject("root");
  for (const char* name : {"x", "y"}) world.CreateObject(name, &root.GetTransform()).AddComponent<Recorder>();
  Taken();
  world.DestroyNow(root);
  // The siblings are both disabled before either is destroyed.
  EXPECT_THAT(Taken(), ElementsAre("x.disabled", "y.disabled", "x.destroyed", "y.destroyed"));
}

TEST_F(WorldTest, EndCallbacksFindWhatEndedWithThem) {
  SceneObject& object = world.CreateObject("a");
  SceneObject& child = world.CreateObject("b", &object.GetTransform());
  const Ref<Recorder> one(&object.AddComponent<Recorder>()), other(&child.AddComponent<Recorder>());
  // Binds the delegate to a third recorder, on the child.
  const Delegate<void(const std::string&)> event(&child.AddComponent<Recorder>(), &Recorder::Note);
  Recorder::when = "destroyed";
  int found = 0;
  Recorder::action = [&](Recorder& self) {
    // While ends are being called, references to everything that ends together work again, but
    // IsAlive is false and the delegate counts as empty.
    found += one && other && Ref<Recorder>(&self) && !self.IsAlive() && !event;
    // Destroying what is already ending must neither fail nor repeat its callbacks.
    world.DestroyNow(*other);
  };
  world.Destroy(object);
  // Outside the end callbacks the references are empty, both before and after Settle.
  EXPECT_TRUE(!one && !other);
  world.Settle();
  EXPECT_TRUE(!one && !other);
  // One for each of the three recorders.
  EXPECT_EQ(found, 3);
}

// A picture is taken after each frame, so it must not show objects that were never called.
TEST_F(WorldTest, ObjectsThatAppearInAFrameAreCalledBeforeItEnds) {
  world.CreateObject("opener").AddComponent<Recorder>();
  SceneObject& again = world.CreateObject("again");
  again.AddComponent<Recorder>();
  world.Frame(0.1);
  // Has run in a frame before, so it will be enabled again but not started again.
  again.SetActive(false);
  Taken();
  std::vector<float> deltas;
  Recorder::when = "frame";
  Recorder::action = [&](Recorder& self) {
    deltas.push_back(world.GetTime().delta);
    if (self.GetSceneObject().GetName() != "opener") return;
    again.SetActive(true);
    world.CreateObject("new").AddComponent<Recorder>();
  };
  world.Frame(0.1);
  // "again" still joins the late pass of the running frame, while "new" is not started yet. A
  // second round then starts "new" and gives both their frame and late calls, which is why
  // "again.late" appears twice.
  EXPECT_THAT(Taken(),
              ElementsAre("opener.frame", "again.enabled", "new.created", "new.enabled", "opener.late",
                          "again.late", "new.started", "again.frame", "new.frame", "again.late", "new.late"));
  // Only the opener sees 0.1; the second round has a delta of 0.
  EXPECT_THAT(deltas, ElementsAre(0.1f, 0, 0)) << "they were not there while time passed";
}

TEST_F(WorldTest, SettlesUntilNothingIsDue) {
  SceneObject& old = world.CreateObject("old");
  old.AddComponent<Recorder>();
  world.Frame(0.1);
  Taken();
  Recorder::when = "destroyed";
  Recorder::action = [&](Recorder& self) {
    // The end of "next" arrives here too, and without this return it would create objects without
    // end.
    if (self.GetSceneObject().GetName() != "old") return;
    SceneObject& next = world.CreateObject("next");
    next.AddComponent<Recorder>();
    // Comes back into the pass that runs it.
    world.Settle();
    // Asked for inside the last callback that was due, so the outer Settle has to look again
    // before it returns.
    world.Destroy(next);
  };
  world.Destroy(old);
  world.Settle();
  // "next" is started although no frame ran, and it has ended by the time Settle returns.
  EXPECT_THAT(Taken(), ElementsAre("old.disabled", "old.destroyed", "next.created", "next.enabled",
                                   "next.started", "next.disabled", "next.destroyed"));
  world.Frame(0.1);
  EXPECT_THAT(Taken(), ElementsAre());
}

TEST_F(WorldTest, ASceneMayBeUnloadedFromInsideItself) {
  for (const std::string when : {"created", "enabled", "started", "frame", "disabled", "destroyed"}) {
    SCOPED_TRACE(when);
    Scene& scene = world.CreateScene("fight");
    // New objects go into the active scene, so "x" and "y" belong to the one that gets unloaded.
    world.SetActiveScene(scene);
    Recorder::when = when;
    Recorder::action = [&](Recorder& self) {
      world.UnloadScene(scene);
      // The scene can no longer be found by name, but it stays readable for the callback that
      // unloaded it.
      EXPECT_EQ(self.GetSceneObject().GetScene()->GetName(), "fight");
      EXPECT_EQ(world.FindScene("fight"), nullptr);
      // Must land in another scene, since it has to be there after this one is gone.
      world.CreateObject("made by a callback");
    };
    SceneObject& object = world.CreateObject("x");
    world.CreateObject("y");
    object.AddComponent<Recorder>();
    world.Frame(0.1);
    // For "disabled" and "destroyed" nothing has unloaded the scene so far. Doing it here brings
    // those callbacks, which then unload it a second time from inside.
    if (world.FindScene("fight")) world.UnloadScene(scene);
    world.Frame(0.1);
    EXPECT_EQ(world.FindScene("fight"), nullptr);
    EXPECT_EQ(world.Find("y"), nullptr);
    EXPECT_NE(world.Find("made by a callback"), nullptr);
  }
  // The world's first scene cannot be unloaded.
  EXPECT_THROW(world.UnloadScene(*world.GetScenes().front()), std::logic_error);
}

TEST(WorldEnd, ComesThoughCallbacksMakeNewObjects) {
  Registry::Add<Derived>();
  Recorder::when = "destroyed";
  // Each object that ends makes another, so a world that ended everything until nothing was left
  // would never finish.
  Recorder::action = [](Recorder&) { Service<World>().CreateObject("again").AddComponent<Recorder>(); };
  {
    World world;
    world.CreateObject("x").AddComponent<Recorder>();
  }
  EXPECT_FALSE(World::Exists());
}

TEST(WorldEnd, ComesThoughCallbacksUnloadScenes) {
  Registry::Add<Derived>();
  Recorder::when = "destroyed";
  Recorder::action = [](Recorder&) {
    World& world = Service<World>();
    for (const char* name : {"first", "second"}) {
      // A scene that is already unloaded is not found, so later callbacks skip it.
      if (Scene* const scene = world.FindScene(name)) world.UnloadScene(*scene);
    }
  };
  World world;
  world.CreateScene("first");
  world.SetActiveScene(world.CreateScene("second"));
  // Lies in "second", so its callback unloads its own scene while the world is ending. The test
  // passes if the destructor returns.
  world.CreateObject("x").AddComponent<Recorder>();
}

#ifndef NDEBUG
TEST(WorldDeathTest, AnotherThreadIsRefused) {
  World world;
  // The text is matched against what the dying process writes to its error output. The check
  // exists only in debug builds.
  EXPECT_DEATH(std::thread([&] { world.CreateObject("x"); }).join(), "main thread");
}
#endif

TEST_F(WorldTest, UsingAGoneReferenceIsALoggedError) {
  const LogCapture log;
  const Ref<SceneObject> object(&world.CreateObject("x"));
  world.DestroyNow(*object);
  EXPECT_THROW(object->GetName(), GoneReference);
  EXPECT_EQ(log.Lines().size(), 1u);
  // WasSet tells a reference whose object has gone from one that never had any.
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
  // The throwing component keeps its later callbacks, and the other object is not affected.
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
  // Hides "leaf" below it as well, so the look-ups that skip inactive objects find only the second
  // recorder.
  off.SetActive(false);
  EXPECT_EQ(root.GetComponentInChildren<Recorder>(), &second);
  EXPECT_EQ(root.GetComponentInChildren<Recorder>(true), &first);
  EXPECT_THAT(root.GetComponentsInChildren<Recorder>(true), ElementsAre(&first, &second));
  EXPECT_EQ(leaf.GetComponentInParent<Transform>(true), &leaf.GetTransform());
  // A path names every step, so the leaf below "off" does not match; a leading slash allows only
  // roots.
  EXPECT_EQ(world.Find("root/leaf"), &other);
  EXPECT_EQ(world.Find("/leaf"), nullptr);
  EXPECT_EQ(root.GetTransform().Find("off/leaf"), &leaf.GetTransform());
  // Searches by name at any depth and goes down into "off" before it reaches the sibling, although
  // "off" is inactive.
  EXPECT_EQ(root.GetTransform().FindInTree("leaf"), &leaf.GetTransform());
  const Value word = Value::Of("hello");
  EXPECT_TRUE(leaf.SendMessage("Say", {&word, 1}));
  // Only the object's own components get the message, not those of its children.
  EXPECT_FALSE(root.SendMessage("Say", {&word, 1}));
}

TEST_F(WorldTest, ComponentsAreFoundByLoadedSceneThenDepthFirst) {
  world.SetActiveScene(world.CreateScene("second"));
  SceneObject& late = world.CreateObject("late");
  // This scene was loaded before "second", so its objects come first although they are made later.
  world.SetActiveScene(*world.GetScenes()[1]);
  SceneObject& root = world.CreateObject("root");
  SceneObject& leaf = world.CreateObject("leaf", &root.GetTransform());
  SceneObject& next = world.CreateObject("next");
  std::vector<Recorder*> made;
  // Adds the components in the reverse of the expected order, so the result cannot come from the
  // order of creation.
  for (SceneObject* object : {&late, &next, &leaf, &root}) made.push_back(&object->AddComponent<Recorder>());
  EXPECT_THAT(world.FindComponents<Recorder>(), ElementsAre(made[3], made[2], made[1], made[0]));
  root.SetActive(false);
  // The inactive root hides its child too.
  EXPECT_THAT(world.FindComponents<Recorder>(), ElementsAre(made[1], made[0]));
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
  // The size in the world stays 1, and below a parent of scale 2 that takes a local scale of 0.5.
  EXPECT_EQ(child.GetLocalScale(), (Vector3{0.5f, 0.5f, 0.5f}));
  // The version rises although the pose in the world is the same, since the local values behind it
  // have changed.
  EXPECT_GT(child.GetPoseVersion(), version);
  // A transform cannot move below its own child, which would close a circle.
  EXPECT_THROW(parent.GetTransform().SetParent(&child), std::logic_error);
}

TEST_F(WorldTest, AParentWithoutSizeLosesNothingBelow) {
  Transform& parent = world.CreateObject("parent").GetTransform();
  Transform& child = world.CreateObject("child").GetTransform();
  child.SetPosition({5, 5, 5});
  // With a scale of zero no local position can be worked out from one in the world, as that would
  // divide by zero.
  parent.SetLocalScale({});
  child.SetParent(&parent);
  // Has no effect, so the local position stays at 5, 5, 5 and shows again once the parent has its
  // size back.
  child.SetPosition({1, 2, 3});
  const SceneObject& copy = Instantiate(child.GetSceneObject(), {1, 2, 3}, {}, &parent);
  parent.SetLocalScale(Vector3::One());
  // The position asked for could not be converted either, so the copy sits at its parent's origin.
  EXPECT_EQ(copy.GetTransform().GetPosition(), Vector3());
  EXPECT_EQ(child.GetPosition(), (Vector3{5, 5, 5}));
  EXPECT_EQ(child.GetLossyScale(), Vector3::One());
}

TEST_F(WorldTest, WhatPassesThroughAParentWithoutSizeKeepsItsOwn) {
  Transform &root = world.CreateObject("root").GetTransform(),
            &page = world.CreateObject("page").GetTransform(),
            &row = world.CreateObject("row").GetTransform();
  page.SetParent(&root, false);
  row.SetParent(&root, false);
  // The row now has a local scale of 1 and a size of 0.5 in the world.
  root.SetLocalScale({0.5f, 0.5f, 0.5f});
  page.SetLocalScale({});
  // Below the page the row's size in the world is 0. Working out the local scale from that on the
  // way back would give 0 / 0.5 = 0, and the row would stay invisible; it has to keep its 1.
  for (Transform* const parent : {&page, &root}) {
    row.SetParent(parent);
    EXPECT_EQ(row.GetLocalScale(), Vector3::One()) << parent->GetSceneObject().GetName();
  }
}

TEST_F(WorldTest, PersistentRootsOutliveTheirScene) {
  Scene& scene = world.CreateScene("fight");
  world.SetActiveScene(scene);
  const Ref<SceneObject> kept(&world.CreateObject("kept")), lost(&world.CreateObject("lost"));
  // Must come before the unloading, which clears the references to everything still in the scene
  // at once.
  world.KeepAcrossScenes(*kept);
  world.UnloadScene(scene);
  EXPECT_TRUE(kept);
  EXPECT_FALSE(lost);
  EXPECT_EQ(world.Find("kept"), kept.Get());
}

}  // namespace
}  // namespace engine
