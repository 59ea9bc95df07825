// A state of a simulated object, found and entered by its name.
#pragma once

#include "lockstep/states/AIAnimationState.h"
#include "lockstep/states/BaseTrigger.h"
#include "lockstep/states/InitParam.h"

namespace battle {

class BaseState : public AIComponent {
 public:
  using InitParam = battle::InitParam;

  // Changes a variable of the state machine when the state is entered.
  struct Variable {
    enum class ChangeVariableMode : int32_t { ChangeTo = 0, IncreaseBy = 1, DecreaseBy = 2 };
    static void Describe(engine::TypeBuilder<Variable>& type);
    ChangeVariableMode changeVariableMode = ChangeVariableMode::ChangeTo;
    int32_t selectedIndex = 0;
    float changingValue = 0;
  };

  static void Describe(engine::TypeBuilder<BaseState>& type);

  // Weapons and bots have idle states of their own, such as "RobotIdle", which replace the state "Idle".
  bool IsNamedIdle() const { return name.find("Idle") != std::string::npos; }

  std::string name;
  std::vector<engine::Ref<BaseTrigger>> triggers;  // the first trigger that passes changes the state
  LFloat movementSpeed = LFloat::one;
  LFloat rotationSpeed = LFloat::f360;
  std::vector<engine::Ref<AIAnimationState>> animationStates = std::vector<engine::Ref<AIAnimationState>>(1);
  std::vector<Variable> variables;
  InitParam initParam;  // parameters with which the state was entered last

  // `param` may be null.
  virtual void Init(AIBehaviors& fsm, const InitParam* param) = 0;
  // False skips the action in this step.
  virtual bool Reason(AIBehaviors& fsm) = 0;
  virtual void Action(AIBehaviors& fsm) = 0;
  virtual void StateEnded(AIBehaviors& fsm) = 0;
  virtual void BeforeSwitchState(AIBehaviors& /*fsm*/, BaseState& /*newState*/) {}

  bool playAnimation() const { return true; }
  bool disableTriggers() const { return false; }
  // False keeps triggers from entering this state.
  virtual bool Available() const { return true; }
  virtual bool CanSwitchToState() const { return true; }
  // Whether dead characters stay in this state; see `AIBehaviors::KeepsTheDead`.
  virtual bool IsFinal() const { return false; }
  virtual void PlayRandomAnimation(AIBehaviors& fsm);
  virtual void ChangeVars(AIBehaviors& fsm);

  // Whether the state was entered and not left yet.
  bool isInitialized() const { return isInitialized_; }
  void InitState(AIBehaviors& fsm, const InitParam* param);
  void EndState(AIBehaviors& fsm);
  // Runs one step's triggers and `Reason`; returns whether `Action` follows.
  bool HandleReason(AIBehaviors& fsm);

  void SetNumber(int32_t index);
  virtual void Dump(engine::JsonObject& json);
  virtual void DumpBuffer(std::string& text) const;

 protected:
  // Returns a number that changes whenever the state is entered or left, also when it is entered again.
  uint32_t GetCourse() const { return generation_; }
  void NextCourse() { ++generation_; }

 private:
  bool CheckTriggers(AIBehaviors& fsm);

  bool isInitialized_ = false;
  uint32_t generation_ = 0;
  // For dumps: number in this process, and position in the state machine from 1.
  static inline int32_t autoStateID = 0;
  int32_t stateID_ = 0;
  int32_t stateIndex_ = 0;
};

}  // namespace battle
