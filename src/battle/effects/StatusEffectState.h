// A state in which a character gives one status effect to those around it: an aura, a war cry, a healing
// circle.
#pragma once

#include "battle/fighters/CharacterBaseState.h"
#include "engine/LifeRef.h"

namespace battle {

class StatusEffectState final : public CharacterBaseState {
 public:
  enum class TargetType : int32_t { Friend, Opponent };
  enum class ExecutionMode : int32_t { Once, Loop };
  struct ExecutionInfo {
    static void Describe(engine::TypeBuilder<ExecutionInfo>& type);
    LFloat detectionRadius = LFloat::one;
    std::string effectName;
    int32_t effectLevel = 0;
    bool IsValid() const { return !effectName.empty(); }
  };
  // Settings for one pass of a looping state.
  struct StateLoopInfo {
    static void Describe(engine::TypeBuilder<StateLoopInfo>& type);
    int32_t stateLoopedTimes = 0;
    std::vector<StateFX> stateFXs;
    std::vector<AudioInfo> audioInfos;
    ExecutionInfo executionInfo;
  };
  static void Describe(engine::TypeBuilder<StatusEffectState>& type);

  TargetType targetType = TargetType::Friend;
  LFloat detectionRadius = LFloat::one;
  std::string effectName;
  int32_t effectLevel = 0;
  int32_t startFrame = 0;
  ExecutionMode executionMode = ExecutionMode::Once;
  int32_t interval = 0;  // frames
  bool affectSelf = false;
  bool removeOnEnd = false;
  bool removeOnAway = false;
  LFloat awayThreshold;
  bool loadPlayerEffectDataFromConfig = false;
  std::vector<StateLoopInfo> stateLoopInfos;

  void Init(AIBehaviors& fsm, const InitParam* param) override;
  void StateEnded(AIBehaviors& fsm) override;
  bool PreAction(AIBehaviors& fsm) override;
  void DoAction(AIBehaviors& fsm) override;
  void OnCreated() override;

 protected:
  void onNewStateLoop(int32_t lastTimes) override;

 private:
  void InitExecutionInfo(const ExecutionInfo& info);
  void UninitExecutionInfo();
  void UpdateExecutionInfo();
  void AddEffectToValidTargets();
  bool AddBuffToTarget(FightableCharacter& target);
  void RemoveEffectFromAwayCharacters();
  StateLoopInfo* GetStateLoopInfo(int32_t loopedTimes);
  void StopLoop(int32_t loopedTimes);

  ExecutionInfo executionInfo_;  // made from the state's own fields
  ExecutionInfo curInfo_;        // the settings in use: `executionInfo_` or those of the current loop pass
  std::vector<engine::LifeRef<FightableCharacter>> affectedCharacters_;  // who got the current effect
  int32_t ticker_ = 0;
};

}  // namespace battle
