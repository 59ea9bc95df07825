/*
 * Offers scripts a set of static callback slots, each a property that a script can assign, and the
 * makers that turn a script function into a callable of the right type for such a slot.
 * Registration happens in `Describe`: first the slots, then two overloads per callable type, both
 * of which end in `Make`. A script thus calls a maker, gets a typed callable and stores it in a
 * slot, where C++ code finds it. `Clear` goes back over the registered properties and empties
 * them, so it depends on what `Describe` has listed.
 */
#include "script_bridge/slots/LuaFunctionHelper.h"

namespace {

// The constructor of a callable type: a script function, perhaps with a table that it gets as its self.
template <class Callable>
Callable Make(const engine::ScriptFunction& function, const engine::ScriptTable& self) {
  // The function and the table are first joined into one callable, which is then boxed in a
  // `Value`, so that the engine's conversion `As` can make the C++ type from it. The same template
  // therefore serves every signature registered below; only `Callable` differs. With `{}` for
  // `self`, as the one-argument overloads pass it, no table is bound.
  return engine::Value::Of(engine::MakeCallable(function, self)).As<Callable>();
}

}  // namespace

// Each string here is a name by which scripts find the member, separate from the C++ identifier
// beside it. The compiler doesn't compare the two, so after a rename in C++ the script name stays
// as it was, and a typing error in a string shows up only when a script looks for the name. A new
// slot with a callable type of its own needs an entry in both parts, slots and makers.
void LuaFunctionHelper::Describe(engine::TypeBuilder<LuaFunctionHelper>& type) {
  type.Name("LuaFunctionHelper");
  // The address of the static member is passed, so the property works on the variable itself.
  // `Logout`, `ChangeWeapon`, `FillWeaponAmmo` and `FillRageValue` have no maker named after them
  // below.
  type.StaticProperty("Logout", &Logout);
  type.StaticProperty("ChangeWeapon", &ChangeWeapon);
  type.StaticProperty("FillWeaponAmmo", &FillWeaponAmmo);
  type.StaticProperty("FillRageValue", &FillRageValue);
  type.StaticProperty("GetSelfPlayerID", &GetSelfPlayerID);
  type.StaticProperty("GetSelfPlayerName", &GetSelfPlayerName);
  type.StaticProperty("GetSkillLevel", &GetSkillLevel);
  type.StaticProperty("GetEquippedSkillInfo", &GetEquippedSkillInfo);
  type.StaticProperty("GetPassiveSkillsInfo", &GetPassiveSkillsInfo);
  type.StaticProperty("GetMaxSPRequirementOfEquippedSkills", &GetMaxSPRequirementOfEquippedSkills);
  type.StaticProperty("GetCurrentPetInfo", &GetCurrentPetInfo);
  type.StaticProperty("GetCurrentGuardianPetInfo", &GetCurrentGuardianPetInfo);
  type.StaticProperty("GetMainWeaponType", &GetMainWeaponType);
  type.StaticProperty("GetWeaponClassType", &GetWeaponClassType);
  // The slot is called `Contain...`, but its maker below is `ContainsInventoryItemDelegate`, with
  // an s. Scripts have to use both spellings as they stand.
  type.StaticProperty("ContainInventoryItem", &ContainInventoryItem);
  type.StaticProperty("SetupCustomizationByCharacter", &SetupCustomizationByCharacter);
  type.StaticProperty("OpenRuleUI", &OpenRuleUI);
  type.StaticProperty("CloseUI", &CloseUI);
  type.StaticProperty("OpenGameTipUI", &OpenGameTipUI);
  type.StaticProperty("CloseGameTipUI", &CloseGameTipUI);
  type.StaticProperty("OpenMonsterTipUI", &OpenMonsterTipUI);
  type.StaticProperty("CloseMonsterTipUI", &CloseMonsterTipUI);
  type.StaticProperty("OpenTaskAimUI", &OpenTaskAimUI);
  type.StaticProperty("GetLoadedUIObjects", &GetLoadedUIObjects);
  type.StaticProperty("GetFormattedLevel", &GetFormattedLevel);
  // Spelled with one p, in the maker's name too, whereas `GetEquippedSkillInfo` and
  // `GetMaxSPRequirementOfEquippedSkills` have two.
  type.StaticProperty("GetAllEquipedSkillStateNames", &GetAllEquipedSkillStateNames);
  // Neither fade has a maker named after it; `BlackScreenDelegate` below is the one for both.
  type.StaticProperty("FadeInBlackScreen", &FadeInBlackScreen);
  type.StaticProperty("FadeOutBlackScreen", &FadeOutBlackScreen);
  type.StaticProperty("CreateLocalRobot", &CreateLocalRobot);
  // This slot and the next two have no maker below, in contrast to their neighbours on either
  // side.
  type.StaticProperty("TotalBossValueChanged", &TotalBossValueChanged);
  type.StaticProperty("EnableBattleUIs", &EnableBattleUIs);
  type.StaticProperty("CheatToEnableBattleUIs", &CheatToEnableBattleUIs);
  type.StaticProperty("GetWeaponStarLevel", &GetWeaponStarLevel);
  type.StaticProperty("IsWeaponAwaked", &IsWeaponAwaked);
  // `Enhancment` is written the same way in the maker's name; changing only one of the strings
  // would leave scripts with two spellings.
  type.StaticProperty("GetWeaponNextSkillEnhancment", &GetWeaponNextSkillEnhancment);
  type.StaticProperty("IsSkillIgnoredByAI", &IsSkillIgnoredByAI);
  type.StaticProperty("StrictlyMonitorNetRequest", &StrictlyMonitorNetRequest);
  // The maker for this slot is `RoomRequestPreloadData`, which departs from the usual pattern of
  // slot name plus `Delegate`.
  type.StaticProperty("PreloadRoomData", &PreloadRoomData);
  type.StaticProperty("OpenStageRandomEffectSelect", &OpenStageRandomEffectSelect);
  type.StaticProperty("GetCreatureFxs", &GetCreatureFxs);
  type.StaticProperty("GetCreaturePreloadInfo", &GetCreaturePreloadInfo);
  type.StaticProperty("ShowAntiAddictionInfo", &ShowAntiAddictionInfo);
  type.StaticProperty("OnRealNameVerifiedInfo", &OnRealNameVerifiedInfo);
  // The last two slots have no maker either. In sum, 45 slots face 35 makers: nine slots have
  // none, and the two fades share one.
  type.StaticProperty("NextDialogue", &NextDialogue);
  type.StaticProperty("UpdateDebugInfoPanel", &UpdateDebugInfoPanel);

  // From here on, the makers come in pairs under one name, told apart by their arguments. The
  // first of a pair takes just the function. A function pointer carries no default arguments, so a
  // lambda has to supply the empty table; the plus turns it into a plain function pointer, the
  // same kind of argument as `&Make<...>` in the second.
  type.StaticMethod(
      "GetSelfPlayerIDDelegate",
      +[](engine::ScriptFunction function) { return Make<GetSelfPlayerIDDelegate>(function, {}); });
  // The second of a pair is `Make` itself, for a function that belongs to a script object. For
  // example, a script that passes function `f` and table `t` gets a callable that calls `f` with
  // `t` ahead of the callable's own arguments, so `f` can reach the object's fields without a
  // closure.
  type.StaticMethod("GetSelfPlayerIDDelegate", &Make<GetSelfPlayerIDDelegate>);
  type.StaticMethod(
      "GetSelfPlayerNameDelegate",
      +[](engine::ScriptFunction function) { return Make<GetSelfPlayerNameDelegate>(function, {}); });
  type.StaticMethod("GetSelfPlayerNameDelegate", &Make<GetSelfPlayerNameDelegate>);
  type.StaticMethod(
      "GetSkillLevelDelegate",
      +[](engine::ScriptFunction function) { return Make<GetSkillLevelDelegate>(function, {}); });
  type.StaticMethod("GetSkillLevelDelegate", &Make<GetSkillLevelDelegate>);
  type.StaticMethod(
      "GetEquippedSkillInfoDelegate",
      +[](engine::ScriptFunction function) { return Make<GetEquippedSkillInfoDelegate>(function, {}); });
  type.StaticMethod("GetEquippedSkillInfoDelegate", &Make<GetEquippedSkillInfoDelegate>);
  type.StaticMethod(
      "GetPassiveSkillsInfoDelegate",
      +[](engine::ScriptFunction function) { return Make<GetPassiveSkillsInfoDelegate>(function, {}); });
  type.StaticMethod("GetPassiveSkillsInfoDelegate", &Make<GetPassiveSkillsInfoDelegate>);
  type.StaticMethod(
      "GetMaxSPRequirementOfEquippedSkillsDelegate", +[](engine::ScriptFunction function) {
        return Make<GetMaxSPRequirementOfEquippedSkillsDelegate>(function, {});
      });
  type.StaticMethod("GetMaxSPRequirementOfEquippedSkillsDelegate",
                    &Make<GetMaxSPRequirementOfEquippedSkillsDelegate>);
  type.StaticMethod(
      "GetCurrentPetInfoDelegate",
      +[](engine::ScriptFunction function) { return Make<GetCurrentPetInfoDelegate>(function, {}); });
  type.StaticMethod("GetCurrentPetInfoDelegate", &Make<GetCurrentPetInfoDelegate>);
  type.StaticMethod(
      "GetCurrentGuardianPetInfoDelegate",
      +[](engine::ScriptFunction function) { return Make<GetCurrentGuardianPetInfoDelegate>(function, {}); });
  type.StaticMethod("GetCurrentGuardianPetInfoDelegate", &Make<GetCurrentGuardianPetInfoDelegate>);
  type.StaticMethod(
      "GetMainWeaponTypeDelegate",
      +[](engine::ScriptFunction function) { return Make<GetMainWeaponTypeDelegate>(function, {}); });
  type.StaticMethod("GetMainWeaponTypeDelegate", &Make<GetMainWeaponTypeDelegate>);
  type.StaticMethod(
      "GetWeaponClassTypeDelegate",
      +[](engine::ScriptFunction function) { return Make<GetWeaponClassTypeDelegate>(function, {}); });
  type.StaticMethod("GetWeaponClassTypeDelegate", &Make<GetWeaponClassTypeDelegate>);
  type.StaticMethod(
      "ContainsInventoryItemDelegate",
      +[](engine::ScriptFunction function) { return Make<ContainsInventoryItemDelegate>(function, {}); });
  type.StaticMethod("ContainsInventoryItemDelegate", &Make<ContainsInventoryItemDelegate>);
  type.StaticMethod(
      "SetupCustomizationByCharacterDelegate", +[](engine::ScriptFunction function) {
        return Make<SetupCustomizationByCharacterDelegate>(function, {});
      });
  type.StaticMethod("SetupCustomizationByCharacterDelegate", &Make<SetupCustomizationByCharacterDelegate>);
  type.StaticMethod(
      "OpenRuleUIDelegate",
      +[](engine::ScriptFunction function) { return Make<OpenRuleUIDelegate>(function, {}); });
  type.StaticMethod("OpenRuleUIDelegate", &Make<OpenRuleUIDelegate>);
  type.StaticMethod(
      "CloseUIDelegate",
      +[](engine::ScriptFunction function) { return Make<CloseUIDelegate>(function, {}); });
  type.StaticMethod("CloseUIDelegate", &Make<CloseUIDelegate>);
  type.StaticMethod(
      "OpenGameTipUIDelegate",
      +[](engine::ScriptFunction function) { return Make<OpenGameTipUIDelegate>(function, {}); });
  type.StaticMethod("OpenGameTipUIDelegate", &Make<OpenGameTipUIDelegate>);
  type.StaticMethod(
      "CloseGameTipUIDelegate",
      +[](engine::ScriptFunction function) { return Make<CloseGameTipUIDelegate>(function, {}); });
  type.StaticMethod("CloseGameTipUIDelegate", &Make<CloseGameTipUIDelegate>);
  type.StaticMethod(
      "OpenMonsterTipUIDelegate",
      +[](engine::ScriptFunction function) { return Make<OpenMonsterTipUIDelegate>(function, {}); });
  type.StaticMethod("OpenMonsterTipUIDelegate", &Make<OpenMonsterTipUIDelegate>);
  type.StaticMethod(
      "CloseMonsterTipUIDelegate",
      +[](engine::ScriptFunction function) { return Make<CloseMonsterTipUIDelegate>(function, {}); });
  type.StaticMethod("CloseMonsterTipUIDelegate", &Make<CloseMonsterTipUIDelegate>);
  type.StaticMethod(
      "OpenTaskAimUIDelegate",
      +[](engine::ScriptFunction function) { return Make<OpenTaskAimUIDelegate>(function, {}); });
  type.StaticMethod("OpenTaskAimUIDelegate", &Make<OpenTaskAimUIDelegate>);
  type.StaticMethod(
      "GetLoadedUIObjectsDelegate",
      +[](engine::ScriptFunction function) { return Make<GetLoadedUIObjectsDelegate>(function, {}); });
  type.StaticMethod("GetLoadedUIObjectsDelegate", &Make<GetLoadedUIObjectsDelegate>);
  type.StaticMethod(
      "GetFormattedLevelDelegate",
      +[](engine::ScriptFunction function) { return Make<GetFormattedLevelDelegate>(function, {}); });
  type.StaticMethod("GetFormattedLevelDelegate", &Make<GetFormattedLevelDelegate>);
  type.StaticMethod(
      "GetAllEquipedSkillStateNamesDelegate", +[](engine::ScriptFunction function) {
        return Make<GetAllEquipedSkillStateNamesDelegate>(function, {});
      });
  type.StaticMethod("GetAllEquipedSkillStateNamesDelegate", &Make<GetAllEquipedSkillStateNamesDelegate>);
  type.StaticMethod(
      "BlackScreenDelegate",
      +[](engine::ScriptFunction function) { return Make<BlackScreenDelegate>(function, {}); });
  type.StaticMethod("BlackScreenDelegate", &Make<BlackScreenDelegate>);
  type.StaticMethod(
      "CreateLocalRobotDelegate",
      +[](engine::ScriptFunction function) { return Make<CreateLocalRobotDelegate>(function, {}); });
  type.StaticMethod("CreateLocalRobotDelegate", &Make<CreateLocalRobotDelegate>);
  type.StaticMethod(
      "GetWeaponStarLevelDelegate",
      +[](engine::ScriptFunction function) { return Make<GetWeaponStarLevelDelegate>(function, {}); });
  type.StaticMethod("GetWeaponStarLevelDelegate", &Make<GetWeaponStarLevelDelegate>);
  type.StaticMethod(
      "IsWeaponAwakedDelegate",
      +[](engine::ScriptFunction function) { return Make<IsWeaponAwakedDelegate>(function, {}); });
  type.StaticMethod("IsWeaponAwakedDelegate", &Make<IsWeaponAwakedDelegate>);
  type.StaticMethod(
      "GetWeaponNextSkillEnhancmentDelegate", +[](engine::ScriptFunction function) {
        return Make<GetWeaponNextSkillEnhancmentDelegate>(function, {});
      });
  type.StaticMethod("GetWeaponNextSkillEnhancmentDelegate", &Make<GetWeaponNextSkillEnhancmentDelegate>);
  type.StaticMethod(
      "IsSkillIgnoredByAIDelegate",
      +[](engine::ScriptFunction function) { return Make<IsSkillIgnoredByAIDelegate>(function, {}); });
  type.StaticMethod("IsSkillIgnoredByAIDelegate", &Make<IsSkillIgnoredByAIDelegate>);
  type.StaticMethod(
      "StrictlyMonitorNetRequestDelegate",
      +[](engine::ScriptFunction function) { return Make<StrictlyMonitorNetRequestDelegate>(function, {}); });
  type.StaticMethod("StrictlyMonitorNetRequestDelegate", &Make<StrictlyMonitorNetRequestDelegate>);
  type.StaticMethod(
      "RoomRequestPreloadData",
      +[](engine::ScriptFunction function) { return Make<RoomRequestPreloadData>(function, {}); });
  type.StaticMethod("RoomRequestPreloadData", &Make<RoomRequestPreloadData>);
  type.StaticMethod(
      "OpenStageRandomEffectSelectDelegate", +[](engine::ScriptFunction function) {
        return Make<OpenStageRandomEffectSelectDelegate>(function, {});
      });
  type.StaticMethod("OpenStageRandomEffectSelectDelegate", &Make<OpenStageRandomEffectSelectDelegate>);
  type.StaticMethod(
      "GetCreatureFxsDelegate",
      +[](engine::ScriptFunction function) { return Make<GetCreatureFxsDelegate>(function, {}); });
  type.StaticMethod("GetCreatureFxsDelegate", &Make<GetCreatureFxsDelegate>);
  type.StaticMethod(
      "GetCreaturePreloadInfoDelegate",
      +[](engine::ScriptFunction function) { return Make<GetCreaturePreloadInfoDelegate>(function, {}); });
  type.StaticMethod("GetCreaturePreloadInfoDelegate", &Make<GetCreaturePreloadInfoDelegate>);
  type.StaticMethod(
      "ShowAntiAddictionInfoDelegate",
      +[](engine::ScriptFunction function) { return Make<ShowAntiAddictionInfoDelegate>(function, {}); });
  type.StaticMethod("ShowAntiAddictionInfoDelegate", &Make<ShowAntiAddictionInfoDelegate>);
  // A further callable type needs such a pair as well: without the first overload, a script would
  // have to pass a table each time; without the second, it couldn't bind one.
  type.StaticMethod(
      "OnRealNameVerifiedInfoDelegate",
      +[](engine::ScriptFunction function) { return Make<OnRealNameVerifiedInfoDelegate>(function, {}); });
  type.StaticMethod("OnRealNameVerifiedInfoDelegate", &Make<OnRealNameVerifiedInfoDelegate>);
}

// Works from the property list instead of naming the slots, so a slot added to `Describe` is
// covered without a change here, and one left out there would keep its callback. The type must be
// registered before the list can be read.
void LuaFunctionHelper::Clear() {
  // A default `Value` holds nothing. Converted to a slot's type, it gives an empty callable, which
  // is what code that tests a slot before calling it relies on.
  engine::Value none;
  // The slots are static, so there is no object to pass and the first argument is null. The braces
  // describe an argument list of one value, starting at `none`.
  for (const engine::Property& slot : engine::TypeOf<LuaFunctionHelper>().GetProperties())
    slot.set.Call(nullptr, {&none, 1});
}
