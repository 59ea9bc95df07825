-- For tests, with the setting story=1: the battle configuration "Story" shows four entrances, a dialogue and a
-- cutscene, while the players keep their fingers on the sticks. A player who was away and comes back must stand still
-- and be able to move at once. Otherwise this script fails. With the setting trouble=1, the players tap instead.
local DirectInput = require "DirectInput"

local Story = {}

local secondsToFade = 0.3
local ticksOfStory = 520 -- until the stage has shown everything, also on slow devices
local secondsToSettle = 1 -- after a player's return, until the release of the stick has reached the match
local ticksToTurn = 20
local catchingUp = 2 -- the value of RoomStatic.state while missed frames run

local running -- a different value for each match; nil between matches

function Story.IsPlayed() return Launch.Get("story") ~= "" end

local function Distance(from, to) return math.sqrt((to.x - from.x) ^ 2 + (to.z - from.z) ^ 2) end

-- Waits for some ticks and returns how far the player has moved meanwhile. Calls `hold`, if given, in each frame.
local function Watch(self, ticks, hold)
  local from, last = self.transform.position, LockstepManager.Instance.frameID + ticks
  while LockstepManager.Instance.frameID < last do
    if hold then hold() end
    coroutine.yield(0)
  end
  return Distance(from, self.transform.position)
end

local function CheckReturn(self)
  while LockstepManager.Instance.frameID < ticksOfStory do coroutine.yield(0) end
  coroutine.yield(secondsToSettle)
  if PlayerController.Instance.locked then error("A player has returned, but the controls are locked") end
  if Watch(self, 10) > 0.01 then error("A player has returned and runs by itself") end
  local side = self.transform.position.x > 0 and -1 or 1
  if Watch(self, 20, function() DirectInput.Run(side, 0) end) < 0.5 then error("A player has returned and can't move") end
  print("returned " .. LockstepManager.Instance.frameID) -- tells the program that compares the clients
end

-- Runs to and fro until the match is over. Lets go of the stick when the player was away.
local function Hold(own)
  local isHeld, isAway
  while running == own do
    local self, frame = RoomStatic.GetSelfPlayer(), LockstepManager.Instance.frameID
    local side = math.floor(frame / ticksToTurn) % 2 == 0 and -1 or 1
    if RoomStatic.state == catchingUp then
      if isHeld then DirectInput.Stand() end
      isHeld, isAway = false, true
    elseif isAway then
      isAway = false
      CheckReturn(self)
    elseif frame > 0 then
      -- In each frame, as a stick does: some messages may get lost.
      DirectInput.Run(side, 0)
      isHeld = true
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
  if Launch.Get("trouble") == "" then Engine.Routine.Start(function() Hold(own) end) end
end

function Story.End()
  MessengerLuaHelper.RemoveListenersByReceiver(Story)
  running = nil
end

return Story
