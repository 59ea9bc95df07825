/*
 * Makes the stage's classes known to the engine and connects them to the room code.
 * RegisterStageTypes adds the component types, stores a handler in Room::stageChanges for each
 * kind of change that the stage handles, and finally points StageServices::current to the one
 * Services object. Through that pointer, callers that know only the StageServices interface reach
 * rewards, creature cards, weapon stores and the spawner manager. It has to run before a room uses
 * any of these.
 */
#include "battle/stage/Types.h"

#include "battle/room/Room.h"
#include "battle/stage/CreatureCardSpawner.h"
#include "battle/stage/FoodSpawner.h"
#include "battle/stage/MonsterSpawner.h"
#include "battle/stage/RoomCommandImplementerManager.h"
#include "battle/stage/behaviors/ShowNodes.h"
#include "battle/stage/behaviors/StageNodes.h"
#include "battle/stage/conditions/MonsterConditions.h"
#include "battle/stage/conditions/RadiusConditions.h"
#include "battle/stage/conditions/StageConditions.h"
#include "battle/stage/events/EventTrigger.h"
#include "battle/stage/events/SceneActions.h"
#include "battle/stage/events/SceneConditions.h"
#include "battle/stage/events/StageRandomEffect.h"
#include "battle/stage/loot/DropItemStates.h"
#include "battle/stage/loot/Pot.h"
#include "battle/stage/loot/RewardManager.h"
#include "battle/stage/loot/RewardStates.h"
#include "battle/stage/loot/TreasureBox.h"
#include "battle/stage/props/BlockState.h"
#include "battle/stage/props/Lightmaps.h"
#include "battle/stage/props/Props.h"
#include "battle/stage/props/StaticBatching.h"
#include "battle/stage/props/Wave.h"
#include "battle/stage/shop/WeaponStore.h"

