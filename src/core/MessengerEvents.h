// Events exchanged through the Messenger, with their names and argument types. Higher layers declare events
// whose arguments have their own types.
#pragma once

#include "core/Messenger.h"
#include "math/LFloat.h"

namespace engine {
// Declarations are enough, since the messages here hold these types only as pointers. Code that
// uses the objects needs their headers.
class SceneObject;
class Transform;
}  // namespace engine

namespace MessengerEvents {

using core::Message;
using engine::SceneObject;
using engine::Transform;

// A constant joins a text with a list of types, but the Messenger finds events by the text alone.
// The compiler checks C++ listeners and broadcasts against the types. Scripts pass only the text,
// so a text changed here must also change in the scripts that use it.
inline constexpr Message<> LOGOUT{"Logout"};
// A broadcast may pass a literal, as the argument is converted to std::string first. The listener
// takes the text by value or by const reference.
inline constexpr Message<std::string> TUTORIAL_EVENT{"TutorialEvent"};
inline constexpr Message<> LOCK_PLAYER_AS_OPPONENT{"LockPlayerAsOpponent"};
// A listener can't tell a missing text from an empty one, because both arrive as an empty string.
inline constexpr Message<std::string> ON_START_DIALOGUE{"OnStartDialogue"};
inline constexpr Message<std::string> ON_FINISH_DIALOGUE{"OnFinishDialogue"};
inline constexpr Message<std::string> ON_FINISH_TIP{"OnFinishTip"};
// The text doesn't always follow the constant: this event is ViewLoaded in the table, and the next
// one is ClearView.
inline constexpr Message<std::string> ON_VIEW_LOADED{"ViewLoaded"};
// The argument stays untyped. A listener's parameter must be engine::Value itself, and the
// listener has to find out what the value holds before reading it.
inline constexpr Message<engine::Value> ON_VIEW_UNLOADED{"ClearView"};
inline constexpr Message<std::string> ON_INTERACTIVE_OBJECT_UPDATED{"OnInteractiveObjectUpdated"};
inline constexpr Message<> ON_CUSTOMIZED_CAMERA_OVER{"OnCustomizedCameraOver"};
inline constexpr Message<bool> ON_SHOW_BATTLE_UI{"OnShowBattleUI"};
// A C++ broadcast may pass an int, which becomes a double in the call. A listener gets no such
// freedom: one with an int32_t parameter doesn't compile with this message.
inline constexpr Message<double> ON_BATTLE_END{"OnBattleEnd"};
// With three arguments of one type the compiler can't notice a wrong order, so broadcasters and
// listeners must agree on it. The same goes for the other messages that repeat a type.
inline constexpr Message<int32_t, int32_t, int32_t> ON_PLAYER_EXP_CHANGED{"OnPlayerExpChanged"};
// The broadcast's values end when it returns. A listener that stores the pointer must make sure
// itself that the object still exists later.
inline constexpr Message<SceneObject*> ON_SET_MONSTER_HEAD_INFO{"OnSetMonsterHeadInfo"};
inline constexpr Message<SceneObject*, Transform*> ON_ADD_TIP_TEXT{"OnAddTipText"};
inline constexpr Message<SceneObject*> ON_REMOVE_TIP_TEXT{"OnRemoveTipText"};
inline constexpr Message<SceneObject*, bool, std::string> ON_SHOW_TIP_TEXT{"OnShowTipText"};
// From a script the second argument comes as a double and is converted to float for the listener.
// From C++ it is a float already and is read without conversion.
inline constexpr Message<bool, float> ON_FORCE_POWER_TIME{"OnForcePowerTime"};
inline constexpr Message<int32_t, std::string, std::string> ON_BUFF_TRIGGERED{"OnBuffTriggered"};
inline constexpr Message<int32_t> ON_ASSIST_CHAIN_TRIGGERED{"OnAssistChainTriggered"};
inline constexpr Message<std::string> ON_DEVILS_CHANGED{"OnDevilsChanged"};
inline constexpr Message<> ON_APPLY_MUSIC{"OnApplyMusic"};
inline constexpr Message<> ON_APPLY_SOUND{"OnApplySound"};
inline constexpr Message<> ON_APPLY_VOICE{"OnApplyVoice"};
inline constexpr Message<> ON_APPLY_QUALITY{"OnApplyQuality"};
// The table knows this event as OnApplyPinJoystick, so scripts must use that text and not one
// derived from the constant.
inline constexpr Message<> ON_APPLY_JOYSTICK_MODE{"OnApplyPinJoystick"};
inline constexpr Message<> ON_EXIT_STAGE{"OnExitStage"};
inline constexpr Message<> ON_ENTER_SCENE{"OnEnterScene"};
// A script's number, such as 3.0, reaches the listener as the int32_t 3. Without this conversion a
// double wouldn't match the parameter's exact type.
inline constexpr Message<int32_t> ON_TRIGGER_ENTER{"OnTriggerEnter"};
inline constexpr Message<int32_t> ON_TRIGGER_EXIT{"OnTriggerExit"};
inline constexpr Message<> ON_STAGE_START{"OnStageStart"};
inline constexpr Message<> ON_STAGE_COMPLETE{"OnStageComplete"};
inline constexpr Message<> ON_STAGE_FAIL{"OnStageFail"};
inline constexpr Message<std::string> ON_EVENT_EXECUTE{"OnEventExecute"};
inline constexpr Message<std::string> ON_STAGE_EVENT{"OnStageEvent"};
inline constexpr Message<int32_t> ON_SELF_PLAYER_ATTACKING{"OnSelfPlayerAttacking"};
inline constexpr Message<bool> ON_SELF_PLAYER_ATTACKED{"OnSelfPlayerAttacked"};
inline constexpr Message<> ON_SELF_PLAYER_DAMAGED{"OnSelfPlayerDamaged"};
inline constexpr Message<int32_t> ON_REMOVE_CHARACTER{"OnRemoveCharacter"};
inline constexpr Message<int32_t, int32_t, int32_t> ON_CREATURE_EAT_FOOD{"OnCreatureEatFood"};
inline constexpr Message<> ON_LODING_COMPLETEED{"LoadingCompleted"};
inline constexpr Message<> ON_BATTLE_START{"OnBattleStart"};
inline constexpr Message<int32_t> ON_PLAYER_RELIVE{"OnPlayerRelive"};
inline constexpr Message<std::string> ON_PLAYER_BECOME_DEVILS{"OnPlayerBecomeDevils"};
inline constexpr Message<double> ON_PLAYER_BECOME_CROWN{"OnPlayerBecomeCrown"};
inline constexpr Message<int32_t> ON_MONSTER_SPAWNED_WITH_FACTION{"OnMonsterSpawnedWithFaction"};
inline constexpr Message<int32_t> ON_MONSTER_DEAD_WITH_FACTION{"OnMonsterDeadWithFaction"};
// Names are compared with their letter case, so this one has to be written in capitals everywhere.
inline constexpr Message<> ON_STARTROBOTAI{"ON_STARTROBOTAI"};
inline constexpr Message<engine::ScriptTable> ON_PICK_PLAYER{"OnPickPlayer"};
inline constexpr Message<float> ON_SELF_PLAYER_HP_CHANGED{"OnSelfPlayerHPChanged"};
// Has a fourth argument, a float, that ON_SELF_CANNOT_PICK_WEAPON lacks. One handler can't serve
// both events.
inline constexpr Message<int32_t, int32_t, int32_t, float> ON_SELF_CAN_PICK_WEAPON{"OnSelfCanPickWeapon"};
inline constexpr Message<int32_t, int32_t, int32_t> ON_SELF_CANNOT_PICK_WEAPON{"OnSelfCannotPickWeapon"};
inline constexpr Message<int32_t, int32_t, int32_t> ON_AUTO_PICK_WEAPON{"OnAutoPickWeapon"};
inline constexpr Message<int32_t, int32_t, int32_t> ON_LEVELUP_GET_WEAPON{"OnLevelUpGetWeapon"};
inline constexpr Message<int32_t> ON_SELF_CHANGE_RAGE_VALUE{"OnSelfChangeRageValue"};
inline constexpr Message<int32_t, int32_t, int32_t> ON_SELF_CAN_PICK_WEAPONBOX{"OnSelfCanPickWeaponBox"};
inline constexpr Message<int32_t, int32_t, int32_t> ON_SELF_CANNOT_PICK_WEAPONBOX{
    "OnSelfCannotPickWeaponBox"};
// Four arguments are the limit; a fifth would fail the static_assert in Message. The counterpart
// ON_SELF_CANNOT_WEAPONBOX_STORE carries none, so its handler takes no parameters.
inline constexpr Message<int32_t, int32_t, int32_t, int32_t> ON_SELF_CAN_WEAPONBOX_STORE{
    "OnSelfCanWeaponStore"};
inline constexpr Message<> ON_SELF_CANNOT_WEAPONBOX_STORE{"OnSelfCannotWeaponStore"};
inline constexpr Message<int32_t> ON_SELF_SHOW_BUY_WEAPON{"OnSelfShowBuyWeapon"};
inline constexpr Message<int32_t, int32_t, int32_t> ON_SELF_CAN_BUY_WEAPON{"OnSelfCanBuyWeapon"};
inline constexpr Message<> ON_SELF_CANNOT_BUY_WEAPON{"OnSelfCannotBuyWeapon"};
inline constexpr Message<int32_t, bool> ON_PLAYER_CAPTURE_CENTER{"OnPlayerCaptureCenter"};
// Has the same text as ON_PLAYER_CALLMOUNT_BY_EFFECT, so both are one event in the table and the
// first listener decides the argument count. While a listener with one argument is registered,
// adding one with four throws a ListenerException, and a broadcast with four arguments ends in a
// BroadcastException, thrown or passed to onError.
inline constexpr Message<int32_t> ON_PLAYER_CALLMOUNT{"OnPlayerCallMount"};
// ON_PLAYER_CALLMOUNT with the arguments that effects send: player, mount, camera, and a callback for when
// the mount is gone.
inline constexpr Message<int32_t, engine::ScriptTable, engine::ScriptTable, engine::Delegate<void()>>
    ON_PLAYER_CALLMOUNT_BY_EFFECT{"OnPlayerCallMount"};
inline constexpr Message<int32_t> ON_PLAYER_MOUNTDEAD{"OnPlayerMountDead"};
// A listener must take LFloat here and in ON_PLAYER_CHANGE_GOLD; a handler declared with another
// number type doesn't match the message.
inline constexpr Message<int32_t, Lockstep::Math::LFloat, bool> ON_PLAYER_CHANGE_XP{"OnPlayerChangeXP"};
inline constexpr Message<int32_t, Lockstep::Math::LFloat, bool> ON_PLAYER_CHANGE_GOLD{"OnPlayerChangeGold"};
inline constexpr Message<> LOADING_TASKS_ALL_DONE{"LoadingTasksAllDone"};
// A reference, so both constants are the same object. A listener added through one is called by a
// broadcast through the other.
inline constexpr auto& LOADING_COMPLETED = ON_LODING_COMPLETEED;
inline constexpr Message<SceneObject*> ON_3DOBJECT_PRESSED{"On3DObjectPressed"};
inline constexpr Message<SceneObject*> ON_3DOBJECT_CLICKED{"On3DObjectClicked"};
inline constexpr Message<engine::Vector3, std::string> ON_SPAWN_PLAYER_DEAD_POSITION{
    "OnSpawnPlayerDeadPosition"};
inline constexpr Message<std::string> ON_CHARACTER_CREATION_LOOK_POS{"OnCharacterCreationLookPos"};
inline constexpr Message<> ON_CAMERA_ANIMATION_STOP{"CameraAnimationStop"};
inline constexpr Message<std::string> ON_3D_COLLIDER_CLICKED{"On3DColliderClicked"};
inline constexpr Message<int32_t> ON_CREATURE_CLICKED{"OnCreatureClicked"};
// Carries a text, while ON_CREATURE_CLICKED carries an int32_t, so the two events need handlers
// with different parameters.
inline constexpr Message<std::string> ON_CANCEL_CREATURE_CLICKED{"OnCancelCreatureClicked"};
inline constexpr Message<std::string> ON_CLICK_CREATURE_LEVELUP_UI{"OnClickCreatureLevelUpUI"};
inline constexpr Message<int32_t, Transform*> ON_CLICK_HANGUPTIP{"OnClickHangUpTip"};
inline constexpr Message<std::string> ON_CREATURE_LEVEL_UP{"OnCreatureLevelUp"};
inline constexpr Message<std::string, bool> ON_ENABLE_LEVELUPTIP{"OnEnableLevelUpTip"};
inline constexpr Message<bool> ON_ENABLE_FINGERCONTROL{"OnEnableFingerControl"};
inline constexpr Message<SceneObject*, Transform*> ON_ADD_BUILDING_HUD_TEXT{"OnAddBuildingHudText"};
inline constexpr Message<bool> ON_APPLICATION_PAUSE{"OnApplicationPause"};
inline constexpr Message<SceneObject*> ON_TRANSFER_COMPLETED{"OnTransferCompleted"};
inline constexpr Message<> OPEN_LOG_CONSOLE{"OpenLogConsole"};
inline constexpr Message<std::string, std::string> ON_MOVE_TO_NPC{"OnMoveToNpc"};
inline constexpr Message<> LOW_FPS_DETECTED{"LowFPSDetected"};

// Each of these ends a stage. Several may arrive for one stage.
inline constexpr Message<> STAGE_ENDS[] = {LOGOUT, ON_STAGE_COMPLETE, ON_EXIT_STAGE};

// Used by scripts only. If C++ code needs one, declare its arguments here.
inline constexpr const char* CUTSCENE_EVENT = "CutsceneEvent";
// AddListener and Broadcast don't accept a plain text like this. Wrapped as
// Message<>{ON_SET_BATTLE_UI} it fits a listener without parameters, but a script that then sends
// one value causes a BroadcastException.
inline constexpr const char* ON_SET_BATTLE_UI = "OnSetBattleUI";
inline constexpr const char* ON_SELF_PLAYER_FURY_CHANGED = "OnSelfPlayerFuryChanged";
inline constexpr const char* ON_SUSPEND_CONTINUE = "OnSuspendContinue";
inline constexpr const char* ON_ALL_PLAYERS_DEAD = "OnAllPlayersDead";
// A different text from LoadingCompleted, so listeners of LOADING_COMPLETED don't receive this
// event.
inline constexpr const char* ON_RES_LOADING_COMPLETED = "OnResLoadingCompleted";
inline constexpr const char* ON_CREATE_MONSTER = "OnCreateMonster";
inline constexpr const char* ON_CREATE_TREASUREBOX = "OnCreateTreasureBox";
// BroadcastFromScript and MarkAsPermanent take a string_view, so these constants can be passed to
// them directly.
inline constexpr const char* ON_RIDING_BATTLE_BEGIN = "OnRidingBattleBegin";
inline constexpr const char* ON_RIDING_BATTLE_END = "OnRidingBattleEnd";
inline constexpr const char* ON_SHOW_ROOM_MAP = "OnShowRoomMap";
inline constexpr const char* ON_ORE_POINT_DIGGED = "OnOrePointDigged";
inline constexpr const char* ON_INTERACTION_BEGIN = "OnInteractionBegin";
inline constexpr const char* ON_INTERACTION_END = "OnInteractionEnd";
inline constexpr const char* ON_MONSTER_DAMAGED = "OnMonsterDamaged";
inline constexpr const char* ON_MONSTER_KILL_BONUS = "OnMonsterKillBonus";
// The suffix belongs to the constant only; the event itself is OnCharacterAdded.
inline constexpr const char* ON_CHARACTER_ADDED_SHARED = "OnCharacterAdded";
inline constexpr const char* ON_CHARACTER_PREDESTROY = "OnCharacterPreDestroy";
inline constexpr const char* ON_SELF_PLAYER_CAST_SKILL = "OnSelfPlayerCastSkill";
inline constexpr const char* ON_PLAYER_CHANGEWEAPON = "OnPlayerChangeWeapon";
// The spelling is part of the event's name and must be the same wherever it is sent or received.
inline constexpr const char* ON_SELF_REFLASH_FILL_WEAPON_BTN = "OnSelfReflashFillWeaponBtn";
inline constexpr const char* ON_PLAYER_ADDBUFF = "OnPlayerAddBuff";
inline constexpr const char* ON_PLAYER_REMOVEBUFF = "OnPlayerRemoveBuff";
inline constexpr const char* ON_LOBBY_BUILDING_CLICKED = "OnLobbyBuildingClicked";
inline constexpr const char* ON_LOGIN_ACTION = "OnLoginAction";
inline constexpr const char* ON_CREATE_FLAG = "OnCreateFlag";
inline constexpr const char* ON_START_CAPTURE_FLAG = "OnStartCaptureFlag";
inline constexpr const char* ON_SET_FLAG_STATE = "OnSetFlagState";
inline constexpr const char* ON_STATE_CHANGED = "OnStateChanged";
inline constexpr const char* ON_DIG_OREPOINT = "OnDigOrePoint";
inline constexpr const char* ON_OREPOINT_COUNT_CHANGED = "OnOrePointCountChanged";

}  // namespace MessengerEvents
