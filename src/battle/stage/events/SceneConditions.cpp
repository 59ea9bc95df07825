#include "battle/stage/events/SceneConditions.h"

#include "battle/actors/ActorEvents.h"
#include "battle/room/Room.h"
#include "battle/room/ports/LocalClient.h"
#include "core/FixedPointFields.h"

namespace battle {

// ---- Messages

void BattleEndCondition::OnCreated() {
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
  Listen(MessengerEvents::ON_VIEW_LOADED, &ViewSwitchCondition::OnViewLoaded);
  Listen(MessengerEvents::ON_VIEW_UNLOADED, &ViewSwitchCondition::OnClearView);
}

void ViewSwitchCondition::Describe(engine::TypeBuilder<ViewSwitchCondition>& type) {
  type.Base<BaseCondition>().Fields<&ViewSwitchCondition::loadView, &ViewSwitchCondition::unloadView>();
}

void TriggerCondition::OnCreated() {
  Listen(triggerFlag == TriggerFlag::Enter ? MessengerEvents::ON_TRIGGER_ENTER
                                           : MessengerEvents::ON_TRIGGER_EXIT,
         &TriggerCondition::OnTrigger);
}

void TriggerCondition::Describe(engine::TypeBuilder<TriggerCondition>& type) {
  type.Base<BaseCondition>().Fields<&TriggerCondition::triggerID, &TriggerCondition::triggerFlag>();
}

// ---- Monsters

namespace {

MonsterSpawner* SpawnerOn(const engine::Ref<engine::SceneObject>& object) {
  return object ? object->GetComponent<MonsterSpawner>() : nullptr;
}

}  // namespace

void MonsterDeadCondition::OnCreated() {
  Listen(MessengerEvents::ON_MONSTER_DEAD, &MonsterDeadCondition::OnMonsterDead);
}

void MonsterDeadCondition::OnMonsterDead(MonsterSource* source, FightableCharacter*,
                                         std::shared_ptr<const MonsterSpawnInfo>) {
  if (source && source == SpawnerOn(monsterSpawner)) Count();
}

// `Evaluate` calls this, too, as no message reports monsters that could not be placed.
void MonsterDeadCondition::Count() {
  const MonsterSpawner* const spawner = SpawnerOn(monsterSpawner);
  if (!spawner || deadMonsterCount < 1 || spawner->GetDeathCount() < deadMonsterCount) return;
  if (std::exchange(countedRun_, spawner->GetRunCount()) != spawner->GetRunCount()) dead_ = true;
}

bool MonsterDeadCondition::Evaluate() {
  Count();
  return dead_;
}

void MonsterDeadCondition::OnFired() {
  // If another device reported the deaths first, `countedRun_` may be outdated here. Update it now, or the
  // condition would hold again for the same monsters.
  Count();
  dead_ = false;
}

void MonsterDeadCondition::Describe(engine::TypeBuilder<MonsterDeadCondition>& type) {
  using Self = MonsterDeadCondition;
  type.Base<BaseCondition>().Fields<&Self::monsterSpawner, &Self::deadMonsterCount>();
}

bool MonsterAllDeadCondition::Evaluate() {
  bool any = false;
  for (const auto& object : monsterSpawners) {
    const MonsterSpawner* const spawner = SpawnerOn(object);
    if (spawner && !spawner->IsAllDead()) return false;
    any = any || spawner;
  }
  return any;
}

void MonsterAllDeadCondition::Describe(engine::TypeBuilder<MonsterAllDeadCondition>& type) {
  type.Base<BaseCondition>();
  type.Fields<&MonsterAllDeadCondition::monsterSpawners>();
}

bool MonsterHPCondition::Evaluate() {
  const MonsterSpawner* const spawner = SpawnerOn(monsterSpawner);
  return spawner && spawner->IsSpawnCompleted() && spawner->AreAllBelow(hpLessThan);
}

void MonsterHPCondition::Describe(engine::TypeBuilder<MonsterHPCondition>& type) {
  using Self = MonsterHPCondition;
  type.Base<BaseCondition>().Fields<&Self::monsterSpawner, &Self::hpLessThan>();
}

// ---- Others

bool StageTimeConditon::Evaluate() {
  const LFloat time = Battlefield::current->stageTime();
  return time > LFloat::zero && time >= minTimeInclusive && time < maxTimeExclusive;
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

void GuildQuestCondition::OnCreated() {
  constexpr int32_t kStarted = 1;
  struct Quest {
    int32_t questID = 0;
    int32_t questState = 0;
    void From(const TableRow& row) {
      using Self = Quest;
      row.Read<&Self::questID, &Self::questState>(*this);
    }
  };
  const Player* const self = Battlefield::current->GetSelfPlayer();
  std::vector<Quest> quests;
  if (self && self->playerData.luaData) TableRow(self->playerData.luaData).ReadArray("guildQuests", quests);
  started_ = std::ranges::any_of(quests, [this](const Quest& quest) {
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
    if (!box->available()) ++opened;
  }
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
