/*
 * Runs Lua chunks against a real world and checks which callbacks the script components make, in
 * which order and in which frame. The scripts append words to one Lua global; a test steps the
 * world with Frame and then drains that text, so an expected string covers just what was noted
 * since the last drain. Errors raised during a frame are looked for in a captured log.
 */
#include <gmock/gmock.h>

#include "engine/World.h"
#include "engine/base/Log.h"
#include "engine/lua/LuaState.h"
#include "engine/lua/ScriptBehaviour.h"
#include "engine/lua/ScriptLooper.h"
#include "engine/lua/ScriptRoutines.h"

namespace engine {
namespace {

class ScriptComponentTest : public testing::Test {
 protected:
  ScriptComponentTest() {
    Registry::Add<ScriptBehaviour>();
    Registry::Add<ScriptLooper>();
    state.DoString("calls = '' function note(text) calls = calls .. text .. ' ' end", "=test");
  }
  // What the scripts noted since the last time.
  std::string Taken() { return state.DoString("local c = calls calls = '' return c", "=test")[0].ToText(); }
  void SetGlobal(std::string_view name, Value value) { state.Get("_G").As<ScriptTable>()->Set(name, value); }
  // Declared before the state, so the state is destroyed first and the world's components outlive
  // it.
  World world;
  LuaState state;
};

TEST_F(ScriptComponentTest, ABehaviourForwardsItsCallbacks) {
  // The count starts at 1 in OnCreated and rises with each note, so the digits prove the order and
  // would reveal a callback that ran twice.
  state.DoString(R"(
    Door = {}
    for _, name in ipairs{"OnEnabled", "OnStarted", "OnFrame", "OnDisabled", "OnDestroyed"} do
      Door[name] = function(self, seconds)
        note(self.name .. self.count .. name .. (seconds or ""))
        self.count = self.count + 1
      end
    end
    function Door:OnCreated() self.name, self.count = self.component.gameObject.name, 1 end
    package.preload["ui.Door"] = function() return Door end)",
                 "=test");
  for (const std::string script : {"Door", "ui.Door"}) {
    SceneObject& object = world.CreateBlank("a");
    object.AddComponent<ScriptBehaviour>().SetScript(script);
    world.Place(object);
    world.Frame(0.5);
    object.SetActive(false);
    EXPECT_EQ(Taken(), "a1OnEnabled a2OnStarted a3OnFrame0.5 a4OnDisabled ");
    world.Destroy(object);
    world.Frame(0.5);
    EXPECT_EQ(Taken(), "a5OnDestroyed ");
  }
  const LogCapture log;
  world.CreateObject("b").AddComponent<ScriptBehaviour>().SetScript("late");
  EXPECT_TRUE(log.Contains("Engine.ScriptBehaviour on [b]: "));
  world.Frame(0.1);
}

TEST_F(ScriptComponentTest, ALooperCallsFunctionsEachFrame) {
  SceneObject& object = world.CreateObject("a");
  SetGlobal("looper", Value::Of(&object.AddComponent<ScriptLooper>()));
  // The failing function is added first to show that the later ones still run. view.Update removes
  // itself while the looper is calling it, so it is heard in one frame only.
  state.DoString(R"(
    local view = {name = "view"}
    function view.Update(self, seconds) note(self.name .. seconds) looper.Update:Remove(view.Update, view) end
    looper.Update:Add(function() error("broken") end)
    looper.Update:Add(view.Update, view)
    looper.LateUpdate:Add(function() note("late") end)
    looper.FixedUpdate:Add(function() note("fixed") end))",
                 "=test");
  const LogCapture log;
  world.Frame(0);
  EXPECT_EQ(Taken(), "view0 late ");
  EXPECT_TRUE(log.Contains("test:4: broken"));
  // Three fixed steps fit into 0.0625 seconds, while the frame of 0 seconds had none.
  world.Frame(0.0625);
  EXPECT_EQ(Taken(), "fixed fixed fixed late ");
  state.Close();
  world.Frame(0.0625);
}

TEST_F(ScriptComponentTest, RoutinesWaitAndEnd) {
  SceneObject& object = world.CreateObject("a");
  HostScriptRoutines(object.AddComponent<ScriptLooper>());
  // Start runs a routine up to its first yield at once, hence "one" before any frame. The plain
  // yield ends in the frame at 0.5 seconds, the wait of 1 second lasts from there to 1.5, and the
  // routine that waits for the first goes on in that same frame.
  state.DoString(R"(
    local first = Engine.Routine.Start(function()
      note("one") coroutine.yield()
      note("two") coroutine.yield(1)
      note("three")
    end)
    second = Engine.Routine.Start(function()
      coroutine.yield(first)
      note("after") coroutine.yield(function() return open end)
      note("open")
      while true do coroutine.yield() note("again") end
    end)
    Engine.Routine.Start(function() coroutine.yield() error("broken") end))",
                 "=test");
  EXPECT_EQ(Taken(), "one ");
  const LogCapture log;
  world.Frame(0.5);
  EXPECT_EQ(Taken(), "two ");
  EXPECT_TRUE(log.Contains("test:13: broken"));
  world.Frame(0.5);
  EXPECT_EQ(Taken(), "");
  world.Frame(0.5);
  EXPECT_EQ(Taken(), "three after ");
  // A result of 0 must keep the routine waiting, although Lua's own conditions count 0 as true.
  SetGlobal("open", Value::Of(0));
  world.Frame(0.5);
  EXPECT_EQ(Taken(), "");
  SetGlobal("open", Value::Of("yes"));
  world.Frame(0.5);
  EXPECT_EQ(Taken(), "open ");
  world.Frame(0.5);
  EXPECT_EQ(Taken(), "again ");
  state.DoString("assert(second.running) second:Stop() assert(not second.running)", "=test");
  world.Frame(0.5);
  EXPECT_EQ(Taken(), "");
  // A wait for nothing that ends is an error at that line.
  state.DoString(
      "Engine.Routine.Start(function() coroutine.yield()\n coroutine.yield('x') end)\n"
      "Engine.Routine.Start(function() coroutine.yield()\n return coroutine.yield({}) end)",
      "=test");
  world.Frame(0.5);
  EXPECT_TRUE(log.Contains("test:2: a routine can't wait for a value of type text"));
  EXPECT_TRUE(log.Contains("test:3: a routine can't wait for a value of type Engine.Table"));
  state.DoString("Engine.Routine.Start(function() coroutine.yield() note('never') end)", "=test");
  // Routines end with the object that hosts them, and a later Start throws to the caller.
  world.DestroyNow(object);
  world.Frame(0.5);
  EXPECT_EQ(Taken(), "");
  EXPECT_THROW(state.DoString("Engine.Routine.Start(print)", "=test"), ScriptError);
}

}  // namespace
}  // namespace engine
