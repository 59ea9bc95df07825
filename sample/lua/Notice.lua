-- A short message over everything else on the screen, with a button that leads back to the lobby.
local AutoPlayer = require "AutoPlayer"

local Notice = {}

local page
local wanted -- the text to show; nil for none

local function Fill(leave)
  ScriptFramework.LuaHelper.GetComponent(page.transform:Find("Text").gameObject, "Engine.UI.Label").text = wanted
  Engine.UI.EventListener.Get(page.transform:Find("Back").gameObject).onClick = function()
    -- Wait for the next frame, when the interface has finished handling the touch.
    TimeInfoManager.StartTimer(1, 0, leave)
  end
end

-- `leave` is called when the player presses the button.
function Notice.Show(text, leave)
  if not AutoPlayer.HasScreen() then return end
  local isLoading = wanted and not page
  wanted = text
  if page then return Fill(leave) end
  if isLoading then return end
  VTPackSystem.ResourceManager.Instance:LoadUI("Notice", function(loaded)
    page = loaded
    if not wanted then return Notice.Close() end
    page.transform:SetParent(UIUtils.FindRootUI("GUI", false, false).transform, false)
    Fill(leave)
  end)
end

function Notice.IsShown() return wanted ~= nil end

function Notice.Close()
  wanted = nil
  if page then VTPackSystem.ResourceManager.Instance:Unload(page, true) end
  page = nil
end

return Notice
