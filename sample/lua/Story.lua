-- For tests, with the setting story=1: the battle configuration "Story" shows four entrances, a dialogue and a
-- cutscene, while the players keep their fingers on the sticks. A player who was away and comes back must stand still
-- and be able to move at once. Otherwise this script fails.
local DirectInput = require "DirectInput"

local Story = {}

local secondsToFade = 0.3
local secondsToSettle = 1 -- after a player's return, until the release of the stick has reached the match
local ticksToTurn = 20
local catchingUp = 2 -- the value of RoomStatic.state while missed frames run

local running -- a different value for each match; nil between matches

function Story.IsPlayed() return Launch.Get("story") ~= "" end

local function Distance(from, to) return math.sqrt((to.x - from.x) ^ 2 + (to.z - from.z) ^ 2) end

-- Waits and returns how far the player has moved meanwhile.
local function Watch(self, seconds)
  local from = self.transform.position
  coroutine.yield(seconds)
  return Distance(from, self.transform.position)
end

local function CheckReturn(self)
  coroutine.yield(secondsToSettle)
  if PlayerController.Instance.locked then error("A player has returned, but the controls are locked") end
  if Watch(self, 0.5) > 0.01 then error("A player has returned and runs by itself") end
  DirectInput.Run(self.transform.position.x > 0 and -1 or 1, 0)
  if Watch(self, 0.5) < 0.5 then error("A player has returned and can't move") end
  print("returned " .. LockstepManager.Instance.frameID) -- tells the program that compares the clients
end

-- Runs to and fro until the match is over. Lets go of the stick when the player was away.
local function Hold(own)
  local heldSide, isAway
  while running == own do
    local self, frame = RoomStatic.GetSelfPlayer(), LockstepManager.Instance.frameID
    local side = math.floor(frame / ticksToTurn) % 2 == 0 and -1 or 1
    if RoomStatic.state == catchingUp then
      if heldSide then DirectInput.Stand() end
      heldSide, isAway = nil, true
    elseif isAway then
      isAway = false
      CheckReturn(self)
    elseif frame > 0 and side ~= heldSide then
      DirectInput.Run(side, 0)
      heldSide = side
    end
    coroutine.yield(0)
  end
end

function Story.Play()
  local own = {}
  running = own
  LuaFunctionHelper.FadeInBlackScreen = function(dark) TimeInfoManager.StartTimer(secondsToFade * 1000, 0, dark) end
  LuaFunctionHelper.FadeOutBlackScreen = function() end
  MessengerLuaHelper.AddListener("TutorialEvent", 1, function() RoomStatic.PlayCutscene() end, Story)
  Engine.Routine.Start(function() Hold(own) end)
end

function Story.End()
  MessengerLuaHelper.RemoveListenersByReceiver(Story)
  running = nil
end

return Story
