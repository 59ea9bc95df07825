-- A short message or a question over everything else on the screen, with a button that leads away.
local AutoPlayer = require "AutoPlayer"

local Notice = {}

local page
local wanted -- what to show; nil for nothing
local isLoading = false

local function Find(path) return page.transform:Find(path).gameObject end

local function SetText(path, text)
  ScriptFramework.LuaHelper.GetComponent(Find(path), "Engine.UI.Label").text = text
end

local function OnClick(path, call)
  -- Wait for the next frame, when the interface has finished handling the touch.
  Engine.UI.EventListener.Get(Find(path)).onClick = function() TimeInfoManager.StartTimer(1, 0, call) end
end

local function Fill()
  SetText("Text", wanted.text)
  Find("Back"):SetActive(not wanted.isQuestion)
  Find("Question"):SetActive(wanted.isQuestion)
  local button = wanted.isQuestion and "Question/Leave" or "Back"
  SetText(button .. "/Label", wanted.button)
  OnClick(button, wanted.leave)
  OnClick("Question/Stay", Notice.Close)
end

local function Open(shown)
  if not AutoPlayer.HasScreen() then return end
  wanted = shown
  if page then return Fill() end
  if isLoading then return end
  isLoading = true
  VTPackSystem.ResourceManager.Instance:LoadUI("Notice", function(loaded)
    page, isLoading = loaded, false
    if not wanted then return Notice.Close() end
    page.transform:SetParent(UIUtils.FindRootUI("GUI", false, false).transform, false)
    Fill()
  end)
end

-- `leave` is called when the player presses the button. `button` is the text on it, "Back to the lobby" if not given.
function Notice.Show(text, leave, button)
  Open {text = text, leave = leave, button = button or "Back to the lobby", isQuestion = false}
end

-- Shows two buttons: `button` calls `leave`, the other one closes the question.
function Notice.Ask(text, button, leave)
  Open {text = text, leave = leave, button = button, isQuestion = true}
end

-- Presses the button of a message, or closes a question.
function Notice.Press()
  if wanted.isQuestion then Notice.Close() else wanted.leave() end
end

function Notice.CloseQuestion()
  if wanted and wanted.isQuestion then Notice.Close() end
end

function Notice.IsShown() return wanted ~= nil end

function Notice.Close()
  wanted = nil
  if page then VTPackSystem.ResourceManager.Instance:Unload(page, true) end
  page = nil
end

return Notice
