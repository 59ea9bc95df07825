// Conditions on the monsters that certain RoomCommandHandlers spawn: number, deaths, HP, arrival, events.
#pragma once

#include "battle/effects/Attributes.h"
#include "battle/stage/behaviors/RoomBehavior.h"
#include "battle/stage/conditions/AwaitedWaves.h"
#include "engine/LifeRef.h"

namespace battle {

// Base of conditions on monsters from certain places of the stage, `handlers`.
class MonsterCondition : public RoomBehaviorCondition {
 public:
  static void Describe(engine::TypeBuilder<MonsterCondition>& type);
  std::vector<engine::Ref<RoomCommandHandler>> handlers;
  void OnCreated() override;

 protected:
  MonsterCondition() = default;
  // Called for each spawner of `handlers` when it has placed all its monsters. A condition that is created
  // late first gets the spawners that still have living monsters.
  virtual void OnAllSpawned(MonsterSpawner& /*spawner*/) {}
  int32_t CountAlive() const;

 private:
  template <class Visit>
  void ForEachSpawner(Visit visit) const;
  void OnImplementerCreated(const RoomCommandHandler::Implementer& implementer);
};

// Holds when the number of living monsters spawned by `handlers` compares with `monsterCount` as
// `compareType` requires.
class RbcMonsterCount final : public MonsterCondition {
 public:
  static void Describe(engine::TypeBuilder<RbcMonsterCount>& type);
  CompareType compareType = CompareType::Equal;
  int32_t monsterCount = 0;
  bool Evaluate() override { return Compare(compareType, CountAlive(), monsterCount); }
};

// Holds when at least `deathCount` monsters spawned by `handlers` have died, or all of them. For all, each of
// `handlers` must have been answered since the node's last run, and twice if it is listed twice.
class RbcMonsterDeath final : public MonsterCondition {
 public:
  enum class CheckMode : int32_t { DeathCount, AllDead };
  static void Describe(engine::TypeBuilder<RbcMonsterDeath>& type);
  CheckMode checkMode = CheckMode::DeathCount;
  int32_t deathCount = 0;
  bool Evaluate() override;
  void Clear() override;

 protected:
  void OnAllSpawned(MonsterSpawner& spawner) override;

 private:
  void OnDeath() { ++deathCount_; }
  int32_t deathCount_ = 0;
  AwaitedWaves waves_;
};

// Holds when no living monster of the last wave of `spawnerHandler` has full HP: the HP ratio is rounded down
// to 0 or 1 before it is compared with `hpLessThan`. Once the whole wave is dead, it holds until the node has
// acted.
class RbcMonsterHP final : public RoomBehaviorCondition {
 public:
  static void Describe(engine::TypeBuilder<RbcMonsterHP>& type);
  engine::Ref<RoomCommandHandler> spawnerHandler;
  float hpLessThan = 0;
  bool Evaluate() override;
  void OnActed() override;

 private:
  size_t actedFor_ = 0;  // number of the wave for which the node has acted last, from 1
};

// Holds when monsters spawned by `handlers` have come within `activeRadius` of this component's object.
class RbcMonsterReach final : public MonsterCondition {
 public:
  enum class CheckType : int32_t { AllSpawned, AllAlive, Any };
  static void Describe(engine::TypeBuilder<RbcMonsterReach>& type);
  CheckType checkType = CheckType::AllSpawned;
  float activeRadius = 0;
  bool Evaluate() override;
  void Clear() override;

 protected:
  void OnAllSpawned(MonsterSpawner& spawner) override;

 private:
  std::vector<engine::LifeRef<FightableCharacter>> monsters_;  // outside `activeRadius` so far, even if dead
  int32_t totalMonstersCount_ = 0;
  int32_t totalReachedCount_ = 0;
};

// Base of conditions that hold once for each event, such as an attack, of a monster spawned by `handlers`. A
// cooldown and `maxTriggerTimes` limit how often.
class MonsterEventCondition : public MonsterCondition {
 public:
  static void Describe(engine::TypeBuilder<MonsterEventCondition>& type);
  int32_t maxTriggerTimes = 0;  // 0 for no limit; with n, up to n + 1 events count

  void OnCreated() override;
  bool Evaluate() override;
  void Clear() override;

 protected:
  MonsterEventCondition() = default;
  void OnAllSpawned(MonsterSpawner& spawner) override;
  virtual float GetCooldown() const = 0;
  virtual void Follow(FightableCharacter& monster) = 0;
  virtual void Unfollow(FightableCharacter& monster) = 0;
  void Count();

  float passedTime = 0;  // seconds since an event last made the condition hold

 private:
  struct Followed {
    engine::Ref<FightableCharacter> object;
    engine::LifeRef<FightableCharacter> life;
  };
  void OnRemoveCharacter(int32_t networkID);

  std::vector<Followed> followed_;
  bool triggered_ = false;
  int32_t triggeredTimes_ = 0;
};

// Holds when a monster spawned by `handlers` enters the state `stateName`.
class RbcMonsterStateChange final : public MonsterEventCondition {
 public:
  static void Describe(engine::TypeBuilder<RbcMonsterStateChange>& type);
  std::string stateName;
  float cooldown = 0;
  bool startWithCooldown = false;
  void OnCreated() override;

 protected:
  float GetCooldown() const override { return cooldown; }
  void Follow(FightableCharacter& monster) override;
  void Unfollow(FightableCharacter& monster) override;

 private:
  void OnNewState(const std::string& state, WeaponType weapon, StateFlag flag, const std::string& previous);
};

// Holds when a monster spawned by `handlers` attacks or is attacked.
class RbcMonsterBattleState final : public MonsterEventCondition {
 public:
  enum class ListenMode : int32_t { ListenAttacking, ListenAttacked };
  static void Describe(engine::TypeBuilder<RbcMonsterBattleState>& type);
  ListenMode listenMode = ListenMode::ListenAttacking;
  float coolTime = 1;
  bool startWithCooldown = true;  // despite the name, true lets the first event count without a cooldown
  void OnCreated() override;

 protected:
  float GetCooldown() const override { return coolTime; }
  void Follow(FightableCharacter& monster) override;
  void Unfollow(FightableCharacter& monster) override;

 private:
  void OnFight(const FightContext&) { Count(); }
};

}  // namespace battle
