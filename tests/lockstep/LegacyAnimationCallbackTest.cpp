/*
 * Runs a state of the machine and looks at what the layered animation then plays. On entering, the
 * state's animator value reaches the controller and its animation starts with the enhanced speed;
 * frames of the world then fade it in. Entering the same state again starts the fade from 0.
 */
#include "lockstep/states/LegacyAnimationCallback.h"

#include "lockstep/states/AnimationBasedState.h"
#include "tests/lockstep/Machine.h"

namespace battle {
namespace {

// Its 0.5 is added to 1 and multiplies the speed: 1.2 * 1.5 = 1.8.
class HastyState final : public AnimationBasedState {
 public:
  static void Describe(engine::TypeBuilder<HastyState>& type) {
    type.Name("Test.HastyState").Base<AnimationBasedState>();
  }
  LFloat GetAnimationSpeedEnhancement() const override { return LFloat::half; }
};

TEST_F(MachineTest, StatesShowOnTheLayeredAnimation) {
  engine::Registry::Add<HastyState>();
  engine::Registry::Add<LegacyAnimationCallback>();
  engine::AnimatorController controller;
  controller.parameters = {{"tilt", engine::AnimatorController::ParameterType::Float, 0}};
  engine::AnimationClip run, hit;
  run.length = hit.length = 1;
  run.isLooping = true;
  // The layers are filled in the callback, so the clips and the controller are there before
  // AddComponent returns. All of them are locals and must outlive the frames played below.
  auto& animation = static_cast<engine::LayeredAnimation&>(
      object.AddComponent(engine::TypeOf<engine::LayeredAnimation>(), [&](engine::Component& made) {
        auto& layers = static_cast<engine::LayeredAnimation&>(made).m_Layers;
        layers.resize(1);
        layers[0].states = {{&run, "Default", true}, {&hit, "hit", false}};
        layers[0].animControllers = {{"moves", 0, &controller}};
      }));
  fsm.animationCallbackComponent = &object.AddComponent<LegacyAnimationCallback>();
  auto& state = AddState<HastyState>("Hit");
  auto& shown = object.AddComponent<AIAnimationState>();
  shown.name = "hit";
  shown.length = LFloat::one;
  shown.speed = LFloat(1.2f);
  shown.defaultTransitionTime = LFloat(0.25f);
  state.animationStates = {&shown};
  auto& tilt = state.animatorValues.emplace_back();
  tilt.name = "tilt";
  tilt.varType = AnimatorVariable::AnimVarType::Float;
  tilt.floatValue = 0.5f;
  fsm.initialState = &state;
  fsm.OnFixedUpdate();

  EXPECT_EQ(animation.GetControllerPlayable(0)->Get("tilt"), 0.5);
  const auto playing = animation.GetState("hit");
  EXPECT_FLOAT_EQ(playing.speed(), 1.8f);
  // The fade takes 0.25 seconds, so half of it is done. The next frame goes past its end, and the
  // weight stops at 1.
  world.Frame(0.125);
  EXPECT_FLOAT_EQ(playing.weight(), 0.5f);
  world.Frame(0.25);
  EXPECT_EQ(playing.weight(), 1);
  Change("Hit");
  EXPECT_EQ(playing.weight(), 0) << "fades in anew";
  EXPECT_TRUE(playing.enabled());
}

}  // namespace
}  // namespace battle
