// The sample's script Treasure.lua, which fills the old wolf's treasure box.
#include <gtest/gtest.h>

#include "engine/base/Files.h"
#include "engine/lua/LuaState.h"

namespace app {
namespace {

// The chunk below plays the program's part: Send only counts in asked, After only collects
// callbacks, and Seconds(n) calls each collected timer n times and returns how many requests that
// caused.
TEST(SampleTreasureTest, AnOpenerAsksUntilTheTreasureIsGiven) {
  engine::LuaState scripts;
  scripts.DoString(R"(
    local asked, timers, handler = 0, {}
    gifts = ""
    Inputs = {openTreasure = 103, Send = function() asked = asked + 1 end, On = function(_, call) handler = call end}
    function require() return Inputs end
    RewardManager = {}
    hp = 0
    CharacterHelper = {AddBuffToCharacter = function(id, name) gifts = gifts .. id .. name .. " " end,
                       GetPlayerHPByPlayerID = function() return hp end}
    function Arrive(player) handler({}, player) end
    function Seconds(count)
      local before = asked
      for _ = 1, count do for _, call in ipairs(timers) do call() end end
      return asked - before
    end
    function After(_, _, call) timers[#timers + 1] = call end)",
                   "=test");
  // The later chunks find the script's table under this global name. The stubs have to exist
  // first.
  scripts.Get("_G").As<engine::ScriptTable>()->Set(
      "Treasure", scripts.DoString(engine::ReadFile("sample/lua/Treasure.lua"), "@Treasure")[0]);
  const auto run = [&](const char* chunk) { return scripts.DoString(chunk, "=test")[0].ToText(); };
  run("Treasure.Begin(After) return 0");
  EXPECT_EQ(run("return Seconds(2)"), "0");
  run("RewardManager.LuaRequestTreasureBoxReward() return 0");
  EXPECT_EQ(run("return Seconds(3)"), "3") << "the first ones may be lost with the connection";
  run("Arrive(2) hp = 1 return 0");
  // Player 2 arrived while hp was still 0, so gifts is empty and the text is just the one new
  // request.
  EXPECT_EQ(run("return gifts .. Seconds(1)"), "1") << "the opener has died meanwhile, and returns";
  run("Arrive(2) Arrive(1) return 0");
  // Player 2 now has 1 HP and gets all three buffs. Player 1 comes second and gets nothing.
  EXPECT_EQ(run("return gifts"), "2Strength 2VenomBlade 2Revenge ");
  EXPECT_EQ(run("return Seconds(3)"), "0");
}

}  // namespace
}  // namespace app
