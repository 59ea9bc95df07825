/*
 * Checks the helpers that scripts get for JSON values, game events and scene objects, by running
 * short Lua chunks and mostly comparing their answers as JSON text. Types are registered before
 * the Lua state that uses them is opened, so tests that need more types open a new state. Events
 * go through the Messenger that C++ code and scripts share, in both directions. The log is part of
 * what is checked: duplicate and unknown listeners are reported there, while unfit arguments throw
 * engine::ScriptError.
 */
#include <gmock/gmock.h>

#include "engine/World.h"
#include "engine/base/Log.h"
#include "engine/lua/LuaState.h"
#include "engine/scene/physics/EngineCollider.h"
#include "launcher/lobby/Login.h"
#include "script_bridge/JsonTableHelper.h"
#include "script_bridge/MessengerLuaHelper.h"
#include "script_bridge/UtilExForScripts.h"
#include "script_bridge/framework/LuaHelper.h"

namespace script_bridge {
namespace {

using core::Callback;
using core::Messenger;
using engine::Value;
using testing::HasSubstr;

class ScriptHelpersTest : public testing::Test {
 protected:
  // J and M are globals of this one state. A test that opens another state has to use the full
  // names.
  ScriptHelpersTest() {
    engine::Registry::Add<JsonTableHelper>();
    engine::Registry::Add<MessengerLuaHelper>();
    state.emplace();
    Run("J, M = JsonTableHelper, MessengerLuaHelper");
  }
  // Runs before the members are destroyed, so the listeners go while the Lua state that owns their
  // functions is still open.
  ~ScriptHelpersTest() override { Messenger::Cleanup(); }
  // Only the first result counts. Texts come back in JSON quotes, so a script's text "nil" cannot
  // be mistaken for no answer.
  std::string Run(const std::string& chunk) {
    const std::vector<Value> results = state->DoString(chunk, "=test");
    return results.empty() || results[0].IsNone() ? "nil" : results[0].To<engine::Json>().Write();
  }
  std::optional<engine::LuaState> state;
};

TEST_F(ScriptHelpersTest, WorkOnJsonInPlace) {
  // Without `local`, so that the chunks below can use both: `a` is 1, 2, 3 and then `o`.
  Run(R"(
    o, a = J.NewJsonObject(), J.NewJsonArray()
    o.x = 1 o.y = "two"
    for i = 1, 3 do J.ArrayInsert(a, i) end
    J.ArrayInsert(a, o))");
  // Callbacks get one list that counts from 0. Maps pass the key or element first and the index
  // last; reductions pass the result so far first, so "m" grows to "mx1" and then "mx1ytwo". Maps
  // leave out nil answers, and a reduction ends at the first one: `seen` stays "x". ArrayFindIf
  // returns a matching object, but nil for the matching number 2.
  const std::pair<const char*, const char*> cases[] = {
      {"J.ObjectPairs(o)", R"([["x",1],["y","two"]])"},
      {"J.ObjectValues(o)", R"([1,"two"])"},
      {"J.ContainsKey(o, 'x') and not J.ContainsKey(o, 'z')", "true"},
      {"J.ObjectMap(o, function(l) return l[0] .. l[2] end)", R"(["x0","y1"])"},
      {"J.ObjectMap(o, function() end)", "[]"},
      {"J.ObjectReduce(o, 'm', function(l) return l[0] .. l[1] .. l[2] end)", R"("mx1ytwo")"},
      {"J.ObjectReduce(o, 0, function(l) seen = l[1] end) == nil and seen", R"("x")"},
      {"J.ArrayFindIf(a, function(l) return l[0] == 2 end)", "nil"},
      {"J.ArrayFindIf(a, function(l) return l[0] == o end) == o", "true"},
      // Any answer but nil, false and 0 is a yes.
      {"J.ArrayFindIf(a, function(l) return l[0] == o and 'yes' or 0 end) == o", "true"},
      {"J.ArrayAllOf(a, function(l) return l end)", "true"},
      {"J.ArrayAllOf(a, function(l) return l[0] ~= nil end)", "true"},
      {"J.ArrayAllOf(a, function(l) return l[0] == 1 end)", "false"},
      {"J.ArrayAnyOf(a, function(l) return l[0] == 3 end)", "true"},
      {"J.ArrayAnyOf(J.NewJsonArray(), error)", "false"},
      {"J.ArrayIndexOf(a, 3)", "2"},
      {"J.ArrayIndexOf(a, o)", "3"},
      {"J.ArrayIndexOf(a, '3')", "-1"},
      {"J.ArrayMap(a, function(l) if l[1] < 2 then return l[0] * 10 end end)", "[10,20]"},
      {"J.ArrayReduce(a, 0, function(l) return l[1] == o and l[0] or l[0] + l[1] end)", "6"},
  };
  for (const auto& [expression, expected] : cases)
    EXPECT_EQ(Run(engine::Format("return {0}", expression)), expected) << expression;
  // The enumerator starts before the first entry, and asking again after the end still gives
  // false.
  EXPECT_EQ(Run(R"(
    local e, seen = J.GetEnumerator(o), ""
    while J.MoveNext(e) do seen = seen .. e.Current.Key .. tostring(e.Current.Value) end
    return seen .. tostring(J.MoveNext(e)))"),
            R"("x1ytwofalse")");
}

TEST_F(ScriptHelpersTest, ChangeJsonArrays) {
  // ArrayRemove takes out the first 1 only. ArrayRemoveIf keeps the matching number 2 but removes
  // the matching object, which leaves 3, 2, 1. ArrayEach counts from 0, so the inserts add 3 + 0,
  // 2 + 1 and 1 + 2.
  EXPECT_EQ(Run(R"(
    local a, o = J.NewJsonArray(), J.NewJsonObject()
    for _, v in ipairs{3, 1, 2, o, 1} do J.ArrayInsert(a, v) end
    J.ArrayRemove(a, 1)
    J.ArrayRemoveIf(a, function(l) return l[0] == 2 end)
    J.ArrayRemoveIf(a, function(l) return l[0] == o end)
    J.ArrayEach(a, function(e, i) if i < 3 then J.ArrayInsert(a, e + i) end end)
    return a)"),
            "[3,2,1,3,3,3]");
  // The answer of the comparison is cut to a whole number: 2.9 - 2 = 0.9 counts as 0, so 2.9 and 2
  // are equal and keep their order.
  EXPECT_EQ(Run(R"(
    sorted = J.NewJsonArray()
    for _, v in ipairs{2.9, 9, 2, 5, 1} do J.ArrayInsert(sorted, v) end
    J.ArraySortBy(sorted, function(l) return l[0] - l[1] end)
    return sorted)"),
            "[1,2.9,2,5,9]");
  // An order without sense, an error and a change in the middle of a walk do no harm.
  Run(R"(
    for i = 1, 100 do J.ArrayInsert(sorted, i) end
    J.ArraySortBy(sorted, function() return -1 end)
    assert(#sorted == 105)
    assert(not pcall(J.ArraySortBy, sorted, error) and #sorted == 105)
    local ok, message = pcall(J.ArrayMap, sorted, function() J.ArrayInsert(sorted, 1) end)
    assert(not ok and message:find("changed while it was walked")))");
}

TEST_F(ScriptHelpersTest, BroadcastToListenersOfTheGame) {
  std::string seen;
  Messenger::AddListener(core::Message<int32_t, std::string>{"a"},
                         Callback<int32_t, std::string>([&](int32_t number, const std::string& text) {
                           seen += engine::Format("{0}{1}", number, text);
                         }));
  // The listener's types decide the conversion, so 2.5 arrives as 2. An event without listeners
  // takes any arguments.
  Run("M.Broadcast('a', 2.5, 'x') M.Broadcast('nobody', 1, 2, 3, 4)");
  EXPECT_EQ(seen, "2x");
  EXPECT_THROW(Run("M.Broadcast('a', 1)"), engine::ScriptError);
  EXPECT_THROW(Run("M.Broadcast('a', {}, 'x')"), engine::ScriptError);
}

TEST_F(ScriptHelpersTest, SubscribeOnceForEachFunction) {
  const engine::LogCapture log;
  Run(R"(
    seen = ""
    function f(...) seen = seen .. "f" .. select("#", ...) end
    me = {name = "me"}
    function me.g(self, a) seen = seen .. self.name .. a end
    M.AddListener("a", 1, f)
    M.AddListener("b", 4, f)
    M.AddListener("a", 1, me.g, me)
    M.AddListener("c", 0, f, me)
    M.AddListener("d", 4, f, me) M.AddListener("d", 5, f) M.AddListenerOnce("d", 4, f))");
  EXPECT_TRUE(log.Lines().empty());
  Messenger::Broadcast(core::Message<int>{"a"}, 7);
  Messenger::Broadcast(core::Message<int, int, int, int>{"b"}, 1, 2, 3, 4);
  Messenger::Broadcast(core::Message<int, int, int, int>{"d"}, 1, 2, 3, 4);
  // "a" adds f1 and me7, where the receiver comes as the first argument, and "b" adds f4. "d" adds
  // nothing: four arguments with a receiver, five arguments, and four for a single broadcast are
  // passed over without a log line.
  EXPECT_EQ(Run("local s = seen seen = '' return s"), R"("f1me7f4")");

  // The function alone makes a duplicate; another receiver does not help.
  Run("M.AddListener('a', 1, f, {})");
  EXPECT_TRUE(log.Contains("Duplicated listener for event: a, callstack: "));
  EXPECT_THAT(log.Lines().back().text, HasSubstr("test:1: in main chunk"));
  // Removing by receiver drops me.g from "a" and f from "c", so only f on "a" is left to answer.
  Run("M.RemoveListener('b', f) M.RemoveListenersByReceiver(me)");
  Messenger::Broadcast(core::Message<int>{"b"}, 1);
  Messenger::Broadcast(core::Message<>{"c"});
  Messenger::Broadcast(core::Message<int>{"a"}, 7);
  EXPECT_EQ(Run("local s = seen seen = '' return s"), R"("f1")");
  EXPECT_EQ(log.Lines().size(), 1u);
  Run("M.RemoveListener('b', f)");
  EXPECT_TRUE(log.Contains("Removing listener not registered! event=b, lua stack:"));

  // What the event bus refuses is not on record.
  EXPECT_THROW(Run("M.AddListener('a', 2, me.g)"), engine::ScriptError);
  // The refused me.g must not have been remembered, or adding it now would log a duplicate. It
  // fits once f, which takes one argument, is gone.
  Run("M.RemoveListener('a', f) M.AddListener('a', 2, me.g) M.RemoveListener('a', me.g)");
  EXPECT_EQ(log.Lines().size(), 2u);
}

TEST_F(ScriptHelpersTest, ListenForOneBroadcast) {
  const engine::LogCapture log;
  // The listener has to be taken off before it is called, since f broadcasts the same event and
  // would otherwise call itself without end. RemoveListener does not find it and leaves it
  // subscribed.
  Run("n = 0 function f() n = n + 1 M.Broadcast('a', 1) end M.AddListenerOnce('a', 1, f) "
      "M.RemoveListener('a', f)");
  EXPECT_TRUE(log.Contains("Removing listener not registered! event=a"));
  Messenger::Broadcast(core::Message<int>{"a"}, 7);
  Messenger::Broadcast(core::Message<int>{"a"}, 7);
  EXPECT_EQ(Run("return n"), "1");
  // Still in the list of the broadcast around the one that calls it.
  Run("once = 0 again = true M.AddListener('b', 0, function() if again then again = false M.Broadcast('b') "
      "end end) "
      "M.AddListenerOnce('b', 0, function() once = once + 1 end)");
  Messenger::Broadcast(core::Message<>{"b"});
  // The inner broadcast has used the listener up, so the outer one must skip it.
  EXPECT_EQ(Run("return once"), "1");
  // A runtime that has closed no longer listens.
  Run("M.AddListener('a', 1, f)");
  state.reset();
  Messenger::Broadcast(core::Message<int>{"a"}, 7);
}

TEST_F(ScriptHelpersTest, LabelTheBuildingsOfALobby) {
  engine::World world;
  engine::Registry::Add<launcher::LobbyBuilding>();
  engine::Registry::Add<ScriptFramework::LuaHelper>();
  state.emplace();
  Run(R"(MessengerLuaHelper.AddListener("OnAddBuildingHudText", 2, function(building, place)
    local named = ScriptFramework.LuaHelper.GetComponent(building, "LobbyBuilding")
    label = named.buildingName .. named.buildingNameLocalizeKey .. place.gameObject.name
  end))");
  // The names are filled in before the building announces itself, so the listener can already read
  // them.
  world.CreateObject("mill").AddComponent(
      engine::TypeOf<launcher::LobbyBuilding>(), [](engine::Object& made) {
        static_cast<launcher::LobbyBuilding&>(made).buildingName = "Mill";
        static_cast<launcher::LobbyBuilding&>(made).buildingNameLocalizeKey = "/key/";
      });
  EXPECT_EQ(Run("return label"), R"("Mill/key/mill")");
}

TEST_F(ScriptHelpersTest, AskAboutObjectsInTheScene) {
  engine::World world;
  engine::Registry::Add<engine::Transform>();
  engine::Registry::Add<engine::SphereCollider>();
  engine::Registry::Add<UtilExForScripts>();
  state.emplace();
  engine::SceneObject& target = world.CreateObject("target");
  engine::SceneObject& self = world.CreateObject("self");
  self.GetTransform().SetPosition({0, 0, 2});
  target.AddComponent<engine::SphereCollider>().isTrigger = true;
  world.CreateObject("body", &target.GetTransform()).AddComponent<engine::SphereCollider>().radius = 3;
  const engine::ScriptFunction check = state
                                           ->DoString(R"(
    return function(self, target, go)
      local front, back = UtilEx.IsInFrontOf(self, target, 0.5), UtilEx.IsInBackOf(self, target, 0.5)
      local same = UtilEx.IsInFrontOf(self, self, -1)
      local body = UtilEx.GetInteractiveCollider(go)
      return table.concat({tostring(front), tostring(back), tostring(same), tostring(UtilEx.IsValid(go)),
                           tostring(UtilEx.IsValid(body)), UtilEx.GetColliderHeight(body)}, " ")
    end)",
                                                      "=test")[0]
                                           .To<engine::ScriptFunction>();
  const Value arguments[] = {Value::Of(&self.GetTransform()), Value::Of(&target.GetTransform()),
                             Value::Of(&target)};
  // The target looks along +z and `self` is 2 ahead of it. The trigger is passed over for the
  // child's sphere, whose height is 2 * 3 = 6.
  EXPECT_EQ(check.CallOne(arguments).To<std::string>(), "true false false true true 6");
}

}  // namespace
}  // namespace script_bridge
