/*
 * Checks how an attacker without a player turns to its target, closes in on it and stops when it
 * is gone, and how a dying fighter strikes one last time. The monster starts at the origin and the
 * prey 4 to its right, in the other faction. The tests set the fields of the shared attack, enter
 * it by name and count ticks, of which 20 make a second. Settings are made before entering,
 * because some modes take their direction at that moment.
 */
#include "battle/combat/states/AttackStateAI.h"

#include "tests/battle/Arena.h"

namespace battle {
namespace {

class AttackAI : public Arena {
 protected:
  AttackAI() {
    monster = &AddFighter("Monster", V(0, 0, 0), 2);
    prey = &AddFighter("Prey", V(4, 0, 0), 1);
    AddState<ArenaIdle>(*monster, "Idle", 20, "Loop");
    AddState<ArenaIdle>(*prey, "Idle", 20, "Loop");
    attack = &AddState<AttackStateAI>(*monster, "Attack01", 40);
    // 360 degrees a second are 18 a tick, the unit of most angles expected below.
    attack->rotationSpeed = LFloat(360);
    Tick();
  }
  // Degrees to the right of ahead, from 0 to 360.
  double Yaw() const { return Real(monster->transform3D()->rotation().eulerAngles().y); }

  engine::Ref<ArenaFighter> monster;
  engine::Ref<ArenaFighter> prey;
  engine::Ref<AttackStateAI> attack;
};

}  // namespace

TEST_F(AttackAI, FacesItsTargetInItsOwnWay) {
  using Mode = AttackStateAI::FacingMode;
  // The prey is first at 90 degrees and then at 180. The modes that look once keep to 90, even if
  // they have turned just 18 when it moves. Rotate ignores the prey and makes 16 ticks of 18,
  // which is 288.
  const struct {
    Mode mode;
    double first, last;  // after a tick, and long after the target has moved behind
  } cases[] = {{Mode::None, 0, 0},
               {Mode::LookAtTargetOnceImmediately, 90, 90},
               {Mode::LookAtTargetAlwaysImmediately, 90, 180},
               {Mode::LookAtTargetOnce, 18, 90},
               {Mode::LookAtTargetAlways, 18, 180},
               {Mode::LookAtTargetByFrame, 18, 54},
               {Mode::Rotate, 18, 288},
               {Mode::RotateByTime, 0, 72}};
  // Looking by frame turns during the three ticks before frame 4, hence 54. Turning by time covers
  // the 0.2 seconds from 0.1 to 0.3, which are four ticks or 72 degrees.
  attack->lookingFrame = 4;
  attack->rotationTimeBegin = F(0.1);
  attack->rotationTime = F(0.3);
  for (const auto& [mode, first, last] : cases) {
    monster->transform3D()->LookRotation(V(0, 0, 1));
    prey->transform3D()->position(V(4, 0, 0));
    attack->facingMode = mode;
    Enter(*monster, "Attack01");
    Tick();
    EXPECT_NEAR(Yaw(), first, 0.6) << static_cast<int32_t>(mode);
    prey->transform3D()->position(V(0, 0, -4));
    Tick(15);
    EXPECT_NEAR(Yaw(), last, 0.9) << static_cast<int32_t>(mode);
  }
}

TEST_F(AttackAI, ClosesInOnItsTargetAndNeedsOne) {
  attack->followTarget = true;
  attack->followInfo = {5, 5};
  attack->movementSpeed = LFloat(2);
  monster->fsm()->initialState = nullptr;
  Enter(*monster, "Attack01");
  Tick(4);
  EXPECT_EQ(Real(At(*monster).x), 0);
  Tick();
  // A tick is worth 2 / 20 = 0.1. Nothing happens for four ticks, and the fifth covers 0.4 at
  // once.
  const double part = Real(attack->movementSpeed) / 20;
  EXPECT_NEAR(Real(At(*monster).x), 4 * part, 0.01);
  // The prey is the sole opponent. Its death ends the running attack at the next tick, and an
  // attack entered afterwards ends just as soon.
  prey->isDead = true;
  Tick();
  EXPECT_TRUE(attack->isFinished);
  Enter(*monster, "Attack01");
  Tick();
  EXPECT_TRUE(attack->isFinished);
}

TEST_F(AttackAI, WhileLockedItAttacksOnTheSpot) {
  attack->followTarget = true;
  Enter(*monster, "Attack01");
  monster->LockCharacter(true);
  Tick(5);
  EXPECT_EQ(Real(At(*monster).x), 0);
  EXPECT_EQ(StateOf(*monster), "Attack01");
  EXPECT_FALSE(attack->isFinished);
}

// Windows without an end stay open after the animation on purpose.
TEST_F(AttackAI, ItsHitWindowClosesWhenItsTargetIsGone) {
  AttackInfo& window = attack->attackInfos.emplace_back();
  window.startFrame = 2;
  Enter(*monster, "Attack01");
  Tick(60);
  // After 60 ticks the animation of 40 frames is over but the window is not. The loss of the
  // target, below, closes it.
  EXPECT_TRUE(attack->isFinished && window.executing);
  Enter(*monster, "Attack01");
  Tick(5);
  EXPECT_TRUE(window.executing);
  prey->isDead = true;
  Tick();
  EXPECT_TRUE(attack->isFinished);
  EXPECT_FALSE(window.executing);
}

// It has killed itself, and still strikes; without a target too.
TEST_F(AttackAI, TheLastAttackOfTheDying) {
  auto& last = AddState<DeadAttackState>(*monster, "Explode", 10);
  last.duration = LFloat::one;
  AttackInfo& window = last.attackInfos.emplace_back();
  window.attackBoxType = AttackBoxType::Sphere;
  // The sphere of 6 reaches the prey at 4.
  window.sphereRadius = LFloat(6);
  window.startFrame = 3;
  window.endFrame = 6;
  window.attackLockedOpponentOnce = false;
  Enter(*monster, "Explode");
  EXPECT_TRUE(monster->isDead);
  EXPECT_FALSE(monster->GetComponent<VTColliderProxy>()->IsEnabled());
  Tick(10);
  EXPECT_LT(prey->curHP(), prey->maxHP());
  // Unlike the attack above, this state goes on without a target. It ends with its duration, at
  // tick 10 + 9 + 1 = 20.
  prey->isDead = true;
  Tick(9);
  EXPECT_FALSE(last.isFinished);
  Tick();
  EXPECT_THAT(monster->notes, testing::ElementsAre("dead state over"));
}

}  // namespace battle
