/*
 * Checks when a fighter that carries a UIAvatarTransform is stepped by frames instead of battle
 * ticks. The test switches the fixture's isEnded, a finished match and battleValues.onBattleReady
 * in turn. The resilience time that the fighter gathers in each phase tells how many steps ran.
 */
#include "engine/scene/SceneTypes.h"
#include "engine/ui/Types.h"
#include "interface/Types.h"
#include "interface/lobby/UIAvatarTransform.h"
#include "tests/battle/Arena.h"
#include "tests/lockstep/TestBattle.h"

namespace interface {
namespace {

class AvatarTest : public battle::Arena {
 protected:
  AvatarTest() {
    engine::RegisterSceneTypes();
    engine::ui::RegisterTypes();
    RegisterTypes();
  }
  bool isBattleEnded() const override { return isEnded; }
  bool isEnded = false;
};

class FinishedMatch final : public battle::TestBattle {
  bool IsOver() const override { return true; }
};

// Steps beside those of the ticks would part this client from the others.
TEST_F(AvatarTest, CharactersLiveOnlyOutsideBattles) {
  battle::ArenaFighter& fighter = AddFighter("fighter", {}, 1);
  fighter.resilience = 1;
  fighter.GetSceneObject().AddComponent<UIAvatarTransform>();
  // Counts steps of 0.05 s: one second is 50 frames of 0.02 s, so about 20 steps, give or take one
  // at the border. The reset keeps the phases apart.
  const auto stepsIn = [&](double seconds) {
    fighter.revertResilienceTime = 0;
    for (int frame = 0; frame < std::lround(seconds / 0.02); ++frame) world.Frame(0.02);
    return std::lround(fighter.revertResilienceTime / 0.05f);
  };
  EXPECT_EQ(stepsIn(0.2), 0);
  isEnded = true;
  EXPECT_NEAR(static_cast<double>(stepsIn(1)), 20, 1);
  isEnded = false;
  {
    // Scripts may show the result without calling OnStageEnded.
    const FinishedMatch match;
    EXPECT_NEAR(static_cast<double>(stepsIn(1)), 20, 1);
  }
  isEnded = true;
  // This outweighs isEnded, which is still true here.
  battle::battleValues.onBattleReady = 1;
  EXPECT_EQ(stepsIn(0.2), 0);
}

}  // namespace
}  // namespace interface
