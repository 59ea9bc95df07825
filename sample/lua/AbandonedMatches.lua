-- For tests: before the first regular match, this device leaves several matches early and without telling the
-- server. They must not affect the regular match. Launch.Get("before") lists where to leave each of them:
-- "preview", "loading", "battle", "victory" or "result".
local AddFighter = require "AddFighter"
local Bots = require "Bots"
local Stage = require "Stage"
local Weapons = require "Weapons"

local AbandonedMatches = {}

local manager = PomeloClientManager.Instance
local people, bots = 2, 2

local function After(seconds, call)
  TimeInfoManager.StartTimer(math.floor(seconds * 1000) + 1, 0, call)
end

-- Enters a match for one player, so that the server starts it at once. The connection stays open when the match is
-- left, until the next match sets its own one. `guid` is this device's id if it returns to the match, otherwise 0.
local function Join(name, guid, joined)
  local protocols = PomeloNet.NetworkProtocol
  local client
  client = manager:NewClient(Launch.Get("server"), Launch.Get("transport") == "kcp" and protocols.Kcp or protocols.Tcp, function(code)
    if code ~= 200 then return After(0.5, function() Join(name, guid, joined) end) end
    if Launch.Get("plain") == "" then manager:InitProtos(client, false) end
    manager:SetEncrypt(client, {}, "")
    manager:SetMainClient(client)
    manager:Connect(client, function()
      local message = JsonTableHelper.NewJsonObject()
      message.battle, message.players, message.clientGuid = name, 1, guid
      manager:Request(client, "replicator.replicationHandler.enter", message, function(answer)
        manager:SetReplicatorClient(client, answer.clientGuid)
        joined(client, answer.clientGuid)
      end)
    end)
  end)
end

-- One function for each point at which a match can be left. Each gets the function that leaves the match, the
-- connection, the match's name and the device's id in it.
local places = {}

function places.battle(leave) After(2 * math.random(), leave) end

function places.victory(leave)
  After(math.random(), function()
    RoomStatic.Finish()
    RoomStatic.PlayWinCamera(function() end)
    After(0.5 * math.random(), leave)
  end)
end

-- Loses the connection after the end of the match, and leaves when it is restored.
function places.result(leave, client, name, guid)
  After(math.random(), function()
    RoomStatic.Finish()
    manager:Disconnect(client)
    Join(name, guid, function()
      RoomStatic.reConnectRoom = true
      RoomStatic.Begin()
      After(0.5 * math.random(), leave)
    end)
  end)
end

local function AddFighters(battle)
  for id = 1, people do
    Weapons.InitSkills(id)
    AddFighter(battle.fighter, "player" .. id, {
      playerID = id, name = "", level = 1, faction = Bots.Side(id), slotIndex = id - 1, maxHP = 100, maxSP = 50,
      attack = 10, moveSpeed = 30000,
    })
  end
  Bots.Add(people, bots, battle)
end

local function Play(battle, place, name, over)
  local resources = VTPackSystem.ResourceManager.Instance
  local scene
  local function Leave()
    resources:ClearScene(scene)
    resources:UnloadUnusedAssets()
    After(0, over)
  end
  scene = resources:LoadScene(battle.scene, function()
    RoomStatic.SetSelfPlayerID(1)
    Stage.Init()
    RoomStatic.InitRoom({battleConfig = battle.config})
    RoomStatic.SetStatusRawData({})
    AddFighters(battle)
    if place == "loading" then After(0.1 * math.random(), Leave) end
    RoomStatic.Preload(function()
      RoomStatic.FirstLoadBegin(function()
        if place == "loading" then return end
        Join(name, 0, function(client, guid)
          RoomStatic.Begin()
          places[place](Leave, client, name, guid)
        end)
      end)
    end)
  end)
end

-- Loads a fighter, as a page of the lobby does for its preview. The page is closed at once or after up to 50 ms:
-- while the fighter loads, or when the next match has begun to load.
local function ClosePreview(battle, _, _, over)
  local resources = VTPackSystem.ResourceManager.Instance
  local fighter
  local load = resources:CreateCharacter(0, battle.fighter, false, function(shown) fighter = shown end)
  local function Close()
    if load then load:Dispose() end
    if fighter then resources:Unload(fighter, true) end
  end
  if math.random() < 0.5 then Close() else After(0.05 * math.random(), Close) end
  over()
end

-- Plays and leaves all matches of "before", then calls `over`. Without any, calls `over` at once.
function AbandonedMatches.Play(battle, over)
  local wanted = {}
  for place in Launch.Get("before"):gmatch("%a+") do wanted[#wanted + 1] = place end
  if #wanted == 0 then return over() end
  math.randomseed(tonumber(Launch.Get("seed")) or 1)
  print("match 0")
  local function PlayNext(number)
    if wanted[number] then
      local leave = wanted[number] == "preview" and ClosePreview or Play
      return leave(battle, wanted[number], "earlier " .. number, function() PlayNext(number + 1) end)
    end
    print("ready")
    over()
  end
  PlayNext(1)
end

return AbandonedMatches
