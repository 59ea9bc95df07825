// Callbacks that scripts set and game code calls: inventory, interface, requests to the server. A callback
// may be empty: game code checks it before each call and continues without it. Main thread only.
//
// Convert results with `IsTrue()`, `ToInt32()`, or `TableOf` for a list or record.
#pragma once

#include "engine/JsonValue.h"
#include "engine/SceneObject.h"

namespace script_slots {

class LuaFunctionHelper {
 public:
  static void Describe(engine::TypeBuilder<LuaFunctionHelper>& type);

  using Action = engine::Delegate<void()>;
  using GetSelfPlayerIDDelegate = engine::Delegate<engine::Value()>;
  using GetSelfPlayerNameDelegate = engine::Delegate<engine::Value()>;
  using GetSkillLevelDelegate =
      engine::Delegate<engine::Value(int32_t skillID, engine::ScriptTable playerInfo)>;
  using GetEquippedSkillInfoDelegate =
      engine::Delegate<engine::Value(int32_t slotIndex, engine::ScriptTable playerInfo)>;
  using GetPassiveSkillsInfoDelegate = engine::Delegate<engine::Value(engine::ScriptTable playerInfo)>;
  using GetMaxSPRequirementOfEquippedSkillsDelegate =
      engine::Delegate<engine::Value(engine::ScriptTable playerInfo)>;
  using GetCurrentPetInfoDelegate = engine::Delegate<engine::Value(engine::ScriptTable playerInfo)>;
  using GetCurrentGuardianPetInfoDelegate = engine::Delegate<engine::Value(engine::ScriptTable playerInfo)>;
  using GetMainWeaponTypeDelegate = engine::Delegate<engine::Value(engine::ScriptTable playerInfo)>;
  using GetWeaponClassTypeDelegate =
      engine::Delegate<engine::Value(int32_t slot, engine::ScriptTable playerInfo)>;
  using ContainsInventoryItemDelegate = engine::Delegate<engine::Value(int32_t itemID)>;
  using SetupCustomizationByCharacterDelegate =
      engine::Delegate<void(engine::SceneObject* character, engine::ScriptTable characterInfo)>;
  using OpenRuleUIDelegate = engine::Delegate<void(std::string ruleID)>;
  using CloseUIDelegate = engine::Delegate<void(std::string uiName)>;
  using OpenGameTipUIDelegate = engine::Delegate<void(std::string locID, float duration, Action callback)>;
  using CloseGameTipUIDelegate = engine::Delegate<void()>;
  using OpenMonsterTipUIDelegate = engine::Delegate<void(int32_t monsterID, float duration, Action callback)>;
  using CloseMonsterTipUIDelegate = engine::Delegate<void()>;
  using OpenTaskAimUIDelegate = engine::Delegate<void(std::string locID, float duration)>;
  using GetLoadedUIObjectsDelegate = engine::Delegate<engine::Value()>;
  using GetFormattedLevelDelegate = engine::Delegate<std::string(int32_t level)>;
  using GetAllEquipedSkillStateNamesDelegate =
      engine::Delegate<engine::Value(engine::ScriptTable playerInfo)>;
  using BlackScreenDelegate = engine::Delegate<void(Action onFinished)>;
  using CreateLocalRobotDelegate =
      engine::Delegate<void(int32_t robotID, engine::Delegate<void(engine::SceneObject*)> callback)>;
  using GetWeaponStarLevelDelegate =
      engine::Delegate<engine::Value(int32_t slot, engine::ScriptTable playerInfo)>;
  using IsWeaponAwakedDelegate =
      engine::Delegate<engine::Value(int32_t slot, engine::ScriptTable playerInfo)>;
  using GetWeaponNextSkillEnhancmentDelegate =
      engine::Delegate<engine::Value(int32_t slot, engine::ScriptTable playerInfo)>;
  using IsSkillIgnoredByAIDelegate =
      engine::Delegate<engine::Value(int32_t skillID, engine::ScriptTable playerInfo)>;
  using StrictlyMonitorNetRequestDelegate =
      engine::Delegate<void(std::string route, std::string handlerID, int32_t commandID)>;
  using RoomRequestPreloadData = engine::Delegate<void(
      std::string route, engine::Json msg, engine::Delegate<void(int32_t, engine::ScriptTable)> callback)>;
  using OpenStageRandomEffectSelectDelegate = engine::Delegate<void(std::string data)>;
  using GetCreatureFxsDelegate = engine::Delegate<engine::Value()>;
  using GetCreaturePreloadInfoDelegate = engine::Delegate<engine::Value()>;
  using ShowAntiAddictionInfoDelegate = engine::Delegate<engine::Value(std::string jsonData)>;
  using OnRealNameVerifiedInfoDelegate = engine::Delegate<engine::Value(std::string jsonData)>;

