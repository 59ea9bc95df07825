-- The rules of the meadow. The side that holds the hill alone for half the time wins; when time is up, the one that held
-- it longer. Who falls comes back after a while. All of it happens in the ticks, and so alike for everybody. The stage hears "OnMeadowWon" and ends the match.
local LastBlow = require "LastBlow"
local Weapons = require "Weapons"

local Meadow = {}

local secondsToReturn = 5
local secondsToGreet = 3 -- between two players
local openBox = 101 -- the input by which a player opens a weapon box

local timers = {}
local result -- of the last match: who won, and for how many seconds each side held the hill
local openings = 0 -- the registration of the input

local function After(delay, period, call)
  timers[#timers + 1] = TimeInfoManager.StartLTimer(delay, period, call)
end

local function Second(seconds) return seconds * 10000 end

-- None when both held it equally long.
local function Winner(held)
  if held[1] ~= held[2] then return held[1] > held[2] and 1 or 2 end
end

local function BringBackTheFallen()
  MessengerLuaHelper.AddListener("OnPlayerDead", 1, function(_, player)
    local id = CharacterHelper.GetCharacterNetWorkID(player)
    After(Second(secondsToReturn), 0, function() CharacterHelper.RelivePlayer(id) end)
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
  end, Meadow)
  After(Second(1), Second(1), function()
    if not held[holder] then return end
    held[holder] = held[holder] + 1
    MessengerLuaHelper.Broadcast("OnMeadowScore", held[1], held[2], seconds / 2)
    if held[holder] >= seconds / 2 then End() end
    if held[holder] >= seconds / 2 - 1 then LastBlow.Strike(players) end
  end)
  After(Second(seconds - 1), 0, function() LastBlow.Strike(players) end)
  After(Second(seconds), 0, End)
end

-- A wolf's box lies there until somebody opens it; the weapon in it goes to whoever is near. A frame carries one such
-- input of each player, so it names all boxes in reach.
local function OpenBoxes()
  local inReach = {}
  local function Forget(networkID)
    for i = #inReach, 1, -1 do
      if inReach[i].networkID == networkID then table.remove(inReach, i) end
    end
  end
  openings = LockstepManager.Instance:RegisterInputNetEvent(openBox, function(message, playerID)
    for _, box in ipairs(jsonDecode(message.boxes)) do
      WeaponManager.OpenWeaponBox(playerID, box.weaponID, box.networkID)
      Forget(box.networkID)
    end
  end)
  MessengerLuaHelper.AddListener("OnSelfCanPickWeaponBox", 3, function(_, _, weaponID, networkID)
    inReach[#inReach + 1] = {weaponID = weaponID, networkID = networkID}
    local message = JsonTableHelper.NewJsonObject()
    message.boxes = jsonEncode(inReach)
    LockstepManager.Instance:AddInput(openBox, message)
  end, Meadow)
  MessengerLuaHelper.AddListener("OnSelfCannotPickWeaponBox", 3, function(_, _, _, networkID) Forget(networkID) end, Meadow)
  MessengerLuaHelper.AddListener("OnAutoPickWeapon", 3, function(_, playerID, weaponID, networkID)
    Weapons.Pick(playerID, weaponID, networkID)
  end, Meadow)
end

-- `seconds` is the longest that it may last.
function Meadow.Begin(players, seconds)
  After(0, 0, function()
    for id = 1, players do Weapons.Give(id, Weapons.sword, 0) end
  end)
  -- One after the other. What they say is drawn by chance, which the fight has changed by then.
  for id = 1, players do
    After(Second(secondsToGreet * id), 0, function() CharacterHelper.OpenDialogue3D(id, "greet") end)
  end
  PlayForHill(players, seconds)
  BringBackTheFallen()
  OpenBoxes()
end

-- The next match begins as if this one had never been.
function Meadow.End()
  MessengerLuaHelper.RemoveListenersByReceiver(Meadow)
  LockstepManager.Instance:UnregisterInputNetEvent(openBox, openings)
  for _, timer in ipairs(timers) do TimeInfoManager.StopLTimer(timer) end
  LastBlow.End(result)
  timers = {}
  local last = result
  result = nil
  return last
end

return Meadow
