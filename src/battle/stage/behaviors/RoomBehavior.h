// A node by which designers script a stage: once its conditions hold it does its work, then it starts or ends
// other nodes.
#pragma once

#include "battle/room/ports/StageParts.h"
#include "math/LFloat.h"

namespace battle {

using Lockstep::Math::LFloat;

// Beside a node, which asks it for as long as it waits.
class RoomBehaviorCondition : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<RoomBehaviorCondition>& type);
  // The node has ended.
  virtual void Clear() {}
  // Else the node waits with all its conditions.
  virtual bool CanEvaluate() const { return true; }
  virtual bool Evaluate() = 0;

 protected:
  RoomBehaviorCondition() = default;
};

class RoomBehavior : public RoomNode {
 public:
  enum class ConditionCheckType : int32_t { Any, All };
  struct Action {
    enum class Type : int32_t { Activate, Deactivate };
    static void Describe(engine::TypeBuilder<Action>& type);
    Type type = Type::Activate;
    std::vector<engine::Ref<RoomBehavior>> behavoirs;
  };
  static void Describe(engine::TypeBuilder<RoomBehavior>& type);

  ConditionCheckType conditionCheckType = ConditionCheckType::Any;
  LFloat activeDelay;  // seconds
  std::vector<Action> actionsOnActivated;
  std::vector<Action> actionsOnFinished;
  bool checkOnce = false;

  void BeginRaw() override;
  virtual bool Begin();
  virtual bool End();
  void SetActivated(bool activated);
  bool IsRunning() const { return isRunning_; }
  bool IsActivated() const { return isActivated_; }

  void OnFixedUpdate() override;
  // The end of what this run has shown, which each client sees at its own time.
  bool OnShown(int32_t run) override;

  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;

 protected:
  RoomBehavior() = default;
  virtual void OnTriggeredInternal() {}
  virtual void OnActivatedInternal() {}
  // Undoes what was done; only for one that was triggered.
  virtual void OnFinishedInternal() {}
  // Else it ended during its delay, and has nothing to undo.
  bool HasActed() const { return hasActed_; }

  // For callbacks from outside the tick.
  std::function<void()> TellEnd();
  // Whether it shows something, and the first client that has seen it ends it.
  virtual bool IsShow() const { return false; }
  int32_t run() const { return run_; }

 private:
  bool CanCheckConditions() const;
  bool CheckConditions() const;
  void SetActivatedInternal();
  void Activate();
  static void DoActions(const std::vector<Action>& actions);

  std::vector<engine::Ref<RoomBehaviorCondition>> conditions_;
  bool isRunning_ = false;
  bool isActivated_ = false;
  bool startActivate_ = false;          // the conditions are tested
  bool startActivateInternal_ = false;  // the delay runs
  LFloat remainDelayTime_;              // so far
  bool hasActed_ = false;
  int32_t run_ = 0;  // counts its beginnings
};

// One that begins again.
class RoomBehaviorRepeatable : public RoomBehavior {
 public:
  static void Describe(engine::TypeBuilder<RoomBehaviorRepeatable>& type);
  int32_t maxExecutionTimes = 1;
  LFloat executionCooldown;  // seconds

  bool Begin() override;
  bool End() override;
  void OnFixedUpdate() override;

 protected:
  RoomBehaviorRepeatable() = default;

 private:
  bool isRestarting_ = false;
  int32_t executedTimes_ = 0;
  LFloat cdRemainTime_;
};

}  // namespace battle
