-- What characters of the meadow say: lines at the top of the screen, one after the other, and speech bubbles.
local Dialogues = {}

local secondsToRead = 3

local lines = {
  welcome = {
    {"Miller", "The hill in the middle is ours, if you can hold it."},
    {"Miller", "Beware of the wolves. One of them lies on a bow."},
  },
  gate = {{"Miller", "The gate is open! The old wolf in there guards a treasure."}},
}

local bubbles = {
  {dialogueID = "greet", randomly = true, text1 = "To the hill!", text2 = "Follow me!", text3 = "I smell wolves."},
}

local shown = {} -- names of the dialogues that were already shown
local screen -- the object that shows the current line

local function Label(object, path)
  return ScriptFramework.LuaHelper.GetComponent(object.transform:Find(path).gameObject, "Engine.UI.Label")
end

function Dialogues.Close()
  if screen then VTPackSystem.ResourceManager.Instance:Unload(screen, true) end
  screen = nil
end

local function ShowLines(story, closed)
  Dialogues.Close()
  VTPackSystem.ResourceManager.Instance:LoadUI("StoryLine", function(loaded)
    screen = loaded
    loaded.transform:SetParent(UIUtils.FindRootUI("GUI", false, false).transform, false)
    Engine.Routine.Start(function()
      for _, line in ipairs(story) do
        if screen ~= loaded then break end
        Label(loaded, "Line/Speaker").text = line[1]
        Label(loaded, "Line/Text").text = line[2]
        coroutine.yield(secondsToRead)
      end
      if screen == loaded then Dialogues.Close() end
      closed()
    end)
  end)
end

-- Registers the dialogues, so that the stages and other scripts can show them by their names.
function Dialogues.Init()
  DialogueManager.InitDialogue3D(bubbles)
  DialogueManager.showDialogueAction = function(name, closed)
    if not lines[name] then return false end
    ShowLines(lines[name], closed)
    return true
  end
  DialogueManager.closeDialogueAction = function() Dialogues.Close() return true end
  DialogueManager.isDialogueTriggeredAction = function(name) return shown[name] or false end
  DialogueManager.recordTriggeredDialogueAction = function(name) shown[name] = true return true end
end

-- Shows the dialogue "welcome" when the first match begins.
function Dialogues.Welcome()
  if not DialogueManager.IsDialogueTriggered("welcome") then DialogueManager.ShowDialogue("welcome", true, nil) end
end

return Dialogues
