// A place that offers this device's player a choice of status effects. The simulation gives the chosen one to
// fighters around, the same on every client.
#pragma once

#include "battle/data/StageRandomEffectData.h"
#include "battle/effects/StatusEffectEx.h"
#include "battle/fighters/Player.h"
#include "battle/room/ports/StageParts.h"
#include "battle/stage/RoomCommandHandler.h"
#include "engine/LifeRef.h"
#include "lockstep/loop/Changes.h"

namespace battle {

enum class RandomEventType : int32_t { Chest = 1, Effect = 2, Reward = 3 };

struct TriggerData {
  static void Describe(engine::TypeBuilder<TriggerData>& type);
  int32_t triggedIdx = 0;  // index of the chosen effect
};

// Carries out the server's command for random effects: loads the stage's random status effects for one
// player.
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

// Base of places that react when this device's player comes near.
class StageRandomEventObject : public engine::Component {
 public:
  using Effects = std::vector<StatusEffectEx*>;
  static void Describe(engine::TypeBuilder<StageRandomEventObject>& type);
  // the object in whose zone this device's player stands
  static inline engine::Ref<StageRandomEventObject> currentObj;

  int32_t triggedIdx = 0;  // used by scripts only
  engine::Ref<StageRandomEffectSpawner> spawner;
  RandomEventType eventType = RandomEventType::Effect;
  float detectionRadius = 3;
  bool isTrigged = false;
  bool isPlayerDetected = false;
  engine::Ref<FightableCharacter> triggedCha;

  virtual void Init(StageRandomEffectSpawner* owner, RandomEventType type, const Effects& effects);
  // Called by scripts when the player has chosen.
  static void OnTrigged(const TriggerData& data);

 protected:
  engine::Routine UpdateStatus();
  virtual void OnPlayerEnterZone(Player& /*player*/) {}
  virtual void OnPlayerExitZone(Player& /*player*/) {}
  // Sends the choice to all clients. False if `index` was not on offer.
  virtual bool SendChoice(int32_t /*index*/) { return true; }

 private:
  bool IsPlayerInTriggerZone(const Player& player) const;
};

// A place that offers the player a choice of status effects. Passes them to scripts as text in
// `effectDataForLua`.
class StageRandomEffectObject final : public StageRandomEventObject {
 public:
  static void Describe(engine::TypeBuilder<StageRandomEffectObject>& type);
  std::string effectDataForLua;
  std::vector<engine::Ref<StatusEffectEx>> randomEffects;  // the effects on offer, in this order

  void Init(StageRandomEffectSpawner* owner, RandomEventType type, const Effects& effects) override;

 protected:
  void OnPlayerEnterZone(Player& player) override;
  // Leaving any place that offers status effects ends the choice, even while the player stands in another.
  void OnPlayerExitZone(Player&) override { currentObj = nullptr; }
  bool SendChoice(int32_t index) override;

 private:
  struct Offer {
    std::string name;
    int32_t level;
  };
  std::vector<Offer> offers_;
};

// A component of the player who chose a status effect. Gives it once to each target near that player, and in
// loop mode goes on looking for new targets.
class StageRandomEffectLogic final : public engine::Component, public BattleObject {
 public:
  using Data = StageRandomEffectData;
  static constexpr const char* kChange = "stageEffect";
  static void Describe(engine::TypeBuilder<StageRandomEffectLogic>& type) { type.Base<Component>(); }
  // Called in the same tick on all clients when a player has chosen an effect.
  static bool Start(ChangeID id, const engine::Json& values, int32_t sender);
  void OnFixedUpdate() override;

 private:
  void AddEffectToValidTargets();

  engine::LifeRef<FightableCharacter> triggedCharacter_;
  Data data_;        // copy of a table row, as scripts may fill the table again
  LFloat interval_;  // seconds until the status effect is next given to fighters nearby
  std::vector<engine::LifeRef<FightableCharacter>> affectedCharacters_;
  bool goOnLogic_ = false;
};

}  // namespace battle
