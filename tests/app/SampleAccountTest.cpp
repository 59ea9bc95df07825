// The sample's script Account.lua, which logs the player in.
#include <gtest/gtest.h>

#include "engine/base/Files.h"
#include "engine/lua/LuaState.h"

namespace app {
namespace {

// Platforms may report a logout while the login waits to open again. The game then asks for an account at
// once.
TEST(SampleAccountTest, ALoginIsFollowedOnce) {
  engine::LuaState scripts;
  scripts.DoString(R"(
    local reply, timers = nil, {}
    followed = ""
    function require() return {Show = function() end, Close = function() end} end
    function jsonDecode(answer) return answer end
    SDKConstants, SDKData = {}, {}
    SDKManager = {CallSDK = function(_, _, call) reply = call end}
    TimeInfoManager = {
      StartTimer = function(_, _, call) timers[#timers + 1] = call return #timers end,
      StopTimer = function(id) timers[id] = function() end end,
    }
    function Follow(name) return function() followed = followed .. name end end
    function Reply(code) reply({code = code}) end
    function Wait() for _, call in ipairs(timers) do call() end end)",
                   "=test");
  scripts.Get("_G").As<engine::ScriptTable>()->Set(
      "Account", scripts.DoString(engine::ReadFile("sample/lua/Account.lua"), "@Account")[0]);
  const auto followed = scripts.DoString(R"(
    function Account.Remind() end
    Account.LogIn(Follow("a"))
    Reply(1)
    Account.LogIn(Follow("b"))
    Reply(0)
    Wait()
    return followed)",
                                         "=test");
  EXPECT_EQ(followed[0].ToText(), "b");
}

}  // namespace
}  // namespace app
