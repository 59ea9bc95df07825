// Conditions of a scene's events. Most remember that a message has come.
#pragma once

#include "battle/actors/Monster.h"
#include "battle/stage/events/PlacedSpawners.h"
#include "battle/stage/events/SceneEvents.h"
#include "battle/stage/loot/TreasureBox.h"
#include "core/MessengerEvents.h"

namespace battle {

// ---- Messages

// Holds once the battle has ended with the result `battleResult`.
class BattleEndCondition final : public BaseCondition {
 public:
  static void Describe(engine::TypeBuilder<BattleEndCondition>& type);
  int32_t battleResult = 0;
  void OnCreated() override;

 protected:
  bool Evaluate() override { return matched_; }

 private:
  void OnBattleEnd(double result) {
    matched_ = matched_ || engine::TruncateTo<int32_t>(result) == battleResult;
  }
  bool matched_ = false;
};

// Holds once a state has shown a camera of its own and the main camera is back.
class CustomizedCameraOverCondition final : public BaseCondition {
 public:
  static void Describe(engine::TypeBuilder<CustomizedCameraOverCondition>& type) {
    type.Base<BaseCondition>();
  }
  void OnCreated() override;

 protected:
  bool Evaluate() override { return over_; }

 private:
  void OnOver() { over_ = true; }
  bool over_ = false;
};

// Base of conditions that wait for a message with a certain text.
class NewsCondition : public BaseCondition {
 public:
  static void Describe(engine::TypeBuilder<NewsCondition>& type) { type.Base<BaseCondition>(); }
  void OnCreated() override;

 protected:
  NewsCondition() = default;
  virtual core::Message<std::string> GetEvent() const = 0;
  virtual const std::string& GetWanted() const = 0;
  void Init() override { heard_ = false; }
  bool Evaluate() override { return heard_; }

 private:
  void OnNews(std::string id) { heard_ = heard_ || id == GetWanted(); }
  bool heard_ = false;
};

// Holds when a dialogue is over.
class DialogueFinishCondition final : public NewsCondition {
 public:
  static void Describe(engine::TypeBuilder<DialogueFinishCondition>& type);
  std::string dialogueID;

 protected:
  core::Message<std::string> GetEvent() const override { return MessengerEvents::ON_FINISH_DIALOGUE; }
  const std::string& GetWanted() const override { return dialogueID; }
};

// Holds when a tip was closed.
class TipFinishCondition final : public NewsCondition {
 public:
  static void Describe(engine::TypeBuilder<TipFinishCondition>& type);
  std::string tipID;

 protected:
  core::Message<std::string> GetEvent() const override { return MessengerEvents::ON_FINISH_TIP; }
  const std::string& GetWanted() const override { return tipID; }
};

// Holds when a stage event was sent.
class StageEventConditon final : public NewsCondition {
 public:
  static void Describe(engine::TypeBuilder<StageEventConditon>& type);
  std::string eventID;

 protected:
  core::Message<std::string> GetEvent() const override { return MessengerEvents::ON_STAGE_EVENT; }
  const std::string& GetWanted() const override { return eventID; }
};

// Holds once scripts have reported that a view, such as "battle", was loaded or unloaded. `loadView` and
// `unloadView` select which of the two counts.
class ViewSwitchCondition final : public BaseCondition {
 public:
  static void Describe(engine::TypeBuilder<ViewSwitchCondition>& type);
  bool loadView = true;
  bool unloadView = false;
  void OnCreated() override;

 protected:
  bool Evaluate() override { return switched_; }

 private:
  void OnViewLoaded(std::string) { switched_ = switched_ || loadView; }
  void OnClearView(engine::Value) { switched_ = switched_ || unloadView; }
  bool switched_ = false;
};

// Holds once each time a fighter enters the trigger `triggerID`, or leaves it if `triggerFlag` is `Exit`.
class TriggerCondition final : public BaseCondition {
 public:
  enum class TriggerFlag : int32_t { Enter, Exit };
  static void Describe(engine::TypeBuilder<TriggerCondition>& type);
  int32_t triggerID = 0;
  TriggerFlag triggerFlag = TriggerFlag::Enter;
  void OnCreated() override;
  int32_t CountOccasions() const override { return passages_; }
  void Take(int32_t passages) override {
    // Another device may have seen a few more. The limit keeps forged reports from overflowing the count.
    constexpr int32_t kMostAhead = 8;
    taken_ = std::max(taken_, std::min(passages, passages_ + kMostAhead));
    passages_ = std::max(passages_, taken_);
  }

