-- A short message over everything else on the screen, with a button that leads back to the lobby.
local AutoPlayer = require "AutoPlayer"

local Notice = {}

local page
local wanted -- the text to show; nil for none

local function SetText(path, text)
  ScriptFramework.LuaHelper.GetComponent(page.transform:Find(path).gameObject, "Engine.UI.Label").text = text
end

local function Fill(leave, button)
  SetText("Text", wanted)
  SetText("Back/Label", button or "Back to the lobby")
  Engine.UI.EventListener.Get(page.transform:Find("Back").gameObject).onClick = function()
    -- Wait for the next frame, when the interface has finished handling the touch.
    TimeInfoManager.StartTimer(1, 0, leave)
  end
end

-- `leave` is called when the player presses the button. `button` is the text on it, "Back to the lobby" if not given.
function Notice.Show(text, leave, button)
  if not AutoPlayer.HasScreen() then return end
  local isLoading = wanted and not page
  wanted = text
  if page then return Fill(leave, button) end
  if isLoading then return end
  VTPackSystem.ResourceManager.Instance:LoadUI("Notice", function(loaded)
    page = loaded
    if not wanted then return Notice.Close() end
    page.transform:SetParent(UIUtils.FindRootUI("GUI", false, false).transform, false)
    Fill(leave, button)
  end)
end

function Notice.IsShown() return wanted ~= nil end

function Notice.Close()
  wanted = nil
  if page then VTPackSystem.ResourceManager.Instance:Unload(page, true) end
  page = nil
end

return Notice