  static inline Action Logout;
  static inline Action ChangeWeapon;
  static inline Action FillWeaponAmmo;
  static inline Action FillRageValue;
  static inline GetSelfPlayerIDDelegate GetSelfPlayerID;
  static inline GetSelfPlayerNameDelegate GetSelfPlayerName;
  static inline GetSkillLevelDelegate GetSkillLevel;
  static inline GetEquippedSkillInfoDelegate GetEquippedSkillInfo;
  static inline GetPassiveSkillsInfoDelegate GetPassiveSkillsInfo;
  static inline GetMaxSPRequirementOfEquippedSkillsDelegate GetMaxSPRequirementOfEquippedSkills;
  static inline GetCurrentPetInfoDelegate GetCurrentPetInfo;
  static inline GetCurrentGuardianPetInfoDelegate GetCurrentGuardianPetInfo;
  static inline GetMainWeaponTypeDelegate GetMainWeaponType;
  static inline GetWeaponClassTypeDelegate GetWeaponClassType;
  static inline ContainsInventoryItemDelegate ContainInventoryItem;
  static inline SetupCustomizationByCharacterDelegate SetupCustomizationByCharacter;
  static inline OpenRuleUIDelegate OpenRuleUI;
  static inline CloseUIDelegate CloseUI;
  static inline OpenGameTipUIDelegate OpenGameTipUI;
  static inline CloseGameTipUIDelegate CloseGameTipUI;
  static inline OpenMonsterTipUIDelegate OpenMonsterTipUI;
  static inline CloseMonsterTipUIDelegate CloseMonsterTipUI;
  static inline OpenTaskAimUIDelegate OpenTaskAimUI;
  static inline GetLoadedUIObjectsDelegate GetLoadedUIObjects;
  static inline GetFormattedLevelDelegate GetFormattedLevel;
  static inline GetAllEquipedSkillStateNamesDelegate GetAllEquipedSkillStateNames;
  static inline BlackScreenDelegate FadeInBlackScreen;
  static inline BlackScreenDelegate FadeOutBlackScreen;
  static inline CreateLocalRobotDelegate CreateLocalRobot;
  static inline engine::Delegate<void(int32_t)> TotalBossValueChanged;
  static inline engine::Delegate<void(bool)> EnableBattleUIs;
  static inline engine::Delegate<void(bool)> CheatToEnableBattleUIs;
  static inline GetWeaponStarLevelDelegate GetWeaponStarLevel;
  static inline IsWeaponAwakedDelegate IsWeaponAwaked;
  static inline GetWeaponNextSkillEnhancmentDelegate GetWeaponNextSkillEnhancment;
  static inline IsSkillIgnoredByAIDelegate IsSkillIgnoredByAI;
  static inline StrictlyMonitorNetRequestDelegate StrictlyMonitorNetRequest;
  static inline RoomRequestPreloadData PreloadRoomData;
  static inline OpenStageRandomEffectSelectDelegate OpenStageRandomEffectSelect;
  static inline GetCreatureFxsDelegate GetCreatureFxs;
  static inline GetCreaturePreloadInfoDelegate GetCreaturePreloadInfo;
  static inline ShowAntiAddictionInfoDelegate ShowAntiAddictionInfo;
  static inline OnRealNameVerifiedInfoDelegate OnRealNameVerifiedInfo;
  static inline Action NextDialogue;
  static inline Action UpdateDebugInfoPanel;

  // ---- Functions that make the callbacks easier to use

  // Calls `show`, which lets a script show something to the player. `ended` is called exactly once: when the
  // script reports the end, or at once if `show` returns false or fails.
  static void Show(std::string_view what, const std::function<bool(const Action& ended)>& show,
                   const Action& ended);
  // Lets a script turn the screen black, and then calls `step`. If no script does this, or if it fails,
  // `step` is called at once. Call ShowScreen afterwards. Battles use `BlackScreen`, as several parts may
  // cover the screen at once.
  static void CoverScreen(const Action& step);
  static void ShowScreen();
  // Returns the table that a script function has returned; null if the result isn't a table.
  static engine::ScriptTable TableOf(const engine::Value& answer);

  // Removes all callbacks. Only tests use it.
  static void Clear();
};

}  // namespace script_slots