 protected:
  bool Evaluate() override { return passages_ > taken_; }

 private:
  void OnTrigger(int32_t id) { passages_ += id == triggerID; }
  int32_t passages_ = 0;
  int32_t taken_ = 0;
};

// ---- Monsters; the referenced objects carry spawners or RoomCommandHandlers

// Holds when at least `deadMonsterCount` monsters of a spawner have died.
class MonsterDeadCondition final : public BaseCondition {
 public:
  static void Describe(engine::TypeBuilder<MonsterDeadCondition>& type);
  engine::Ref<engine::SceneObject> monsterSpawner;
  int32_t deadMonsterCount = 1;
  void OnCreated() override;

 protected:
  bool Evaluate() override;
  bool IsSimulated() const override { return true; }
  void OnFired() override;

 private:
  void OnMonsterDead(MonsterSource* source, FightableCharacter* attacker,
                     std::shared_ptr<const MonsterSpawnInfo> info);
  void OnImplementerCreated(const RoomCommandHandler::Implementer& implementer);
  void Count();
  PlacedSpawners spawners_;
  bool dead_ = false;
  // For each spawner, its `GetRunCount` when the condition last held: it holds once for each server answer.
  std::vector<int32_t> countedRuns_;
};

// Holds when all monsters of the spawners are dead.
class MonsterAllDeadCondition final : public BaseCondition {
 public:
  static void Describe(engine::TypeBuilder<MonsterAllDeadCondition>& type);
  std::vector<engine::Ref<engine::SceneObject>> monsterSpawners;
  void OnCreated() override;

 protected:
  bool Evaluate() override;
  bool IsSimulated() const override { return true; }

 private:
  PlacedSpawners spawners_;
};

// Holds when no living monster of a spawner has full HP: the HP ratio is rounded down to 0 or 1 before it is
// compared with `hpLessThan`.
class MonsterHPCondition final : public BaseCondition {
 public:
  static void Describe(engine::TypeBuilder<MonsterHPCondition>& type);
  engine::Ref<engine::SceneObject> monsterSpawner;
  float hpLessThan = 0;
  void OnCreated() override;

 protected:
  bool Evaluate() override;
  bool IsSimulated() const override { return true; }

 private:
  PlacedSpawners spawners_;
};

// ---- Others

// Holds while the match's time is in a range, which is endless if `maxTimeExclusive` is 0.
class StageTimeConditon final : public BaseCondition {
 public:
  static void Describe(engine::TypeBuilder<StageTimeConditon>& type);
  LFloat minTimeInclusive;
  LFloat maxTimeExclusive;

 protected:
  bool Evaluate() override;
  bool IsSimulated() const override { return true; }
};

// Holds once the player has entered the scene.
class EnterSceneCondition final : public BaseCondition {
 public:
  static void Describe(engine::TypeBuilder<EnterSceneCondition>& type) { type.Base<BaseCondition>(); }

 protected:
  bool Evaluate() override;
};

// Holds once the battle has loaded.
class LoadingCompletedCondition final : public BaseCondition {
 public:
  static void Describe(engine::TypeBuilder<LoadingCompletedCondition>& type) { type.Base<BaseCondition>(); }

 protected:
  bool Evaluate() override;
};

// Holds if this device's player had begun the guild quest when the condition first found that player.
class GuildQuestCondition final : public BaseCondition {
 public:
  static void Describe(engine::TypeBuilder<GuildQuestCondition>& type);
  int32_t guildQuestID = 0;

 protected:
  bool Evaluate() override;

 private:
  bool HasStarted(const Player& player) const;
  std::optional<bool> started_;
};

// Holds when one or all of the treasure boxes are open.
class TreasureBoxOpenCondition final : public BaseCondition {
 public:
  enum class CheckType : int32_t { AnyOpened, AllOpened };
  static void Describe(engine::TypeBuilder<TreasureBoxOpenCondition>& type);
  std::vector<engine::Ref<engine::SceneObject>> treasureBoxes;
  CheckType checkType = CheckType::AnyOpened;

 protected:
  bool Evaluate() override;
  bool IsSimulated() const override { return true; }
};

// Never holds: lets a scene's author switch something off.
class TestCondition final : public BaseCondition {
 public:
  static void Describe(engine::TypeBuilder<TestCondition>& type);
  int32_t xx = 0;

 protected:
  bool Evaluate() override { return false; }
  bool IsSimulated() const override { return true; }
};

}  // namespace battle
