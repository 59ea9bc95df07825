-- Players ride. Each gets a scroll from time to time. To strike with it calls a boar, on which the player sits until it
-- is worn out or some time is over. All of this runs in simulation ticks, so it is the same on all clients.
local Inputs = require "Inputs"

local Riding = {}

local scroll = 1 -- a row of the table "scroll"
local firstScroll, nextScroll, timeToRide = 50000, 200000, 150000 -- seconds x 10000

local scrolls = {} -- who has one, by player id
local rides = {} -- the own body of each player who rides, as {rider = body}

function Riding.Rides(id) return rides[id] ~= nil end

local function GetOn(id)
  local rider = RoomStatic.GetPlayer(id)
  rides[id], scrolls[id] = {rider = rider}, nil
  ScrollManager.CallMount(id) -- uses the scroll up
  RoomStatic.SavePlayerState(id)
  RoomStatic.RemoveCharacter(rider)
  CharacterHelper.CreateCharacter("Boar", function(boar)
    boar.name = "boar" .. id
    local info = {}
    for name, value in pairs(CharacterHelper.GetPlayerLuaInfo(rider)) do info[name] = value end
    info.maxHP, info.attack, info.moveSpeed = 200, 60, 80000
    CharacterHelper.SetPlayerInfoByCharacter(boar, info, {isMount = true})
    RoomStatic.ResetPlayerState(id, nil) -- places the boar, and passes on the keys that are held
    CharacterHelper.SetPlayerPosInMount(id, rider.gameObject, "BoarRider")
  end)
end

local function GetOff(id)
  local rider = rides[id].rider
  rides[id] = nil
  CharacterHelper.MountDead(id)
  RoomStatic.SavePlayerState(id)
  RoomStatic.AttachToScene(rider.gameObject, "") -- or he would end with the boar
  CharacterHelper.DestroyCharacter("boar" .. id)
  CharacterHelper.SetPlayerInfoByCharacter(rider.gameObject, CharacterHelper.GetPlayerLuaInfo(rider), {isMount = false})
  RoomStatic.ResetPlayerState(id, nil) -- gives back his health and power
end

-- `after(delay, period, call)` starts a timer of the match.
function Riding.Begin(players, after)
  local resources = VTPackSystem.ResourceManager.Instance
  resources:LoadCharacter("Boar", function() end)
  resources:LoadRidePlayerAI("BoarRider", function() end)
  after(firstScroll, nextScroll, function()
    for id = 1, players do
      if not rides[id] and CharacterHelper.GetPlayerHPByPlayerID(id) > 0 then
        scrolls[id] = true
        ScrollManager.BuyMount(id, scroll, function() ScrollManager.InitScrollSkills(id) end)
      end
    end
  end)
  -- This message comes on the device of the player alone, so an input event tells everybody.
  MessengerLuaHelper.AddListener("OnPlayerCallMount", 1, function() Inputs.Send(Inputs.callMount) end, Riding)
  Inputs.On(Inputs.callMount, function(_, id)
    if not scrolls[id] or CharacterHelper.GetPlayerHPByPlayerID(id) <= 0 then return end
    GetOn(id)
    local ride = rides[id]
    after(timeToRide, 0, function()
      if rides[id] == ride then GetOff(id) end
    end)
  end)
  MessengerLuaHelper.AddListener("OnPlayerMountDead", 1, function(_, id)
    if rides[id] then GetOff(id) end
  end, Riding)
end

function Riding.End()
  MessengerLuaHelper.RemoveListenersByReceiver(Riding)
  scrolls, rides = {}, {}
end

return Riding
