/*
 * Decides whether the conditions of scene events hold. Conditions that wait for messages subscribe
 * in `OnCreated`; the callback sets a flag or raises a count, and `Evaluate` compares or returns
 * it. Others work out their answer from the current state of the battle, with `PlacedSpawners` as
 * the way to the monsters. `BaseCondition` may evaluate a condition many times before its event
 * fires, so `Evaluate` must not use up an occasion; `Take` and `OnFired` do that.
 */
#include "battle/stage/events/SceneConditions.h"

#include "battle/actors/ActorEvents.h"
#include "battle/room/Room.h"
#include "battle/room/ports/LocalClient.h"
#include "core/FixedPointFields.h"

namespace battle {

// ---- Messages

void BattleEndCondition::OnCreated() {
  // The flag is never cleared: after one matching result the condition holds at each evaluation,
  // even if another result follows.
  Listen(MessengerEvents::ON_BATTLE_END, &BattleEndCondition::OnBattleEnd);
}

void BattleEndCondition::Describe(engine::TypeBuilder<BattleEndCondition>& type) {
  type.Base<BaseCondition>();
  type.Fields<&BattleEndCondition::battleResult>();
}

void CustomizedCameraOverCondition::OnCreated() {
  Listen(MessengerEvents::ON_CUSTOMIZED_CAMERA_OVER, &CustomizedCameraOverCondition::OnOver);
}

void NewsCondition::OnCreated() {
  // `GetEvent` is virtual and implemented by the derived classes, so it can be called here but not
  // in the constructor of this base.
  Listen(GetEvent(), &NewsCondition::OnNews);
}

void DialogueFinishCondition::Describe(engine::TypeBuilder<DialogueFinishCondition>& type) {
  type.Base<NewsCondition>();
  type.Fields<&DialogueFinishCondition::dialogueID>();
}

void TipFinishCondition::Describe(engine::TypeBuilder<TipFinishCondition>& type) {
  type.Base<NewsCondition>().Fields<&TipFinishCondition::tipID>();
}

void StageEventConditon::Describe(engine::TypeBuilder<StageEventConditon>& type) {
  type.Base<NewsCondition>().Fields<&StageEventConditon::eventID>();
}

void ViewSwitchCondition::OnCreated() {
  // Both messages are always received; the callbacks look at `loadView` and `unloadView`. With
  // both set either message is enough, with neither the condition never holds. The name of the
  // view is ignored.
  Listen(MessengerEvents::ON_VIEW_LOADED, &ViewSwitchCondition::OnViewLoaded);
  Listen(MessengerEvents::ON_VIEW_UNLOADED, &ViewSwitchCondition::OnClearView);
}

void ViewSwitchCondition::Describe(engine::TypeBuilder<ViewSwitchCondition>& type) {
  type.Base<BaseCondition>().Fields<&ViewSwitchCondition::loadView, &ViewSwitchCondition::unloadView>();
}

void TriggerCondition::OnCreated() {
  // The flag is read once, so changing it later has no effect. Passages between two evaluations
  // fire the event once: after two entries `CountOccasions` gives 2, and `Take(2)` marks both as
  // used.
  Listen(triggerFlag == TriggerFlag::Enter ? MessengerEvents::ON_TRIGGER_ENTER
                                           : MessengerEvents::ON_TRIGGER_EXIT,
         &TriggerCondition::OnTrigger);
}

void TriggerCondition::Describe(engine::TypeBuilder<TriggerCondition>& type) {
  type.Base<BaseCondition>().Fields<&TriggerCondition::triggerID, &TriggerCondition::triggerFlag>();
}

// ---- Monsters

void MonsterDeadCondition::OnCreated() {
  // Following a single object keeps the number of each spawner stable, which `countedRuns_` needs
  // as its index.
  spawners_.Follow({&monsterSpawner, 1});
  Listen(MessengerEvents::ON_MONSTER_DEAD, &MonsterDeadCondition::OnMonsterDead);
  auto* const handler = monsterSpawner ? monsterSpawner->GetComponent<RoomCommandHandler>() : nullptr;
  if (handler) Listen(handler->onImplementerCreated, &MonsterDeadCondition::OnImplementerCreated);
}

// The message may concern any monster, so its arguments are ignored and the followed spawners are
// asked for their own counts.
void MonsterDeadCondition::OnMonsterDead(MonsterSource*, FightableCharacter*,
                                         std::shared_ptr<const MonsterSpawnInfo>) {
  Count();
}

// Monsters that could not be placed are dead already. A spawner without others is soon destroyed.
void MonsterDeadCondition::OnImplementerCreated(const RoomCommandHandler::Implementer&) {
  Count();
}

// `Evaluate` calls this, too, as no message reports monsters that a spawner on the object could not place.
void MonsterDeadCondition::Count() {
  spawners_.ForEach([this](const MonsterSpawner& spawner, size_t number) {
    // A `deadMonsterCount` below 1 never holds, or the condition would be true before any death.
    if (deadMonsterCount < 1 || spawner.GetDeathCount() < deadMonsterCount) return;
    if (number >= countedRuns_.size()) countedRuns_.resize(number + 1);
    // With `deadMonsterCount` 3, the third death in run 1 changes the entry from 0 to 1 and sets
    // `dead_`. A fourth death finds 1 already there and changes nothing; run 2 can set the flag
    // again.
    if (std::exchange(countedRuns_[number], spawner.GetRunCount()) != spawner.GetRunCount()) dead_ = true;
  });
}

bool MonsterDeadCondition::Evaluate() {
  Count();
  // The flag stays set until the event has fired, so it also survives the spawner, which may be
  // destroyed before the next evaluation.
  return dead_;
}

void MonsterDeadCondition::OnFired() {
  // If another device reported the deaths first, `countedRuns_` may be outdated here. Update it now, or the
  // condition would hold again for the same monsters.
  Count();
  // Must follow `Count`, which may have just set the flag.
  dead_ = false;
}

void MonsterDeadCondition::Describe(engine::TypeBuilder<MonsterDeadCondition>& type) {
  using Self = MonsterDeadCondition;
  type.Base<BaseCondition>().Fields<&Self::monsterSpawner, &Self::deadMonsterCount>();
}

void MonsterAllDeadCondition::OnCreated() {
  spawners_.Follow(monsterSpawners);
}

bool MonsterAllDeadCondition::Evaluate() {
  // Destroyed spawners are not visited and so can't hold this back. If the objects have neither a
  // spawner nor a handler, the result is false.
  return spawners_.AllOf([](const MonsterSpawner& spawner) { return spawner.IsAllDead(); });
}

void MonsterAllDeadCondition::Describe(engine::TypeBuilder<MonsterAllDeadCondition>& type) {
  type.Base<BaseCondition>();
  type.Fields<&MonsterAllDeadCondition::monsterSpawners>();
}

void MonsterHPCondition::OnCreated() {
  spawners_.Follow({&monsterSpawner, 1});
}

bool MonsterHPCondition::Evaluate() {
  return spawners_.AllOf([this](const MonsterSpawner& spawner) {
    // Without the first test, the condition could hold while some monsters have yet to appear.
    return spawner.IsSpawnCompleted() && spawner.AreAllBelow(hpLessThan);
  });
}

void MonsterHPCondition::Describe(engine::TypeBuilder<MonsterHPCondition>& type) {
  using Self = MonsterHPCondition;
  type.Base<BaseCondition>().Fields<&Self::monsterSpawner, &Self::hpLessThan>();
}

// ---- Others

bool StageTimeConditon::Evaluate() {
  return Battlefield::current->IsStageTimeIn(minTimeInclusive, maxTimeExclusive);
}

void StageTimeConditon::Describe(engine::TypeBuilder<StageTimeConditon>& type) {
  using Self = StageTimeConditon;
  type.Base<BaseCondition>().Fields<&Self::minTimeInclusive, &Self::maxTimeExclusive>();
}

bool EnterSceneCondition::Evaluate() {
  return LocalClient::current->IsEnteredScene();
}

bool LoadingCompletedCondition::Evaluate() {
  return Battlefield::current->isLoadingCompleted();
}

bool GuildQuestCondition::Evaluate() {
  const Player* const self = Battlefield::current->GetSelfPlayer();
  // Even a negative answer is kept, so the quests are read at most once. Without a player the
  // value stays empty, and the next evaluation tries again.
  if (!started_ && self) started_ = HasStarted(*self);
  return started_.value_or(false);
}

bool GuildQuestCondition::HasStarted(const Player& player) const {
  constexpr int32_t kStarted = 1;
  struct Quest {
    int32_t questID = 0;
    int32_t questState = 0;
    void From(const TableRow& row) {
      using Self = Quest;
      row.Read<&Self::questID, &Self::questState>(*this);
    }
  };
  std::vector<Quest> quests;
  // Without `luaData` the list stays empty and the quest counts as not started.
  if (player.playerData.luaData) TableRow(player.playerData.luaData).ReadArray("guildQuests", quests);
  return std::ranges::any_of(quests, [this](const Quest& quest) {
    return quest.questID == guildQuestID && quest.questState == kStarted;
  });
}

void GuildQuestCondition::Describe(engine::TypeBuilder<GuildQuestCondition>& type) {
  type.Base<BaseCondition>();
  type.Fields<&GuildQuestCondition::guildQuestID>();
}

bool TreasureBoxOpenCondition::Evaluate() {
  int32_t boxes = 0;
  int32_t opened = 0;
  for (const auto& object : treasureBoxes) {
    const auto* const box = object ? object->GetComponent<TreasureBox>() : nullptr;
    if (!box) continue;
    ++boxes;
    // A box that is no longer available counts as opened.
    if (!box->available()) ++opened;
  }
  // Entries without a box count on neither side: of three entries, one without a box and two
  // opened, 2 of 2 are open and `AllOpened` holds. With no box at all it doesn't.
  return checkType == CheckType::AllOpened ? boxes > 0 && opened == boxes : opened > 0;
}

void TreasureBoxOpenCondition::Describe(engine::TypeBuilder<TreasureBoxOpenCondition>& type) {
  using Self = TreasureBoxOpenCondition;
  type.Base<BaseCondition>().Fields<&Self::treasureBoxes, &Self::checkType>();
}

void TestCondition::Describe(engine::TypeBuilder<TestCondition>& type) {
  type.Base<BaseCondition>().Fields<&TestCondition::xx>();
}

}  // namespace battle
