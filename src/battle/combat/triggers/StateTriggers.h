// Triggers that test the state itself or the stage, or pass by chance.
#pragma once

#include "battle/combat/triggers/HeardEvent.h"
#include "lockstep/objects/GameplayObject.h"
#include "lockstep/states/BaseTrigger.h"
#include "lockstep/states/TimerTriggers.h"

namespace battle {

class Character;

// Passes when the current state has run its course.
class StateEndTrigger final : public BaseTrigger {
 public:
  static void Describe(engine::TypeBuilder<StateEndTrigger>& type) { type.Base<BaseTrigger>(); }
  bool Evaluate(AIBehaviors& fsm) override;
};

// Passes while the match's time is in a range, which is endless if `maxTimeExclusive` is 0.
class StageTimeTrigger final : public BaseTrigger {
 public:
  static void Describe(engine::TypeBuilder<StageTimeTrigger>& type);
  LFloat minTimeInclusive;
  LFloat maxTimeExclusive;
  bool Evaluate(AIBehaviors& fsm) override;
};

// Passes in battles that use the whole map.
class FullMapBattleTrigger final : public BaseTrigger {
 public:
  static void Describe(engine::TypeBuilder<FullMapBattleTrigger>& type) { type.Base<BaseTrigger>(); }
  bool Evaluate(AIBehaviors& fsm) override;
};

// Passes while there is a battle.
class InBattleStageTrigger final : public BaseTrigger {
 public:
  static void Describe(engine::TypeBuilder<InBattleStageTrigger>& type) { type.Base<BaseTrigger>(); }
  bool Evaluate(AIBehaviors& fsm) override;
};

// Never passes: there are no boss stages.
class BossStageTrigger final : public BaseTrigger {
 public:
  static void Describe(engine::TypeBuilder<BossStageTrigger>& type) { type.Base<BaseTrigger>(); }
  bool Evaluate(AIBehaviors&) override { return false; }
};

// Passes once the battle has loaded.
class LoadingCompletedTrigger final : public BaseTrigger {
 public:
  static void Describe(engine::TypeBuilder<LoadingCompletedTrigger>& type) { type.Base<BaseTrigger>(); }
  bool Evaluate(AIBehaviors& fsm) override;
};

// Passes by chance.
class ProbabilityTrigger final : public BaseTrigger {
 public:
  static void Describe(engine::TypeBuilder<ProbabilityTrigger>& type);
  LFloat probability;
  bool Evaluate(AIBehaviors& fsm) override;
};

// Passes when the cooldown of a state is over.
class CooldownFinishedTrigger final : public BaseTrigger {
 public:
  static void Describe(engine::TypeBuilder<CooldownFinishedTrigger>& type);
  engine::Ref<BaseState> observingState;
  bool Evaluate(AIBehaviors& fsm) override;
};

// Passes while any or all of `marks` are set, on the trigger's own object or for the whole battle.
class GlobalMarkTrigger final : public BaseTrigger {
 public:
  enum class CheckType : int32_t { ContainsAny, ContainsAll };
  static void Describe(engine::TypeBuilder<GlobalMarkTrigger>& type);
  GameplayObject::MarkScope markScope = GameplayObject::MarkScope::Character;
  CheckType checkType = CheckType::ContainsAny;
  std::vector<std::string> marks = std::vector<std::string>(1);  // no elements: the trigger always passes
  void Init(AIBehaviors& fsm) override;
  bool Evaluate(AIBehaviors& fsm) override;

 private:
  engine::Ref<GameplayObject> go_;
};

// Passes while the current animation is in a range of frames.
class AttackAnmFrameTrigger final : public BaseTrigger {
 public:
  static void Describe(engine::TypeBuilder<AttackAnmFrameTrigger>& type);
  int32_t changeMinFrame = 0;
  int32_t changeMaxFrame = 0;
  void Init(AIBehaviors&) override {}
  bool Evaluate(AIBehaviors& fsm) override;
};

// Passes when the event was broadcast since the state was entered.
class EventReceivedTrigger final : public BaseTrigger {
 public:
  static void Describe(engine::TypeBuilder<EventReceivedTrigger>& type);
  std::string eventName;
  void Init(AIBehaviors& fsm) override;
  bool Evaluate(AIBehaviors&) override { return event_.IsHeard(); }
  void OnCreated() override;

 private:
  HeardEvent event_;
};

// A timer that keeps running between entries of its state.
class AccumulatedTimerTrigger final : public TimerTrigger {
 public:
  enum class Mode : int32_t { TriggerOnce, TriggerAlways };
  static void Describe(engine::TypeBuilder<AccumulatedTimerTrigger>& type);
  Mode triggerMode = Mode::TriggerOnce;
  void Init(AIBehaviors& fsm) override;
  bool Evaluate(AIBehaviors&) override {
    return !(triggerMode == Mode::TriggerOnce && isTaken_) && DidTimeExpire();
  }
  void OnTaken() override { isTaken_ = true; }

 private:
  bool isInitialized_ = false;
  bool isTaken_ = false;
};

// The pause between attacks, adjusted by FightableCharacter::ScaleAttackIdle.
class AttackIdleTimerTrigger final : public TimerTrigger {
 public:
  static void Describe(engine::TypeBuilder<AttackIdleTimerTrigger>& type) { type.Base<TimerTrigger>(); }
  void Init(AIBehaviors& fsm) override;
};

}  // namespace battle
