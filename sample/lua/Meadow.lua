-- The rules of the meadow. A side holds the hill while only its own fighters are on it. A side wins once it has
-- held the hill for half of the time. If none has when time is up, the side that has held it longer wins. Dead
-- players return after some seconds. All of this runs in simulation ticks, so it is the same on all clients. At the
-- end, the stage receives the event "OnMeadowWon" and ends the match.
local Bots = require "Bots"
local Inputs = require "Inputs"
local LastBlow = require "LastBlow"
local Shadows = require "Shadows"
local Treasure = require "Treasure"
local Trouble = require "Trouble"
local Weapons = require "Weapons"

local Meadow = {}

local secondsToReturn = 5
local secondsToGreet = 8 -- when the lines of the dialogue "welcome" are over
local secondsBetweenGreetings = 2

local timers = {}
local result -- the winning side, and for how many seconds each side has held the hill; nil until the match is over

local function After(delay, period, call)
  -- Without a delay, `call` runs at once, and may start further timers.
  local timer = TimeInfoManager.StartLTimer(delay, period, call)
  timers[#timers + 1] = timer
end

-- Timers of the simulation count in 1/10000 seconds.
local function ToTimerUnits(seconds) return seconds * 10000 end

-- Returns nil if both sides have held the hill equally long.
local function Winner(held)
  if held[1] ~= held[2] then return held[1] > held[2] and 1 or 2 end
end

local function ReviveDeadPlayers()
  MessengerLuaHelper.AddListener("OnPlayerDead", 1, function(_, player)
    local id = CharacterHelper.GetCharacterNetWorkID(player)
    After(ToTimerUnits(secondsToReturn), 0, function() CharacterHelper.RelivePlayer(id) end)
  end, Meadow)
end

local function PlayForHill(players, seconds)
  local holder, held, isOver = 0, {0, 0}, false
  local function End()
    if isOver then return end
    isOver = true
    result = {winner = Winner(held), held = held}
    print(("The hill was held for %d and %d seconds"):format(held[1], held[2]))
    MessengerLuaHelper.Broadcast("OnMeadowWon")
  end
  MessengerLuaHelper.AddListener("OnPlayerCaptureCenter", 2, function(_, side, isContested)
    holder = isContested and 0 or side
    if held[holder] then CaptureManager.PlayCapturedFX(holder) else CaptureManager.StopCapturingFX() end
  end, Meadow)
  After(ToTimerUnits(1), ToTimerUnits(1), function()
    if not held[holder] then return end
    held[holder] = held[holder] + 1
    MessengerLuaHelper.Broadcast("OnMeadowScore", held[1], held[2], seconds / 2)
    if held[holder] >= seconds / 2 then End() end
    if held[holder] >= seconds / 2 - 1 then LastBlow.Begin(players) end
  end)
  After(ToTimerUnits(seconds - 1), 0, function() LastBlow.Begin(players) end)
  After(ToTimerUnits(seconds), 0, End)
end

-- Wolves leave boxes with weapons. A box opens when a player comes near who doesn't have its weapon. That player gets
-- the weapon: a weapon on the ground is offered to nobody in its first seconds. In each frame, a client can send only
-- one such event, so its message lists all boxes near the player.
local function OpenBoxes()
  local closed = {} -- the weapon in each box that nobody has opened, by network id
  MessengerLuaHelper.AddListener("OnMonsterDead", 3, function(_, _, _, monster)
    local weapons = monster.weaponSpawnInfos
    for i = 0, weapons.Length - 1 do closed[weapons[i].networkID] = weapons[i].weaponID end
  end, Meadow)
  local inReach = {}
  local function Forget(networkID)
    for i = #inReach, 1, -1 do
      if inReach[i] == networkID then table.remove(inReach, i) end
    end
  end
  Inputs.On(Inputs.openBox, function(message, playerID)
    for _, networkID in ipairs(jsonDecode(message.boxes)) do
      local weaponID = closed[networkID]
      if weaponID and not Weapons.Gets(playerID, weaponID) then
        closed[networkID] = nil
        WeaponManager.OpenWeaponBox(playerID, weaponID, networkID)
        Weapons.Pick(playerID, weaponID, networkID)
      end
      Forget(networkID)
    end
  end)
  local function AskToOpen()
    if #inReach == 0 then return end
    local message = JsonTableHelper.NewJsonObject()
    message.boxes = jsonEncode(inReach)
    Inputs.Send(Inputs.openBox, message)
  end
  -- Repeated, as the event is lost while the player's connection is broken.
  After(ToTimerUnits(1), ToTimerUnits(1), AskToOpen)
  MessengerLuaHelper.AddListener("OnSelfCanPickWeaponBox", 3, function(_, playerID, weaponID, networkID)
    if Weapons.Gets(playerID, weaponID) then return end
    inReach[#inReach + 1] = networkID
    AskToOpen()
  end, Meadow)
  MessengerLuaHelper.AddListener("OnSelfCannotPickWeaponBox", 3, function(_, _, _, networkID) Forget(networkID) end, Meadow)
end

-- Each player starts with a sword, each bot with a sword or a bow. All can carry two weapons, and don't pick up a
-- weapon that they have already.
local function SetUpWeapons(players)
  Weapons.Reset()
  After(0, 0, function()
    for id = 1, players do Weapons.Give(id, Weapons.sword) end
    Bots.Arm()
  end)
  MessengerLuaHelper.AddListener("OnAutoPickWeapon", 3, function(_, playerID, weaponID, networkID)
    if not Weapons.Gets(playerID, weaponID) then Weapons.Pick(playerID, weaponID, networkID) end
  end, Meadow)
  Inputs.On(Inputs.changeWeapon, function(_, playerID)
    if Weapons.HoldsTwo(playerID) then WeaponManager.ChangeWeapon(playerID) end
  end)
end

-- Starts the match, which lasts for `seconds` at most.
function Meadow.Begin(players, seconds)
  SetUpWeapons(players)
  -- Each player says a greeting, which the simulation's random numbers choose. At the very beginning of a match
  -- these are always the same; some seconds later, the fight has changed them.
  for id = 1, players do
    After(ToTimerUnits(secondsToGreet + secondsBetweenGreetings * (id - 1)), 0, function()
      CharacterHelper.OpenDialogue3D(id, "greet")
    end)
  end
  PlayForHill(players, seconds)
  ReviveDeadPlayers()
  OpenBoxes()
  Treasure.Begin(After)
  Shadows.Begin(players, After)
  Trouble.Begin(players, After)
end

-- Resets everything for the next match, and returns the result of this one.
function Meadow.End()
  MessengerLuaHelper.RemoveListenersByReceiver(Meadow)
  Inputs.End()
  Trouble.End()
  for _, timer in ipairs(timers) do TimeInfoManager.StopLTimer(timer) end
  LastBlow.End(result)
  timers = {}
  local last = result
  result = nil
  return last
end

return Meadow
