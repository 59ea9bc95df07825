/*
 * Registers callback slots and their callable types for scripts, and wraps some of the slots for
 * easier use. `Show` is the core: it runs a piece of script under a guard and hands it a callback
 * that works once, so that game code waiting for the end of a display also continues if no script
 * shows one. `CoverScreen` passes the black screen through it; `ShowScreen` is the counterpart and
 * waits for nothing. The slots are static and shared by all callers.
 */
#include "script_slots/LuaFunctionHelper.h"

#include <memory>
#include <utility>

#include "engine/Guard.h"
#include "engine/base/Log.h"
#include "script_slots/AddCallable.h"

namespace script_slots {

// The slots are template arguments without name strings, unlike the callable types below. The list
// must be kept in step with the header by hand: a slot missing here is neither registered for
// scripts nor emptied by `Clear`.
void LuaFunctionHelper::Describe(engine::TypeBuilder<LuaFunctionHelper>& type) {
  type.StaticProperties<
      &Logout, &ChangeWeapon, &FillWeaponAmmo, &FillRageValue, &GetSelfPlayerID, &GetSelfPlayerName,
      &GetSkillLevel, &GetEquippedSkillInfo, &GetPassiveSkillsInfo, &GetMaxSPRequirementOfEquippedSkills,
      &GetCurrentPetInfo, &GetCurrentGuardianPetInfo, &GetMainWeaponType, &GetWeaponClassType,
      &ContainInventoryItem, &SetupCustomizationByCharacter, &OpenRuleUI, &CloseUI, &OpenGameTipUI,
      &CloseGameTipUI, &OpenMonsterTipUI, &CloseMonsterTipUI, &OpenTaskAimUI, &GetLoadedUIObjects,
      &GetFormattedLevel, &GetAllEquipedSkillStateNames, &FadeInBlackScreen, &FadeOutBlackScreen,
      &CreateLocalRobot, &TotalBossValueChanged, &EnableBattleUIs, &CheatToEnableBattleUIs,
      &GetWeaponStarLevel, &IsWeaponAwaked, &GetWeaponNextSkillEnhancment, &IsSkillIgnoredByAI,
      &StrictlyMonitorNetRequest, &PreloadRoomData, &OpenStageRandomEffectSelect, &GetCreatureFxs,
      &GetCreaturePreloadInfo, &ShowAntiAddictionInfo, &OnRealNameVerifiedInfo, &NextDialogue,
      &UpdateDebugInfoPanel>();

  // The type and the string are written separately, so nothing checks that they agree.
  AddCallable<GetSelfPlayerIDDelegate>(type, "GetSelfPlayerIDDelegate");
  // The same C++ type as `GetSelfPlayerIDDelegate`, registered again because scripts look for the
  // name.
  AddCallable<GetSelfPlayerNameDelegate>(type, "GetSelfPlayerNameDelegate");
  AddCallable<GetSkillLevelDelegate>(type, "GetSkillLevelDelegate");
  AddCallable<GetEquippedSkillInfoDelegate>(type, "GetEquippedSkillInfoDelegate");
  AddCallable<GetPassiveSkillsInfoDelegate>(type, "GetPassiveSkillsInfoDelegate");
  AddCallable<GetMaxSPRequirementOfEquippedSkillsDelegate>(type,
                                                           "GetMaxSPRequirementOfEquippedSkillsDelegate");
  AddCallable<GetCurrentPetInfoDelegate>(type, "GetCurrentPetInfoDelegate");
  AddCallable<GetCurrentGuardianPetInfoDelegate>(type, "GetCurrentGuardianPetInfoDelegate");
  AddCallable<GetMainWeaponTypeDelegate>(type, "GetMainWeaponTypeDelegate");
  AddCallable<GetWeaponClassTypeDelegate>(type, "GetWeaponClassTypeDelegate");
  AddCallable<ContainsInventoryItemDelegate>(type, "ContainsInventoryItemDelegate");
  AddCallable<SetupCustomizationByCharacterDelegate>(type, "SetupCustomizationByCharacterDelegate");
  AddCallable<OpenRuleUIDelegate>(type, "OpenRuleUIDelegate");
  AddCallable<CloseUIDelegate>(type, "CloseUIDelegate");
  AddCallable<OpenGameTipUIDelegate>(type, "OpenGameTipUIDelegate");
  AddCallable<CloseGameTipUIDelegate>(type, "CloseGameTipUIDelegate");
  AddCallable<OpenMonsterTipUIDelegate>(type, "OpenMonsterTipUIDelegate");
  AddCallable<CloseMonsterTipUIDelegate>(type, "CloseMonsterTipUIDelegate");
  AddCallable<OpenTaskAimUIDelegate>(type, "OpenTaskAimUIDelegate");
  AddCallable<GetLoadedUIObjectsDelegate>(type, "GetLoadedUIObjectsDelegate");
  AddCallable<GetFormattedLevelDelegate>(type, "GetFormattedLevelDelegate");
  AddCallable<GetAllEquipedSkillStateNamesDelegate>(type, "GetAllEquipedSkillStateNamesDelegate");
  // The type of both `FadeInBlackScreen` and `FadeOutBlackScreen`.
  AddCallable<BlackScreenDelegate>(type, "BlackScreenDelegate");
  AddCallable<CreateLocalRobotDelegate>(type, "CreateLocalRobotDelegate");
  AddCallable<GetWeaponStarLevelDelegate>(type, "GetWeaponStarLevelDelegate");
  AddCallable<IsWeaponAwakedDelegate>(type, "IsWeaponAwakedDelegate");
  AddCallable<GetWeaponNextSkillEnhancmentDelegate>(type, "GetWeaponNextSkillEnhancmentDelegate");
  AddCallable<IsSkillIgnoredByAIDelegate>(type, "IsSkillIgnoredByAIDelegate");
  AddCallable<StrictlyMonitorNetRequestDelegate>(type, "StrictlyMonitorNetRequestDelegate");
  // The type of the slot `PreloadRoomData`.
  AddCallable<RoomRequestPreloadData>(type, "RoomRequestPreloadData");
  AddCallable<OpenStageRandomEffectSelectDelegate>(type, "OpenStageRandomEffectSelectDelegate");
  AddCallable<GetCreatureFxsDelegate>(type, "GetCreatureFxsDelegate");
  AddCallable<GetCreaturePreloadInfoDelegate>(type, "GetCreaturePreloadInfoDelegate");
  AddCallable<ShowAntiAddictionInfoDelegate>(type, "ShowAntiAddictionInfoDelegate");
  AddCallable<OnRealNameVerifiedInfoDelegate>(type, "OnRealNameVerifiedInfoDelegate");
}

// The reasons to call `ended` may coincide, for example if the script reports the end and then
// fails; `once` lets only the first through. If `show` returns true, nothing more happens here,
// and `ended` depends on the script's report.
void LuaFunctionHelper::Show(std::string_view what, const std::function<bool(const Action& ended)>& show,
                             const Action& ended) {
  // The flag is on the heap because the script may keep copies of `once` beyond this call, and all
  // copies have to share it. `ended` is captured by value for the same reason.
  const Action once = [ended, ran = std::make_shared<bool>(false)] {
    // The flag is set before `ended` runs, so a report from within `ended` is ignored too. On the
    // first call `exchange` returns false and `ended` runs; on the second it returns true and
    // nothing happens. An empty `ended` is allowed.
    if (!std::exchange(*ran, true) && ended) ended();
  };
  // Starts as false, so that it is also right if `show` fails before it returns.
  bool isShown = false;
  if (!engine::Guard(what, [&] { isShown = show(once); }) || !isShown) once();
}

// `dark` is the `once` of `Show`, so a script that reports twice doesn't run `step` twice. With an
// empty slot the lambda returns false, which makes `Show` run `step` itself.
void LuaFunctionHelper::CoverScreen(const Action& step) {
  Show(
      "The black screen",
      [](const Action& dark) {
        if (FadeInBlackScreen) FadeInBlackScreen(dark);
        return bool(FadeInBlackScreen);
      },
      step);
}

void LuaFunctionHelper::ShowScreen() {
  // Nothing waits for the end of this fade, so the script gets an empty callback.
  if (FadeOutBlackScreen) engine::Guard("The black screen", [] { FadeOutBlackScreen(nullptr); });
}

engine::ScriptTable LuaFunctionHelper::TableOf(const engine::Value& answer) {
  // `Find` gives null if the answer holds another type, for example a number. To the caller, that
  // looks the same as an answer of nil.
  const auto* const table = answer.Find<engine::ScriptTable>();
  return table ? *table : engine::ScriptTable();
}

void LuaFunctionHelper::Clear() {
  // `GetProperties` needs this; a second registration has no effect.
  engine::Registry::Add<LuaFunctionHelper>();
  engine::Value none;
  for (const engine::Property& slot : engine::TypeOf<LuaFunctionHelper>().GetProperties())
    slot.set.Call(nullptr, {&none, 1});
}

}  // namespace script_slots
