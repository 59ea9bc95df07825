// A state of a simulated object, found and entered by its name.
#pragma once

#include "lockstep/states/AIAnimationState.h"
#include "lockstep/states/BaseTrigger.h"
#include "lockstep/states/InitParam.h"

namespace battle {

class BaseState : public AIComponent {
 public:
  using InitParam = battle::InitParam;

  // A change to one of the machine's variables on entry.
  struct Variable {
    enum class ChangeVariableMode : int32_t { ChangeTo = 0, IncreaseBy = 1, DecreaseBy = 2 };
    static void Describe(engine::TypeBuilder<Variable>& type);
    ChangeVariableMode changeVariableMode = ChangeVariableMode::ChangeTo;
    int32_t selectedIndex = 0;
    float changingValue = 0;
  };

  static void Describe(engine::TypeBuilder<BaseState>& type);

  std::string name;
  std::vector<engine::Ref<BaseTrigger>> triggers;  // the first that passes leads out
  LFloat movementSpeed = LFloat::one;
  LFloat rotationSpeed = LFloat::f360;
  std::vector<engine::Ref<AIAnimationState>> animationStates = std::vector<engine::Ref<AIAnimationState>>(1);
  std::vector<Variable> variables;
  InitParam initParam;  // of the current entry

  // `param` may be none.
  virtual void Init(AIBehaviors& fsm, const InitParam* param) = 0;
  // Whether the state acts in this step.
  virtual bool Reason(AIBehaviors& fsm) = 0;
  virtual void Action(AIBehaviors& fsm) = 0;
  virtual void StateEnded(AIBehaviors& fsm) = 0;
  virtual void BeforeSwitchState(AIBehaviors& /*fsm*/, BaseState& /*newState*/) {}

  bool playAnimation() const { return true; }
  bool disableTriggers() const { return false; }
  // No trigger leads here while it is false.
  virtual bool Available() const { return true; }
  virtual bool CanSwitchToState() const { return true; }
  // A change that was under way when the object came here goes no further.
  virtual bool IsFinal() const { return false; }
  virtual void PlayRandomAnimation(AIBehaviors& fsm);
  virtual void ChangeVars(AIBehaviors& fsm);

  // Entered and not yet left.
  bool isInitialized() const { return isInitialized_; }
  void InitState(AIBehaviors& fsm, const InitParam* param);
  void EndState(AIBehaviors& fsm);
  // One step's triggers and reasoning; whether the action follows.
  bool HandleReason(AIBehaviors& fsm);

  // As if newly created: what its object did before it came back from its pool must not show.
  virtual void Renew();

  void SetNumber(int32_t index);
  virtual void Dump(engine::JsonObject& json);
  virtual void DumpBuffer(std::string& text) const;

 protected:
  // Changes with every entry, also one in place, and every exit.
  uint32_t GetCourse() const { return course_; }
  void NextCourse() { ++course_; }

 private:
  bool CheckTriggers(AIBehaviors& fsm);

  bool isInitialized_ = false;
  uint32_t course_ = 0;
  // For dumps: a number in this process and the place in the machine, from 1.
  static inline int32_t autoStateID = 0;
  int32_t stateID_ = 0;
  int32_t stateIndex_ = 0;
};

}  // namespace battle
