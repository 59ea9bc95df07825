/*
 * Checks the static slots that scripts fill with functions and C++ code calls. An empty slot tests
 * as false, and screen transitions work without one. Because the slots are static, the fixture
 * clears them after each test, before its Lua state is destroyed.
 */
#include <gtest/gtest.h>

#include "engine/lua/LuaState.h"
#include "script_slots/LuaFunctionHelper.h"

namespace {

using engine::Value;

class SlotsTest : public testing::Test {
 protected:
  SlotsTest() { engine::Registry::Add<script_slots::LuaFunctionHelper>(); }
  ~SlotsTest() override { script_slots::LuaFunctionHelper::Clear(); }
  engine::LuaState lua;
};

TEST_F(SlotsTest, ScriptsFillAndEmptyThem) {
  lua.DoString("LuaFunctionHelper.GetWeaponStarLevel = function(slot, info) return slot + info.more end",
               "test");
  const engine::ScriptTable info = lua.NewTable();
  info->Set("more", Value::Of(0.5));
  ASSERT_TRUE(script_slots::LuaFunctionHelper::GetWeaponStarLevel);
  // Halves round to the even number: 2 + 0.5 gives 2, and 3 + 0.5 gives 4.
  EXPECT_EQ(script_slots::LuaFunctionHelper::GetWeaponStarLevel(2, info).ToInt32(), 2);
  EXPECT_EQ(script_slots::LuaFunctionHelper::GetWeaponStarLevel(3, info).ToInt32(), 4);
  lua.DoString("LuaFunctionHelper.GetWeaponStarLevel = nil", "test");
  EXPECT_FALSE(script_slots::LuaFunctionHelper::GetWeaponStarLevel);
}

TEST_F(SlotsTest, ATransitionGoesOnWithAndWithoutAFade) {
  std::string steps;
  const auto cross = [&] {
    steps.clear();
    script_slots::LuaFunctionHelper::CoverScreen([&] { steps += "moved "; });
    script_slots::LuaFunctionHelper::ShowScreen();
    return steps;
  };
  // Without a fade the step runs at once.
  EXPECT_EQ(cross(), "moved ");
  lua.DoString(R"(
    LuaFunctionHelper.FadeInBlackScreen = function(step) onBlack = step end
    LuaFunctionHelper.FadeOutBlackScreen = function(step) shown = step == nil end)",
               "test");
  // The script keeps the step, so nothing moves until it calls onBlack. ShowScreen hands its slot
  // no step, which sets `shown`.
  EXPECT_EQ(cross(), "");
  lua.DoString("assert(shown) onBlack()", "test");
  EXPECT_EQ(steps, "moved ");
}

TEST_F(SlotsTest, AnAnswerOfAnotherKindIsNoTable) {
  lua.DoString("LuaFunctionHelper.GetCreatureFxs = function() return answer end answer = {'fx'}", "test");
  EXPECT_EQ(script_slots::LuaFunctionHelper::TableOf(script_slots::LuaFunctionHelper::GetCreatureFxs())
                ->Get(1)
                .ToText(),
            "fx");
  // The slot's function reads the global `answer` at each call, so it now returns a number.
  lua.DoString("answer = 7", "test");
  EXPECT_FALSE(script_slots::LuaFunctionHelper::TableOf(script_slots::LuaFunctionHelper::GetCreatureFxs()));
}

TEST_F(SlotsTest, CallbacksComeBackAndErrorsReachTheCaller) {
  lua.DoString(R"(
    LuaFunctionHelper.FadeInBlackScreen = function(onFinished) if onFinished then onFinished() end end
    local view = {name = "rules"}
    LuaFunctionHelper.CloseUI = LuaFunctionHelper.CloseUIDelegate(function(self, name) error(self.name .. name) end, view))",
               "test");
  int finished = 0;
  script_slots::LuaFunctionHelper::FadeInBlackScreen([&] { ++finished; });
  // A null callback reaches the script as nil, so only the first call counts.
  script_slots::LuaFunctionHelper::FadeInBlackScreen(nullptr);
  EXPECT_EQ(finished, 1);
  // CloseUIDelegate binds `view` as the first argument, ahead of the name.
  EXPECT_THROW(script_slots::LuaFunctionHelper::CloseUI("!"), engine::ScriptError);
  // Closing the state empties the slots that its functions filled.
  lua.Close();
  EXPECT_FALSE(script_slots::LuaFunctionHelper::CloseUI);
}

}  // namespace
