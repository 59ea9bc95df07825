-- For tests, with the setting trouble=1: as soon as a player's attack has begun, something else happens to the player,
-- often before the finger is lifted. One player also meets the treasure box. `Taps` counts what each tap does then.
-- With the setting story=1 as well, the stage has a cutscene for this.
local Story = require "Story"
local Weapons = require "Weapons"
local LFloat, LVector3 = Lockstep.Math.LFloat, Lockstep.Math.LVector3

local Trouble = {}

local chest, hill = {-12, -8.4}, {0, 1} -- x and z of places before the treasure box and on the hill
local ticksLocked = 8

function Trouble.IsWanted() return Launch.Get("trouble") ~= "" end

local function Place(playerID, place)
  CharacterHelper.SetPlayerPositionSafe(playerID, LVector3(LFloat(place[1]), LFloat(0), LFloat(place[2])))
end

-- Timers of the simulation count in 1/10000 seconds.
local function ToTimerUnits(ticks) return ticks * 500 end

-- `after` starts a timer of the match.
function Trouble.Begin(players, after)
  if not Trouble.IsWanted() then return end
  local events = {
    function(id) CharacterHelper.ChangePlayerStateByID(id, "Injury") end, -- as a blow does
    function(id) Weapons.Give(id, Weapons.bow) end,
    function()
      CharacterHelper.LockAllCharactersAI()
      after(ToTimerUnits(ticksLocked), 0, function() CharacterHelper.UnlockAllCharactersAI() end)
    end,
    function(id) Weapons.Give(id, Weapons.sword) end,
    function()
      if Story.IsPlayed() then return RoomStatic.PlayCutscene() end
      RoomStatic.Pause() -- as a cutscene does
      after(ToTimerUnits(ticksLocked), 0, function() RoomStatic.Resume() end)
    end,
  }
  local count = 0
  MessengerLuaHelper.AddListener("OnCharacterAttacking", 1, function(_, fighter)
    local id = CharacterHelper.GetCharacterNetWorkID(fighter)
    if id < 1 or id > players then return end
    count = count + 1
    local event, ticks = events[count % #events + 1], count % 4
    after(ToTimerUnits(ticks), 0, function()
      if CharacterHelper.GetPlayerHPByPlayerID(id) > 0 then event(id) end
    end)
  end, Trouble)
  after(ToTimerUnits(80), 0, function() Place(1, chest) end)
  after(ToTimerUnits(200), 0, function() Place(1, hill) end)
end

function Trouble.End() MessengerLuaHelper.RemoveListenersByReceiver(Trouble) end

return Trouble
