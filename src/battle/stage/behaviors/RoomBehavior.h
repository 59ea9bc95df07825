// A node by which designers script a stage: once its conditions hold it does its work, then starts or ends
// other nodes. A node without a condition waits until another one activates it.
#pragma once

#include "battle/room/ports/StageParts.h"
#include "math/LFloat.h"

namespace battle {

using Lockstep::Math::LFloat;

// A condition on the node's own object, evaluated in each tick while the node waits.
class RoomBehaviorCondition : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<RoomBehaviorCondition>& type);
  // Called when the node does its work, after a delay if it has one.
  virtual void OnActed() {}
  // Called when the node has ended, even if it did no work.
  virtual void Clear() {}
  // While this is false, the node evaluates none of its conditions.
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

  void BeginRaw() override { Begin(); }
  virtual bool Begin();
  virtual bool End();
  void SetActivated(bool activated);
  bool IsRunning() const { return isRunning_; }
  bool IsActivated() const { return isActivated_; }

  void OnFixedUpdate() override;
  // Called in the same tick on all clients, when what the node shows, such as a dialogue, is over on the
  // first client. Ends the node if `run` is still its current run.
  bool OnShown(int32_t run) override;

  void OnCreated() override;

 protected:
  RoomBehavior() = default;
  // Called when another node activates or deactivates this one while it isn't running.
  virtual void OnActionBetweenRuns(bool /*activates*/) {}
  virtual void OnTriggeredInternal() {}
  virtual void OnActivatedInternal() {}
  // Undoes the node's work. Called only if the node was activated.
  virtual void OnFinishedInternal() {}
  // False if the node ended during its delay and has nothing to undo.
  bool HasActed() const { return hasActed_; }

  // Returns a callback that ends the node on all clients, unless it has begun again by then. The callback may
  // be called outside the tick.
  std::function<void()> MakeEndCallback();
  // True for nodes that show something to the player: they end on all clients as soon as one client has
  // finished showing it.
  virtual bool IsShow() const { return false; }
  int32_t run() const { return generation_; }

 private:
  bool CanCheckConditions() const;
  bool CheckConditions() const;
  void SetActivatedInternal();
  void Activate();
  static void DoActions(const std::vector<Action>& actions);

  std::vector<engine::Ref<RoomBehaviorCondition>> conditions_;
  bool isRunning_ = false;
  bool isActivated_ = false;
  bool startActivateInternal_ = false;  // `activeDelay` is running
  LFloat remainDelayTime_;              // seconds of `activeDelay` that have passed, despite the name
  bool hasActed_ = false;
  int32_t generation_ = 0;  // how often `Begin` has started this node
};

// A stage node that begins again after its end, `maxExecutionTimes` times in all.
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
  void OnActionBetweenRuns(bool activates) override;

 private:
  bool CanBeginAgain() const { return executedTimes_ < maxExecutionTimes; }

  bool isRestarting_ = false;
  bool activatesNextRun_ = false;  // another node has activated this one between two runs
  int32_t executedTimes_ = 0;
  LFloat cdRemainTime_;
};

}  // namespace battle