namespace battle {

namespace {

// Holds no state: each method passes its call on to a stage class, so a single object can serve
// all rooms in turn.
class Services final : public StageServices {
 public:
  void DropRewards(const RoomRewardData& data, engine::Vector3 position) override {
    Reward::Drop(data, position);
  }
  void LoadCreatureCards(const engine::ScriptTable& cards, const engine::Delegate<void()>& done) override {
    // The callback is only handed on; nothing here calls it or waits for the cards.
    CreatureCardSpawner::LoadCreatureCards(cards, done);
  }
  const VTTransform* FindWeaponStore(int32_t positionID) const override {
    const WeaponStoreNPC* const store = WeaponStoreNPCManager::GetWeaponStoreNPC(positionID);
    // Callers have to expect null in two cases: no store was found for the ID, or the store's
    // transform reference is empty.
    return store ? store->transform3D.Get() : nullptr;
  }
  CommandImplementers* AddImplementers(engine::SceneObject& room) override {
    // Asking again for the same room object returns the manager it already has. A second one would
    // take over Instance and fill another pool of 200 food spawners. The scene object owns the
    // component, so the caller must not delete it.
    return &room.GetOrAddComponent<RoomCommandImplementerManager>();
  }
};

void RegisterSceneEvents() {
  engine::AddTypes<EventHandlerManager, EventHandlerHandlerEx, EventTrigger>();
  engine::AddTypes<BattleEndCondition, CustomizedCameraOverCondition, DialogueFinishCondition,
                   TipFinishCondition, StageEventConditon, ViewSwitchCondition, TriggerCondition,
                   MonsterDeadCondition, MonsterAllDeadCondition, MonsterHPCondition, StageTimeConditon,
                   EnterSceneCondition, LoadingCompletedCondition, GuildQuestCondition,
                   TreasureBoxOpenCondition, TestCondition>();
  engine::AddTypes<ClosePortalBlockAction, EnableObjectAction, GateAction, KillMonsterAction,
                   LockCharactersAction, StageCompleteAction, PlayAudioAction, FadeOutAudioAction,
                   RenderSettingsAction, ShowDialogueAction, ShowTipAction, ShowGameTipAction,
                   ShowTaskAimAction, TutorialEventAction, TestAction>();
  // The keys in this table have to differ from each other, as assigning to a key that is already
  // there replaces its handler.
  Room::stageChanges[EventHandlerHandlerEx::kChange] = &EventHandlerHandlerEx::OnChange;
}

}  // namespace

void RegisterStageTypes() {
  engine::AddTypes<StageRandomEffectSpawner, StageRandomEventObject, StageRandomEffectObject,
                   StageRandomEffectLogic, TriggerData>();
  engine::Registry::Add<RandomEventType>();
  Room::stageChanges[StageRandomEffectLogic::kChange] = &StageRandomEffectLogic::Start;
  engine::AddTypes<StoreSlotData, WeaponStoreSlotManager, BuySelfWeapon, WeaponStoreNPC,
                   WeaponStoreNPCManager, Pot>();
  engine::AddTypes<BlockState, BlockSign, BlockBox, Ball, PhysicsObject, BathStateProvider, NPC, Wave,
                   CreatureCardSpawner, LightMappingManager, PrefabLightmapData, StaticBatching>();
  engine::AddTypes<Reward, RewardBornState, RewardPickingState, RewardDisappearState,
                   IsRewardPickedTrigger>();
  engine::AddTypes<DropItem, DropItemBornState, DropItemPickingState, DropItemDisappearState,
                   IsDropItemPickedTrigger>();
  // The key is the one that OnActive passes to SendStageChange once a screen is dark. OnChange
  // then moves the players and completes the transfer, which also releases the hold on play, so a
  // running transfer depends on this entry.
  Room::stageChanges[TransferPlatform::kChange] = &TransferPlatform::OnChange;
  RegisterSceneEvents();
  // Contains the manager and two of the spawners that it adds as components. The third,
  // StageRandomEffectSpawner, is in the first list of this function.
  engine::AddTypes<RoomCommandHandler, RoomCommandImplementerManager, MonsterSpawner, FoodSpawner, Gate,
                   TransferPlatform, RewardData, TreasureBoxData, RewardManager, TreasureBox, TreasureBoxInfo,
                   TreasureBoxIdleState, TreasureBoxOpenState>();
  // RoomBehavior and RoomBehaviorRepeatable are in none of these lists: their constructors are
  // protected, so only classes derived from them can be created.
  engine::AddTypes<RoomCommandBehavoir, RoomFinishBehavoir, RoomGateBehavoir, RoomTransferBehaviour,
                   RoomEnableObjectBehavior, RoomRobotBehavior, RoomMonsterAndFoodLoaded,
                   RoomLookAtTargetBehavoir>();
  engine::AddTypes<RoomShowTipBehavoir, RoomShowGameTipBehavoir, RoomShowMonsterTipBehavior,
                   RoomCloseGameTipBehavoir, RoomShowTaskAimBehavoir, RoomDialogueBehavior,
                   RoomTutorialEventBehavior, RoomMoveCameraBehavior, RoomCameraStateBehavoir,
                   RoomPlayMonsterEnterCameraBehavoir>();
  engine::AddTypes<RbcStageTime, RbcRandomCondition, RbcBossValue, RbcAllFoodEatedCompleted,
                   RbcFoodLoadingCompleted, RbcEnterSceneCondition, RbcLoadingCompleted, RbcListenEvent,
                   RbcSelfPlayerHP, RbcRadius, RbcRadiusCount, RbcMonsterCount, RbcMonsterDeath, RbcMonsterHP,
                   RbcMonsterReach, RbcMonsterStateChange, RbcMonsterBattleState>();
  // Static, because the pointer set below outlives this call. A plain local object would leave it
  // dangling, while this one is built on the first call and then kept.
  static Services services;
  // Set last, so that on the first call the types are registered before anyone can reach the
  // services.
  StageServices::current = &services;
}

}  // namespace battle
