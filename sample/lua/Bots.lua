-- Bots that join the players, and battles of bots alone. In these, one half fights the other until one side is dead
-- or time is up.
local AddFighter = require "AddFighter"
local Weapons = require "Weapons"

local Bots = {}

local weapons = {Weapons.sword, Weapons.bow}
local secondsBetweenWeapons = 20

local first, count = 1, 0 -- the first bot's id, and the number of all fighters
local stores = 0 -- number of places in the stage where weapons appear
local dropTimer, endTimer = 0, 0 -- the timers that drop weapons and end the battle

-- Fighters with odd ids belong to side 1, the others to side 2.
function Bots.Side(id) return (id - 1) % 2 + 1 end

-- Adds `number` bots, whose ids follow those of the players.
function Bots.Add(players, number, battle)
  first, count, stores = players + 1, players + number, battle.stores
  for id = first, count do
    Weapons.InitSkills(id)
    AddFighter(battle.fighter, "bot" .. id, {
      playerID = id, name = "Bot " .. id, level = 1, faction = Bots.Side(id), slotIndex = id - 1, strategyLevel = 1,
      maxHP = 1000, maxSP = 100, attack = 20, moveSpeed = 40000, isRobot = true, aiEnabled = true,
    })
  end
end

-- Returns the number of living fighters and the sum of their health, each as a list with one value for each side.
local function Count()
  local alive, health = {0, 0}, {0, 0}
  for id = 1, count do
    local side, hp = Bots.Side(id), CharacterHelper.GetPlayerHPByPlayerID(id)
    if hp > 0 then alive[side] = alive[side] + 1 end
    health[side] = health[side] + hp
  end
  return alive, health
end

local function Finish()
  local alive, health = Count()
  local winner = alive[1] ~= alive[2] and (alive[1] > alive[2] and 1 or 2) or (health[1] >= health[2] and 1 or 2)
  print(("winner %d alive %d %d health %d %d"):format(winner, alive[1], alive[2], health[1], health[2]))
  RoomStatic.Finish()
end

-- Gives each bot a weapon. Both sides get the same ones.
function Bots.Arm()
  for id = first, count do Weapons.Give(id, weapons[(math.ceil(id / 2) - 1) % #weapons + 1]) end
end

-- Drops a weapon at each place now, and again every `secondsBetweenWeapons` seconds.
function Bots.DropWeapons()
  local weaponID = 5000
  dropTimer = TimeInfoManager.StartLTimer(0, secondsBetweenWeapons * 10000, function()
    for store = 1, stores do
      weaponID = weaponID + 1
      local weapon = weapons[(store - 1) % #weapons + 1]
      RoomStatic.PlayerDropWeapon({playerID = 0, weaponStorePostionID = store,
                                   weaponInfos = {{weaponID = weapon, networkID = weaponID}}})
    end
  end)
end

function Bots.End()
  TimeInfoManager.StopLTimer(dropTimer)
  TimeInfoManager.StopLTimer(endTimer)
  MessengerLuaHelper.RemoveListenersByReceiver(Bots)
end

-- Starts a battle of bots alone, which lasts for `seconds` at most. All timers and events of the battle belong to
-- the simulation, so its outcome is the same on all clients.
function Bots.Begin(seed, seconds)
  UtilEx.intSeed = seed
  local isOver = false
  local function End()
    if isOver then return end
    isOver = true
    Finish()
  end
  MessengerLuaHelper.AddListener("OnPlayerDead", 1, function()
    local alive = Count()
    if alive[1] == 0 or alive[2] == 0 then End() end
  end, Bots)
  MessengerLuaHelper.AddListener("OnAutoPickWeapon", 3, function(_, ...) Weapons.Pick(...) end, Bots)
  endTimer = TimeInfoManager.StartLTimer(seconds * 10000, 0, End)
  Bots.DropWeapons()
end

return Bots
