// Calls functions and properties of the program from scripts, in the same way as real scripts do.
#include "app/GameStart.h"

#include <filesystem>
#include <thread>

#include "VTPackSystem/ResourceManager.h"
#include "VTPackSystem/Types.h"
#include "battle/data/MonsterDataManager.h"
#include "battle/data/StatusEffectDataManager.h"
#include "battle/effects/StatusEffect.h"
#include "battle/stage/events/SceneEvents.h"
#include "battle/stage/shop/WeaponStore.h"
#include "engine/Preferences.h"
#include "engine/Service.h"
#include "engine/base/Files.h"
#include "engine/lua/ScriptLooper.h"
#include "engine/lua/ScriptRoutines.h"
#include "interface/hud/widgets/RollingMessage.h"
#include "launcher/GameManager.h"
#include "launcher/LauncherManager.h"
#include "launcher/identity/AppData.h"
#include "net/PomeloClientManager.h"
#include "tests/battle/RoomArena.h"
#include "tests/support/TestFolder.h"

namespace app {
namespace {

using engine::Value;
using Lockstep::Collision::V;

// Each test puts C++ objects into Lua globals and then runs a script that asserts on them. The Lua
// state and the world come from the arena.
class ScriptMembers : public battle::RoomArena {
 protected:
  ScriptMembers() {
    // The tables are static and outlive a test, so they are emptied before and after each one.
    ClearTables();
    app::RegisterTypes();
    VTPackSystem::OpenTypes(lua);
    // near allows a difference below 0.01, raises is true when the call fails, and filled runs the
    // same function on a Lua table and on an Engine.Array and wants the same size from both.
    Lua(R"(
      V, Q, L = Lockstep.Math.LVector3, Lockstep.Math.LQuaternion, Lockstep.Math.LFloat
      function near(a, b) return math.abs(a:ToFloat() - b) < 0.01 end
      function raises(f, ...) return not pcall(f, ...) end
      function filled(fill, size)
        local list, array = {}, Engine.Array()
        fill(list) fill(array)
        return #list == size and #array == size
      end)");
  }
  ~ScriptMembers() override { ClearTables(); }
  // Other tests fill them, too.
  static void ClearTables() {
    battle::MonsterDataManager::Clear();
    battle::StatusEffectDataManager::Clear();
    launcher::AppData::appDataInfo = {};
    launcher::AppData::gameChannel = nullptr;
  }
  // Further results are dropped, and a chunk that returns nothing gives an empty Value.
  Value Lua(const std::string& chunk) {
    const std::vector<Value> results = lua.DoString(chunk, "=test");
    return results.empty() ? Value() : results[0];
  }
  // The script gets the address of the object, so the object has to live as long as scripts use
  // the name. The reference comes back so that a call can wrap the creation of the object.
  template <class T>
  T& Global(const char* name, T& value) {
    lua.Get("_G").As<engine::ScriptTable>()->Set(name, Value::Of(&value));
    return value;
  }
  template <class T>
  T& AddGlobal(const char* name) {
    return Global(name, world.CreateObject(name).AddComponent<T>());
  }
  // Runs tests/app/members/NAME.lua, whose first failure names its file and line.
  void Run(const std::string& name) {
    // The path is relative, so the test has to run from the root of the repository. The "@" makes
    // Lua name the file in its messages.
    const std::string file = "tests/app/members/" + name + ".lua";
    lua.DoString(engine::ReadFile(file), "@" + file);
  }
};

TEST_F(ScriptMembers, OfNumbersVectorsAndRotations) {
  Run("Numbers");
}

TEST_F(ScriptMembers, OfTheBattlesTables) {
  Global("ann", AddPlayer("Ann", V(0, 0, 0), 1));
  Run("Tables");
}

TEST_F(ScriptMembers, OfARunningBattle) {
  Global("loop", AddLoop());
  battle::ArenaFighter& wolf = Global("wolf", AddFighter("Wolf", V(1, 0, 0), 2));
  Global("damage", *wolf.GetComponent<battle::Damage>());
  AddGlobal<battle::StatusEffect>("status");
  AddGlobal<battle::WeaponStoreNPCManager>("store");
  // This is asked before Open(), so the script also has the answer from before the battle.
  Lua("none = RoomStatic.GetFightableCharacters()");
  Open();
  Run("Battle");
}

TEST_F(ScriptMembers, OfResourcesNetworkAndStart) {
  const engine::LogCapture quiet;
  AddGlobal<VTPackSystem::ResourceManager>("resources");
  AddGlobal<launcher::LauncherManager>("launcher");
  AddGlobal<net::PomeloClientManager>("network");
  Global("game", world.CreateBlank("game").AddComponent<Vantorel::GameManager>());
  auto& handler = AddGlobal<battle::EventHandlerHandlerEx>("handler");
  AddGlobal<interface::RollingMessage>("message");
  Run("Resources");

  // A listener leaves as it came, and no text is nil.
  Lua(R"(
    heard = ""
    function note(state, text) heard = heard .. tostring(text) .. " " end
    launcher.onUpdateState = launcher.onUpdateState + note
    launcher:SetUpdateState(0)
    launcher:SetUpdateState(0, "text")
    launcher.onUpdateState = launcher.onUpdateState - note
    launcher:SetUpdateState(0, "more"))");
  // The first call has no text and adds "nil ", the second adds "text ", and the third comes after
  // the removal and adds nothing.
  EXPECT_EQ(Lua("return heard").ToText(), "nil text ");

  // The Lua global still refers to the destroyed object, and the call has to cope with that.
  world.DestroyNow(handler.GetSceneObject());
  Lua("game:OnEventExecute(handler)");
}

TEST_F(ScriptMembers, ChooseTheLanguageOfTheNextStart) {
  const TestFolder folder;
  engine::Preferences preferences(folder.path / "preferences.json");
  const engine::ServiceStandIn<engine::Preferences> standIn(preferences);
  Lua(R"(
    local preferences = Engine.Preferences
    preferences.SetString("AppLang", "de-DE")
    preferences.SetInt("NeedToChangeAppLang", 1)
    assert(preferences.GetString("AppLang") == "de-DE" and preferences.GetInt("NeedToChangeAppLang") == 1))");
  // Reading the values in C++ shows that the script wrote to this very object, not just to
  // something of its own.
  EXPECT_EQ(preferences.GetString("AppLang"), "de-DE");
  EXPECT_EQ(preferences.GetInt("NeedToChangeAppLang"), 1);
}

TEST_F(ScriptMembers, OfRequestsThatRoutinesAwait) {
  AddGlobal<VTPackSystem::ResourceManager>("resources");
  AddGlobal<net::PomeloClientManager>("network");
  // A file URL needs no server, and the README is known to be longer than the 100 characters that
  // are asked for below.
  const std::string url = "file://" + std::filesystem::absolute("README.md").string();
  for (const char* const call : {"HttpHelper.RequestUrl('{0}', 5)", "WebRequestFile.WebRequestGet('{0}')"}) {
    Lua("request = " + engine::Format(call, url));
    // What a routine asks each frame while it waits.
    const auto hasEnded = lua.Get("request").As<engine::ScriptFunction>();
    // The sleep gives real time to work that runs beside the frames, and the frame lets the world
    // take up its result. The limit of 1000 rounds makes a request that never ends fail instead of
    // hanging.
    for (int i = 0; i < 1000 && !hasEnded.CallOne({}).IsTrue(); ++i) {
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
      world.Frame(0.01);
    }
    EXPECT_TRUE(Lua("return request.Result and #request.Result.text > 100").IsTrue()) << call;
  }
}

TEST_F(ScriptMembers, OfFilesThatRoutinesAwait) {
  const engine::LogCapture quiet;
  AddGlobal<VTPackSystem::ResourceManager>("resources");
  engine::HostScriptRoutines(world.CreateObject("host").AddComponent<engine::ScriptLooper>());
  const TestFolder folder;
  // Only this file is created. It shows that empty content arrives as '' and stays distinct from
  // the nil of a missing file.
  engine::WriteFile(folder.path / "empty", "");
  const std::pair<const char*, const char*> cases[] = {{"empty", "ok, '' true"},
                                                       {"missing", "failed, nil false"}};
  for (const auto& [name, expected] : cases) {
    // Three names get one value, so Lua sets loaded and awaited to nil, and the second case can't
    // pass on the results of the first.
    Lua(engine::Format("path, loaded, awaited = '{0}'", (folder.path / name).string()));
    Lua(R"(
      WebRequestFile(path):LoadFile(function(error, content)
        loaded = (error and 'failed, ' or 'ok, ') .. (content and "'" .. content .. "'" or 'nil')
      end)
      Engine.Routine.Start(function()
        local file = WebRequestFile(path)
        coroutine.yield(file)
        awaited = tostring(file.exist)
      end))");
    // Both ways have to finish, the callback and the routine. awaited holds text, and in Lua even
    // the text "false" counts as true, so the missing file ends the wait, too.
    for (int i = 0; i < 1000 && !Lua("return loaded and awaited").IsTrue(); ++i) {
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
      world.Frame(0.01);
    }
    EXPECT_EQ(Lua("return tostring(loaded) .. ' ' .. tostring(awaited)").ToText(), expected);
  }
}

TEST_F(ScriptMembers, OfLoadedBundles) {
  const engine::LogCapture quiet;
  AddGlobal<VTPackSystem::ResourceManager>("resources");
  AddGlobal<net::PomeloClientManager>("network");
  Global("wolf", AddFighter("Wolf", V(1, 0, 0), 2));
  // Neither name exists. The script checks what such a load hands back.
  Lua("bundle, map = resources:LoadEffect('nothing', nil), resources:LoadScene('nowhere', nil)");
  Run("Bundles");
  // This is static, so a value left by the script would reach later tests.
  net::PomeloClientManager::conv = 0;
}

}  // namespace
}  // namespace app
