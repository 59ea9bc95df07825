// A place that offers this device's player a choice of status effects. What the player chooses is given to
// fighters around in the simulation, the same on every client.
#pragma once

#include "battle/effects/StatusEffectEx.h"
#include "battle/fighters/Player.h"
#include "battle/room/ports/StageParts.h"
#include "battle/stage/RoomCommandHandler.h"

namespace battle {

enum class RandomEventType : int32_t { Chest = 1, Effect = 2, Reward = 3 };
void DescribeType(engine::TypeBuilder<RandomEventType>& type);

struct TriggerData {
  static void Describe(engine::TypeBuilder<TriggerData>& type);
  int32_t triggedIdx = 0;  // of the chosen effect
};

// Prepares a player for the effects of a stage, when the server says so.
class StageRandomEffectSpawner final : public engine::Component, public IRoomCommandImplementer {
 public:
  static void Describe(engine::TypeBuilder<StageRandomEffectSpawner>& type);
  int32_t spawnedCount = 0;
  int32_t triggedCount = 0;

  void Execute(const RoomCommandData& cmdData, RoomCommandHandler& handler) override;
  void Stop() override {}
  bool IsFinished() const override { return triggedCount >= spawnedCount; }
  void Destroy() override;
};

class StageRandomEffectObject final : public engine::Component {
 public:
  using Effects = std::vector<StatusEffectEx*>;
  static void Describe(engine::TypeBuilder<StageRandomEffectObject>& type);
  // Where this device's player stands.
  static inline engine::Ref<StageRandomEffectObject> currentObj;

  RandomEventType eventType = RandomEventType::Effect;
  float detectionRadius = 3;
  bool isTrigged = false;
  bool isPlayerDetected = false;
  engine::Ref<FightableCharacter> triggedCha;
  engine::Ref<StageRandomEffectSpawner> spawner;
  std::string effectDataForLua;

  void Init(StageRandomEffectSpawner* owner, RandomEventType type, const Effects& effects);
  // The player has chosen.
  static void OnTrigged(const TriggerData& data);

 private:
  struct Offer {
    std::string name;
    int32_t level;
  };
  engine::Routine UpdateStatus();
  void Update(Player& player);
  bool IsPlayerInTriggerZone(const Player& player) const;
  void OnPlayerEnterZone(Player& player);
  bool SendChoice(int32_t index);

  std::vector<Offer> offers_;
  int32_t choices_ = 0;
};

// On whoever chose: gives the effect once, or again and again to those it hasn't reached yet.
class StageRandomEffectLogic final : public StageMachine {
 public:
  using Data = StageRandomEffectData;
  static constexpr const char* kChange = "stageEffect";
  static void Describe(engine::TypeBuilder<StageRandomEffectLogic>& type) {
    type.Name("StageRandomEffectLogic").Base<StageMachine>();
  }
  // In the tick of the change.
  static void Start(const engine::Json& values);
  void OnFixedUpdate() override;

 private:
  void AddEffectToValidTargets();

  engine::Ref<FightableCharacter> triggedCharacter;
  const Data* data_ = nullptr;
  LFloat interval;  // seconds until the next time
  std::vector<engine::Ref<FightableCharacter>> affectedCharacters;
  bool goOnLogic = false;
};

}  // namespace battle
