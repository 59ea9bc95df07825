/*
 * Sets the simulation's clock by hand and checks what depends on it: when a cooling state is
 * available, when timed triggers pass, when blackboard values lapse, how skills count down and
 * what the skill button shows. Tests on the Cooldown fixture write time.now and ask the same
 * objects again. CooldownStatus needs no such clock: OnFixedUpdate counts it down, and the view
 * test writes the remaining time directly for SkillCD to read.
 */
#include "core/UtilExRandom.h"
#include "lockstep/states/BlackboardMemory.h"
#include "lockstep/states/CooldownBaseState.h"
#include "lockstep/states/CooldownStatus.h"
#include "lockstep/states/SkillCD.h"
#include "lockstep/states/TimerTriggers.h"
#include "tests/lockstep/BattleTime.h"
#include "tests/lockstep/Machine.h"

namespace battle {
namespace {

class CooldownState final : public CooldownBaseState {
 public:
  static void Describe(engine::TypeBuilder<CooldownState>& type) {
    type.Name("Test.CooldownState").Base<CooldownBaseState>();
  }
};

class Cooldown : public MachineTest {
 protected:
  Cooldown() {
    engine::Registry::Add<CooldownState>();
    engine::Registry::Add<DelayTrigger>();
    engine::Registry::Add<TimerTrigger>();
    AddState("A");
  }
  // Fills the fields in the callback, before AddComponent returns, and appends the state to the
  // machine: A stays states[0], and the newest skill is states.back().
  CooldownState& AddSkill(CooldownBaseState::CooldownMode mode, bool first) {
    auto& skill = static_cast<CooldownState&>(
        object.AddComponent(engine::TypeOf<CooldownState>(), [&](engine::Component& made) {
          auto& state = static_cast<CooldownState&>(made);
          state.name = "Skill";
          state.cooldownable = true;
          state.cooldownTime = LFloat::two;
          state.cooldownMode = mode;
          state.resetBeforeFirstTimeUse = first;
        }));
    fsm.states.emplace_back(&skill);
    return skill;
  }
  // Takes over the clock before the constructor body adds state A, and gives it back after each
  // test.
  BattleTime time;
};

// With a cooldown of 2, entered at 10 and left at 11, the skill is ready again at 12 if it counts
// from the start and at 13 if it counts from the end. One tick earlier it must still refuse.
TEST_F(Cooldown, KeepsTriggersAway) {
  using Mode = CooldownBaseState::CooldownMode;
  engine::LogCapture silent;
  for (const Mode mode : {Mode::ResetOnStart, Mode::ResetOnEnd}) {
    time.now = LFloat::zero;
    const CooldownState& skill = AddSkill(mode, false);
    EXPECT_TRUE(skill.Available());
    time.now = LFloat::f10;
    // Both passes add a state named Skill, so the pointer picks the one of this pass.
    fsm.ChangeActiveState(fsm.states.back().Get(), nullptr);
    EXPECT_EQ(skill.Available(), mode == Mode::ResetOnEnd);
    time.now += LFloat::one;
    Change("A");
    const LFloat end = mode == Mode::ResetOnEnd ? LFloat(13) : LFloat(12);
    time.now = end - kTick;
    EXPECT_FALSE(skill.Available());
    time.now = end;
    EXPECT_TRUE(skill.Available());
  }
}

TEST_F(Cooldown, OneLeftFromTheLastBattleCountsAnewInTheNext) {
  time.now = LFloat(100);
  const CooldownState& skill = AddSkill(CooldownBaseState::CooldownMode::ResetOnEnd, true);
  EXPECT_FALSE(skill.Available());
  // The cooldown began at 100. Against a clock set back to 0 it would seem to last until 102, so a
  // restart must make it count from 0: blocked at 1, ready at 2.
  time.Restart();
  time.now = LFloat::one;
  EXPECT_FALSE(skill.Available());
  time.now = LFloat::two;
  EXPECT_TRUE(skill.Available());
}

// Both triggers pass after their moment, not at it: entered at 5, delay is still false at 6 and
// timer, with its 2 seconds, at 7. One tick later each is true.
TEST_F(Cooldown, TimedTriggersPassAfterTheirMoment) {
  auto& delay = AddTrigger<DelayTrigger>(fsm.states[0]->triggers, "delay", nullptr);
  auto& timer = AddTrigger<TimerTrigger>(fsm.states[0]->triggers, "timer", nullptr);
  delay.invertResult = true;  // ignored
  timer.duration = LFloat::two;
  UtilEx::intSeed = 5;
  UtilEx::rndCalls = 0;
  time.now = LFloat::five;
  Change("A");
  // Two numbers are drawn although the test has not set plusOrMinusDuration yet.
  EXPECT_EQ(UtilEx::rndCalls, 2);
  time.now = LFloat(6);
  EXPECT_FALSE(delay.CheckEvaluate(fsm));
  time.now += kTick;
  EXPECT_TRUE(delay.CheckEvaluate(fsm));
  time.now = LFloat(7);
  EXPECT_FALSE(timer.CheckEvaluate(fsm));
  time.now += kTick;
  EXPECT_TRUE(timer.CheckEvaluate(fsm));

  // The first draw adds, the second takes away.
  timer.plusOrMinusDuration = LFloat::one;
  // Draws the trigger's two numbers in advance. Seeding with 5 again before the state is entered
  // makes the trigger draw the same pair.
  UtilEx::intSeed = 5;
  const LFloat more = UtilEx::RandomValue();
  const LFloat less = UtilEx::RandomValue();
  // Equal draws would cancel out and hide a swapped sign.
  ASSERT_NE(more, less);
  UtilEx::intSeed = 5;
  time.now = LFloat::zero;
  Change("A");
  time.now = LFloat::two + more - less;
  EXPECT_FALSE(timer.CheckEvaluate(fsm));
  time.now += LFloat::EPSILON;
  EXPECT_TRUE(timer.CheckEvaluate(fsm));
}

TEST_F(Cooldown, BlackboardValuesExpire) {
  BlackboardMemory memory;
  time.now = LFloat::f10;
  memory.SetValue(1, engine::Value::Of(7), 0.5f);
  memory.SetValue(2, engine::Value::Of(std::string("x")));
  time.now = LFloat(10.45f);
  EXPECT_EQ(memory.GetValue(1, 0), 7);
  time.now = LFloat(10.5f);
  // 10 + 0.5: at its end the value is already gone, and the caller's default comes back.
  EXPECT_FALSE(memory.HasValue(1));
  EXPECT_EQ(memory.GetValue(1, 3), 3);
  time.now = LFloat(1000);
  EXPECT_EQ(memory.GetValue<std::string>(2), "x");
  // An absent key gives the default, but a text read as a number throws.
  EXPECT_THROW(memory.GetValue(2, 0), engine::ConversionError);
  // Set again without a duration, the key must not keep its old end at 10.5, or it would be hidden
  // at 1000.
  memory.SetValue(1, engine::Value::Of(8));
  EXPECT_EQ(memory.GetValue(1, 0), 8);
  memory.DelValue(1);
  EXPECT_FALSE(memory.HasValue(1));
}

struct Traits final : PlayerTraits {
  bool IsRobot() const override { return robot; }
  LFloat cdTimeBonus() const override { return bonus; }
  LFloat skillCDRecEnh() const override { return recovery; }
  bool robot = false;
  LFloat bonus, recovery;
};

TEST(CooldownStatus, CountsSkillsDown) {
  Traits player;
  CooldownStatus status;
  status.Init(&player);
  status.SetupSkillCoolDownData({1, 1, LFloat::f10, true});
  status.SetupSkillCoolDownData({2, 1, LFloat::three, false});
  status.SetupSkillCoolDownData({2, 2, LFloat::five, false});
  const auto* first = status.GetSkillCooldownDataBySkillID(1);
  const auto* second = status.GetSkillCooldownDataBySkillID(2);
  EXPECT_TRUE(first->IsCastable());
  EXPECT_EQ(status.GetSkillCooldownDataBySkillID(3), nullptr);

  // What is left is 10 * (1 - bonus), but not less than 0: a bonus of 0.5 leaves 5, one of 1.5
  // leaves 0, and -1 doubles the time.
  const std::pair<float, float> bonuses[] = {{0, 10}, {0.5f, 5}, {1, 0}, {1.5f, 0}, {-1, 20}};
  for (const auto& [bonus, left] : bonuses) {
    player.bonus = bonus;
    status.OnCastSkill(1);
    EXPECT_EQ(first->cdTime, LFloat(left)) << bonus;
  }
  player.recovery = LFloat::half;
  status.OnCastSkill(2);
  // The bonus is still -1 here, but this skill was set up with false and keeps its plain 3. The
  // second setup of id 2, with 5, has not replaced the first.
  EXPECT_EQ(second->cdTime, LFloat::three);
  int32_t ticks = 0;
  // Each tick takes 0.05 * (1 + 0.5) = 0.075, and 3 / 0.075 = 40.
  for (; !second->IsCastable(); ++ticks) status.OnFixedUpdate();
  EXPECT_EQ(ticks, 40);

  // Reset puts a skill that was ready back on cooldown; ClearAllSkillCD ends it.
  status.Reset();
  EXPECT_FALSE(second->IsCastable());
  status.ClearAllSkillCD();
  EXPECT_TRUE(second->IsCastable());
  // A newly set up player starts with none.
  status.Init(&player);
  EXPECT_EQ(status.GetSkillCooldownDataBySkillID(1), nullptr);
}

class Mask final : public FillWidget {
 public:
  static void Describe(engine::TypeBuilder<Mask>& type) { type.Name("Test.Mask").Base<FillWidget>(); }
  void SetFillAmount(float value) override { amount = value; }
  float amount = -1;
};
class Label final : public TextWidget {
 public:
  static void Describe(engine::TypeBuilder<Label>& type) { type.Name("Test.Label").Base<TextWidget>(); }
  void SetText(const std::string& value) override { text = value; }
  std::string text;
};

TEST(SkillCD, ShowsTheOwnPlayersCooldown) {
  engine::Registry::Add<Mask>();
  engine::Registry::Add<Label>();
  engine::World world;
  engine::SceneObject& button = world.CreateObject("button");
  const auto add = [&](const char* name) -> engine::SceneObject& {
    return world.CreateObject(name, &button.GetTransform());
  };
  auto& mask = add("CDMask").AddComponent<Mask>();
  auto& label = add("CDText").AddComponent<Label>();
  const engine::SceneObject& ready = add("ReadyFX");
  CooldownStatus status;
  status.SetupSkillCoolDownData({7, 1, LFloat::f10, false});
  // A reference into the status: writing to it changes what the view reads next.
  auto& left = status.GetSkillCooldownDataBySkillID(7)->cdTime;

  SkillCD view;
  view.Init(button);
  EXPECT_FALSE(ready.IsActiveSelf());
  view.UpdateSkillCD(&status);
  EXPECT_FALSE(ready.IsActiveSelf());
  EXPECT_FALSE(mask.GetSceneObject().IsActiveSelf());

  view.skillData = {7, 1, LFloat::f10, false};
  view.OnSelfPlayerCastSkill(7);
  // Halves go to the even number: 2.5 shows 2, but 3.5 shows 4.
  const std::pair<float, const char*> texts[] = {{2.5f, "2"}, {3.5f, "4"}, {5, "5"}};
  for (const auto& [seconds, text] : texts) {
    left = seconds;
    view.UpdateSkillCD(&status);
    EXPECT_EQ(label.text, text);
  }
  EXPECT_EQ(mask.amount, 0.5f);
  EXPECT_TRUE(mask.GetSceneObject().IsActiveSelf());
  left = -LFloat::EPSILON;
  view.UpdateSkillCD(&status);
  EXPECT_TRUE(ready.IsActiveSelf());
  EXPECT_FALSE(mask.GetSceneObject().IsActiveSelf());
}

}  // namespace
}  // namespace battle
