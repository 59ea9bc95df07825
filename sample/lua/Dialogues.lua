-- What characters of the meadow say: lines at the top of the screen, one after the other, and speech bubbles.
local Dialogues = {}

local secondsToRead = 2 -- once the whole line is shown

local lines = {
  welcome = {
    {"Miller", "The hill in the middle is ours, if you can hold it."},
    {"Miller", "Beware of the wolves. One of them lies on a bow."},
  },
  gate = {{"Miller", "The gate is open! The old wolf in there guards a treasure."}},
  story = {{"Miller", "Once there was a wolf."}},
}

local bubbles = {
  {dialogueID = "greet", randomly = true, text1 = "To the hill!", text2 = "Follow me!", text3 = "I smell wolves."},
  {dialogueID = "growl", text1 = "Grrrr!"}, -- the state "Growl" of characters/Wolf.json
}

local pausing = {story = true} -- names of the dialogues during which players can't move
local shown = {} -- names of the dialogues that were already shown
local current -- the dialogue that is shown or loads; nil for none
local waiting = {} -- the dialogues that will be shown after it: their names and the callbacks for their ends
local ShowLines

local function Label(object, path)
  return ScriptFramework.LuaHelper.GetComponent(object.transform:Find(path).gameObject, "Engine.UI.Label")
end

-- Tells the stage, whose conditions may wait for it, that a dialogue is over. This also ends one pause in the program,
-- so the pause of the dialogue that is still shown is begun once more.
local function TellEnd(name)
  if current and pausing[current.name] then MessengerLuaHelper.Broadcast("OnStartDialogue", current.name) end
  MessengerLuaHelper.Broadcast("OnFinishDialogue", name)
end

-- Closes the dialogue with this name; without a name, all of them.
function Dialogues.Close(name)
  local dropped = {}
  for i = #waiting, 1, -1 do
    if not name or waiting[i].name == name then table.insert(dropped, table.remove(waiting, i)) end
  end
  for _, one in ipairs(dropped) do
    TellEnd(one.name)
    one.closed()
  end
  local last = current
  if not last or (name and last.name ~= name) then return end
  current = nil
  if last.screen then VTPackSystem.ResourceManager.Instance:Unload(last.screen, true) end
  TellEnd(last.name)
  local next = table.remove(waiting, 1)
  if next then ShowLines(next.name, next.closed) end
end

function ShowLines(name, closed)
  -- A hint waits until the one before it has been read.
  if current and not pausing[name] then
    table.insert(waiting, {name = name, closed = closed})
    return
  end
  if current then Dialogues.Close() end
  local own = {name = name}
  current = own
  if pausing[name] then MessengerLuaHelper.Broadcast("OnStartDialogue", name) end
  local resources = VTPackSystem.ResourceManager.Instance
  resources:LoadUI("StoryLine", function(loaded)
    if current ~= own then -- the dialogue was closed while its screen loaded
      resources:Unload(loaded, true)
      return closed()
    end
    own.screen = loaded
    loaded.transform:SetParent(UIUtils.FindRootUI("GUI", false, false).transform, false)
    Engine.Routine.Start(function()
      for _, line in ipairs(lines[name]) do
        if current ~= own then break end
        Label(loaded, "Line/Speaker").text = line[1]
        local label = Label(loaded, "Line/Text")
        label.text = line[2]
        -- The letters appear one by one; the fewer frames there are, the longer it takes.
        repeat coroutine.yield(0.1) until current ~= own or label.text == line[2]
        coroutine.yield(secondsToRead)
      end
      if current == own then Dialogues.Close(name) end
      closed()
    end)
  end)
end

-- Registers the dialogues, so that the stages and other scripts can show them by their names.
function Dialogues.Init()
  DialogueManager.InitDialogue3D(bubbles)
  DialogueManager.showDialogueAction = function(name, closed)
    if not lines[name] then return false end
    ShowLines(name, closed)
    return true
  end
  DialogueManager.closeDialogueAction = function(name) Dialogues.Close(name) return true end
  DialogueManager.isDialogueTriggeredAction = function(name) return shown[name] or false end
  DialogueManager.recordTriggeredDialogueAction = function(name) shown[name] = true return true end
end

-- Shows the dialogue "welcome" when the first match begins.
function Dialogues.Welcome()
  if not DialogueManager.IsDialogueTriggered("welcome") then DialogueManager.ShowDialogue("welcome", true, nil) end
end

return Dialogues
