// Messages about fighters, which core::Messenger passes to all listeners.
#pragma once

#include "core/MessengerEvents.h"

namespace battle {
class Character;
class FightableCharacter;
class Player;
// Only declared here, though messages carry it by value: code that sends or receives such a
// message must include the full definition.
struct HPChangeArgs;
struct OpenDialogueEventArgs;
}  // namespace battle

namespace MessengerEvents {

using battle::Character;
using battle::FightableCharacter;
using battle::HPChangeArgs;
using battle::OpenDialogueEventArgs;
using battle::Player;

inline constexpr Message<Character*, Transform*> INIT_CHARACTER_DIALOGUE3D{"InitCharacterDialogue3D"};
inline constexpr Message<OpenDialogueEventArgs> ON_OPEN_DIALOGUE3D{"OnOpenDialogue3D"};
inline constexpr Message<Character*> ON_CLOSE_DIALOGUE3D{"OnCloseDialogue3D"};
inline constexpr Message<Character*> ON_DESTROY_DIALOGUE3D{"OnDestroyDialogue3D"};
// InitUI sends this only for fighters with isFloatingCharInfoEnabled. The transform is the pivot
// to which the info belongs.
inline constexpr Message<FightableCharacter*, Transform*> ON_ADD_FLOATING_CHAR_INFO{"OnAddFloatingCharInfo"};
inline constexpr Message<FightableCharacter*> ON_REMOVE_FLOATING_CHAR_INFO{"OnRemoveFloatingCharInfo"};
// Sent with false when a fighter dies, before its onDead event.
inline constexpr Message<FightableCharacter*, bool> ON_ENABLE_FLOATING_CHAR_INFO{"OnEnableFloatingCharInfo"};
// Sent by InitUI for every fighter that runs it, whatever the info flag says; UnintUI sends the
// counterpart.
inline constexpr Message<FightableCharacter*, Transform*> ON_ADD_FLOATING_TEXT{"OnAddFloatingText"};
inline constexpr Message<FightableCharacter*> ON_REMOVE_FLOATING_TEXT{"OnRemoveFloatingText"};
// Carries no amount: the shield has already changed, so read it from the fighter.
inline constexpr Message<FightableCharacter*> ON_CHANGE_SHIELD_FLOATING_TEXT{"OnChangeShieldFloatingText"};
// Serves more than HP: changes of SP and TP, parries, immunity and absorbed damage arrive here
// too, so a listener must go by the effect and value type in the arguments.
inline constexpr Message<FightableCharacter*, HPChangeArgs> ON_CHANGE_HP_FLOATING_TEXT{
    "OnChangeHPFloatingText"};
inline constexpr Message<FightableCharacter*> ON_UPDATE_AMMO_FLOATING_INFO{"OnUpdateAmmoFloatingInfo"};
inline constexpr Message<FightableCharacter*, float> ON_UPDATE_AMMO_CHARGING{"OnUpdateAmmoCharging"};
// Sent before the fighter's onBuffAdded event, and only if a text was asked for and exists.
inline constexpr Message<FightableCharacter*, HPChangeArgs> ON_ADD_BUFF_FLOATING_TEXT{
    "OnAddBuffFloatingText"};
inline constexpr Message<Player*> ON_SELF_PLAYER_SP_CHANGED{"OnSelfPlayerSPChanged"};
// Despite the name, OnResilienceChanged sends this for any fighter without checking for the own
// player, so a listener that wants only that one must test for it.
inline constexpr Message<FightableCharacter*> ON_SELF_CHARACRER_RESILIENCE_CHANGED{
    "OnSelfCharacterResilienceChanged"};
// The number is the new maximum. The fighter still stores the old one while this is sent, so use
// the argument.
inline constexpr Message<FightableCharacter*, int32_t> ON_CHARACTER_MAXHP_CHANGED{"OnCharacterMaxHpChanged"};
inline constexpr Message<FightableCharacter*, Transform*> ON_ADD_FLOATING_CHAR_GOLDTIPS{
    "OnAddFloatingCharGoldTips"};
inline constexpr Message<FightableCharacter*> ON_REMOVE_FLOATING_CHAR_GOLDTIPS{
    "OnRemoveFloatingCharGoldTips"};
inline constexpr Message<FightableCharacter*, std::string, std::string> ON_SHOW_FLOATING_CHARGOLDTIPS{
    "OnShowFloatingCharGoldTips"};
inline constexpr Message<FightableCharacter*> ON_HIDE_FLOATING_CHARGOLDTIPS{"OnHideFloatingCharGoldTips"};
inline constexpr Message<FightableCharacter*, engine::Color> ON_SET_CHARACTER_FLOATING_NAMECOLOR{
    "OnSetCharacterFloatingNameColor"};
inline constexpr Message<FightableCharacter*, std::string> ON_PLAYER_CHANGE_WEAPON_TIPS{
    "OnPlayerChangeWeaponTips"};
inline constexpr Message<FightableCharacter*, int32_t, int32_t> ON_PLAYER_CAST{"OnPlayerCast"};
inline constexpr Message<FightableCharacter*, float, float> ON_Player_Ammo_Recover{
    "OnPlayerAmmoRecoverProgress"};
inline constexpr Message<FightableCharacter*, float, float, float> OM_PLAYER_AMMO_RECOVER_PLUS{
    "OnPlayerAmmoRecoverProgressPlus"};
inline constexpr Message<Player*, int32_t> ON_ATTACK_MONSTER{"OnAttackMonster"};
inline constexpr Message<FightableCharacter*, bool> ON_PLAY_CLOAK{"OnPlayCloak"};
// Sent when this device begins or ceases to show a character; cloaks don't count.
inline constexpr Message<Character*, bool> ON_SHOW_CHARACTER{"OnShowCharacter"};
inline constexpr Message<Player*> ON_PLAYER_DEAD{"OnPlayerDead"};
inline constexpr Message<FightableCharacter*> ON_CHARACTER_ATTACKING{"OnCharacterAttacking"};
inline constexpr Message<FightableCharacter*, bool> ON_BATTLE_UI_MONSTER_ATTACKED{
    "OnBattleUIMonsterAttacked"};
inline constexpr Message<Player*> ON_PLAYER_INIT{"OnPlayerInit"};
inline constexpr Message<Player*, int32_t> ON_PLAYER_INJURED{"OnPlayerInjured"};
// The attacker comes first and may be null, then the damaged fighter, then the amount. The amount
// is negative and is the damage asked for, so it may exceed the HP really lost. Silent kills send
// it as well. On a fatal blow isDead is already set, but the locks and orders are cleared only
// afterwards.
inline constexpr Message<FightableCharacter*, FightableCharacter*, int32_t> ON_CHARACTER_DAMAGED{
    "OnCharacterDamaged"};

}  // namespace MessengerEvents
