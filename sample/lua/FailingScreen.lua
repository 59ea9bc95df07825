-- For tests: a display whose scripts fail at every event. The match must go on nevertheless, and stay the same on
-- all devices.
local FailingScreen = {}

-- Number of arguments of each event.
local events = {
  OnAddFloatingCharInfo = 2, OnRemoveFloatingCharInfo = 1, OnEnableFloatingCharInfo = 2, OnAddFloatingText = 2,
  OnRemoveFloatingText = 1, OnChangeShieldFloatingText = 1, OnChangeHPFloatingText = 2, OnUpdateAmmoFloatingInfo = 1,
  OnUpdateAmmoCharging = 2, OnSelfCharacterResilienceChanged = 1, OnPlayerRelive = 1, OnPlayerInit = 1,
  OnAddTipText = 2, OnRemoveTipText = 1, OnShowTipText = 3, OnPlayCloak = 2, OnAddFloatingCharGoldTips = 2,
  OnRemoveFloatingCharGoldTips = 1, OnPlayerChangeWeaponTips = 2, OnPlayerCast = 3, OnCharacterMaxHpChanged = 2,
  OnPlayerAmmoRecoverProgress = 3, InitCharacterDialogue3D = 2, OnDestroyDialogue3D = 1, OnCharacterDamaged = 3,
  OnPlayerCaptureCenter = 2, OnShowCharacter = 2,
}

function FailingScreen.Open()
  for event, count in pairs(events) do
    MessengerLuaHelper.AddListener(event, count, function() error("the display fails: " .. event) end, FailingScreen)
  end
  LuaFunctionHelper.GetFormattedLevel = function() error("the display fails: a level") end
end

function FailingScreen.Close()
  MessengerLuaHelper.RemoveListenersByReceiver(FailingScreen)
  LuaFunctionHelper.GetFormattedLevel = nil
end

return FailingScreen
