/*
 * Runs Lua chunks against types registered from C++ and compares what comes back with values
 * worked out in C++. Types are registered first, then a LuaState or a LuaManager added through
 * Facade runs the chunks. To hand an object to a script, a chunk returns a function, which C++
 * then calls with that object. UtilEx and Facade are reached through static members, so what they
 * hold doesn't belong to a single test.
 */
#include <gtest/gtest.h>

#include "VTPackSystem/LuaManager.h"
#include "VTPackSystem/Types.h"
#include "core/ScriptTypes.h"
#include "core/UtilExRandom.h"
#include "engine/World.h"
#include "engine/base/Log.h"
#include "engine/lua/LuaState.h"
#include "launcher/framework/Facade.h"
#include "lockstep/states/BaseState.h"
#include "script_bridge/Types.h"
#include "script_bridge/UtilExForScripts.h"

namespace core {
namespace {

TEST(CoreTypes, ScriptsCalculateInFixedPoint) {
  RegisterScriptTypes();
  engine::Registry::Add<script_bridge::UtilExForScripts>();
  engine::LuaState lua;
  const auto run = [&](const char* chunk) { return lua.DoString(chunk, "test").at(0); };
  // LFloat keeps 10000 raw units to the whole: 1.5 * 2 + 1 is 4, half of that is 2, and 2 is raw
  // 20000. The added 1 and the divisor are plain Lua numbers, so the operators must accept those
  // as well.
  EXPECT_EQ(run("local L = Lockstep.Math.LFloat; return (L(1.5) * L(2) + 1) / 2")
                .As<Lockstep::Math::LFloat>()
                .RawValue(),
            20000);
  // The plain number stands on the left this time. 0.5 * 3 is 1.5, and ToInt drops the fraction.
  EXPECT_EQ(run("return (0.5 * Lockstep.Math.LFloat.three):ToInt()").ToInt32(), 1);
  EXPECT_TRUE(run("local L = Lockstep.Math.LFloat; return L.half < L.one and L(3) == L.three").ToBool());
  // A double can't hold 2^63 - 1 exactly, so this value must cross the bridge as a 64-bit integer.
  EXPECT_EQ(run("return Lockstep.Math.LFloat.MaxValue._val").ToInt64(), INT64_MAX);
  EXPECT_EQ(run("return Lockstep.Math.LFloat('', 5)._val").ToInt64(), 5000);
  // The script sets the seed to 1 again before it draws. Equal results show that both sides use
  // the same seed and the same generator.
  UtilEx::intSeed = 1;
  const int32_t draw = UtilEx::RandomRange(0, 99);
  EXPECT_EQ(run("UtilEx.intSeed = 1; return UtilEx.RandomRange(0, 99)").ToInt32(), draw);
  // A queue created for 1 keeps only the newest entry: 'b' pushes 'a' out.
  EXPECT_EQ(run("local q = QueueHelper.Create(1); QueueHelper.Enqueue(q, 'a'); QueueHelper.Enqueue(q, 'b'); "
                "return QueueHelper.Dequeue(q)")
                .ToText(),
            "b");
}

TEST(CoreTypes, ScriptsReachTheWholeToolbox) {
  RegisterScriptTypes();
  engine::Registry::Add<script_bridge::UtilExForScripts>();
  engine::World world;
  engine::LuaState lua;
  const auto call = [&](const char* chunk, const engine::Value& argument) {
    return lua.DoString(chunk, "test").at(0).As<engine::ScriptFunction>().CallOne({&argument, 1});
  };
  engine::Transform& root = world.CreateObject("root").GetTransform();
  // The height is meant in world units. Under a root scaled by 2 a local height of 3 would end up
  // at 6, so the pivot must make up for the scale.
  root.SetLocalScale({1, 2, 1});
  call("return function(t) UtilEx.GetFloatingPivot(t, 'Hud', 3) end", engine::Value::Of(&root));
  ASSERT_TRUE(root.Find("Hud"));
  EXPECT_EQ(root.Find("Hud")->GetPosition().y, 3);
  const char* const profiled =
      "return function(x) UtilEx.StopProfiler(UtilEx.StartProfiler('tag')) "
      "return UtilEx.ProfiledCb('tag', function() return x end)() end";
  EXPECT_EQ(call(profiled, engine::Value::Of(7)).ToInt32(), 7);
  // The two bytes give "0aff", and zeros on the left fill the text up to 32 digits.
  EXPECT_EQ(call("return UtilEx.toHexString", engine::Value::Of("\n\xFF")).ToText(),
            std::string(28, '0') + "0aff");
  // What may be left out may also be nil: no radius means everybody, no maximum 1.
  const char* const without =
      "return function(mode) return not UtilEx.FindCharacter({}, Lockstep.Math.LVector3.zero, nil, mode) "
      "and UtilEx.RandomRatio(nil) <= Lockstep.Math.LFloat.one end";
  EXPECT_TRUE(call(without, engine::Value::Of(0)).ToBool());
}

TEST(CoreTypes, ScriptsFillListsAndSearchThem) {
  struct Idle final : battle::BaseState {
    static void Describe(engine::TypeBuilder<Idle>& type) { type.Name("Test.Idle").Base<BaseState>(); }
    void Init(battle::AIBehaviors&, const InitParam*) override {}
    bool Reason(battle::AIBehaviors&) override { return true; }
    void Action(battle::AIBehaviors&) override {}
    void StateEnded(battle::AIBehaviors&) override {}
  };
  RegisterScriptTypes();
  engine::Registry::Add<script_bridge::UtilExForScripts>();
  engine::Registry::Add<Idle>();
  engine::World world;
  auto& states = world.CreateObject("states");
  // Both components have the same type and differ only by name, so the search below can't succeed
  // by type alone.
  states.AddComponent<Idle>().name = "Idle";
  states.AddComponent<Idle>().name = "Walk";
  engine::LuaState lua;
  const engine::Value list = engine::Value::Of(states.GetComponents<Idle>());
  // The list is filled in place and counts from 0, unlike a Lua table. Numbers are taken as raw
  // values: 12.5 becomes raw 12, not 125000.
  const engine::Value found = lua.DoString(R"(
    local list = Engine.Array()
    UtilEx.GetListLFloat({5, 12.5}, list)
    assert(#list == 2 and list[0].RawValue == 5 and list[1].RawValue == 12)
    return function(states) assert(not UtilEx.FindState(states, "Run")) return UtilEx.FindState(states, "Walk") end)",
                                           "test")
                                  .at(0)
                                  .As<engine::ScriptFunction>()
                                  .CallOne({&list, 1});
  EXPECT_EQ(found.As<Idle*>(), states.GetComponents<Idle>()[1]);
}

TEST(CoreTypes, ScriptsReachTheirOwnManager) {
  VTPackSystem::RegisterTypes();
  script_bridge::RegisterTypes();
  engine::World world;
  world.CreateObject("GameManager");
  using ScriptFramework::Facade;
  // AddManager returns a more general type; the cast holds because the type asked for is
  // LuaManager itself.
  auto& manager = static_cast<VTPackSystem::LuaManager&>(
      Facade::AddManager("LuaManager", engine::TypeOf<VTPackSystem::LuaManager>()));
  manager.InitStart();
  EXPECT_TRUE(manager
                  .DoString(R"(
    local manager = ScriptFramework.LuaHelper.GetLuaManager()
    manager:LuaGC()
    manager:DoString("function Add(a, b) return a + b end", "chunk")
    local first, second = manager.lua:DoString("return 1, 'two'", "chunk")
    assert(first == 1 and second == "two" and manager.loader:ReadFile("none") == nil)
    assert(manager.Init and manager.InitStart and manager.loader.Init)
    assert(manager.loader:LoadFileInLuaHolder("none") == nil)
    return manager:CallFunction("Add", {2, 3})[0] == 5 and manager.loop.Update ~= nil and
      ScriptFramework.LuaHelper.GetSoundManager() == nil)",
                            "test")
                  .ToBool());
  // There is one state of scripts. A second manager runs nothing, and takes nothing from the first.
  engine::LogCapture log;
  // The log is captured before the component is added, since the complaint comes while it is being
  // added.
  auto& second = world.CreateObject("second").AddComponent<VTPackSystem::LuaManager>();
  EXPECT_TRUE(log.Contains("There is a LuaManager already"));
  second.Init();
  second.InitStart();
  EXPECT_TRUE(second.DoString("return 1", "test").IsNone());
  EXPECT_FALSE(second.NewTable(0, 0));
  // The end of the second manager must not close the state that the first one uses, so the first
  // runs another chunk afterwards. Calling a function that doesn't exist gives nil there instead
  // of an error.
  world.DestroyNow(second);
  EXPECT_TRUE(
      manager
          .DoString("return ScriptFramework.LuaHelper.GetLuaManager():CallFunction('none', {}) == nil",
                    "test")
          .ToBool());
  // Facade is static and would otherwise still know a manager whose world ends with this test.
  Facade::Reset();
}

}  // namespace
}  // namespace core
