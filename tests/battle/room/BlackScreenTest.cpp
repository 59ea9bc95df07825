/*
 * Records in one string what BlackScreen asks of the script hooks and which callbacks it runs.
 * Cover asks for darkness and fills a hold; calling dark plays the part of the finished fade. The
 * screen brightens when the last hold is gone. The hooks are static and refer to the fixture, so
 * the destructor clears them.
 */
#include "battle/room/BlackScreen.h"

#include <gtest/gtest.h>

#include "script_slots/LuaFunctionHelper.h"

namespace battle {
namespace {

using script_slots::LuaFunctionHelper;

class BlackScreenTest : public testing::Test {
 protected:
  BlackScreenTest() {
    LuaFunctionHelper::FadeInBlackScreen = [this](LuaFunctionHelper::Action done) {
      story += "darken ";
      dark = done;
    };
    LuaFunctionHelper::FadeOutBlackScreen = [this](LuaFunctionHelper::Action) { story += "brighten "; };
  }
  ~BlackScreenTest() override { LuaFunctionHelper::Clear(); }
  void Cover(std::shared_ptr<void>& hold, const std::string& name) {
    BlackScreen::Cover(hold, [this, name] { story += name + " "; });
  }

  std::string story;
  LuaFunctionHelper::Action dark;
  std::shared_ptr<void> transfer, entrance;
};

TEST_F(BlackScreenTest, StaysDarkUntilTheLastHoldEnds) {
  Cover(transfer, "transfer");
  Cover(entrance, "entrance");
  EXPECT_EQ(story, "darken darken ");
  // This is the second request's callback, yet it has to serve both who wait.
  dark();
  transfer.reset();
  // The screen is dark already, so this callback runs at once, without another darkening.
  Cover(transfer, "again");
  entrance.reset();
  EXPECT_EQ(story, "darken darken transfer entrance again ");
  transfer.reset();
  EXPECT_EQ(story, "darken darken transfer entrance again brighten ");
}

TEST_F(BlackScreenTest, ACancelledDarkeningDelaysOnlyUntilTheNextOne) {
  Cover(transfer, "transfer");
  dark = nullptr;
  // The first darkening never reports back. The new request must run the callback left from it,
  // too.
  Cover(entrance, "entrance");
  ASSERT_TRUE(dark);
  dark();
  EXPECT_EQ(story, "darken darken transfer entrance ");
}

TEST_F(BlackScreenTest, BrightensAgainWhenItGetsDarkTooLate) {
  Cover(transfer, "transfer");
  transfer.reset();
  // Nobody holds the screen any more, so the callback is dropped and the late darkness is undone
  // by a second brightening.
  dark();
  EXPECT_EQ(story, "darken brighten brighten ");
}

}  // namespace
}  // namespace battle
