-- One match: sets up the room and who plays in it, then lets it run until its time is over.
local AddNewcomer = require "Newcomer"
local BattleScreen = require "BattleScreen"
local Bots = require "Bots"
local Connection = require "Connection"
local Dialogues = require "Dialogues"
local Fingers = require "Fingers"
local Loading = require "Loading"
local Looks = require "Looks"
local Meadow = require "Meadow"
local Stage = require "Stage"
local Weapons = require "Weapons"

local Match = {}

-- A number that the program was started with.
local function Setting(name, otherwise)
  return tonumber(Launch.Get(name)) or otherwise
end

local places = 10 -- where somebody is born, in each stage

-- The same data on all clients; they differ only in whom they steer.
local function AddPlayers(count, prefab)
  for id = 1, count do
    Weapons.Teach(id)
    AddNewcomer(prefab, "player" .. id, {
      playerID = id, name = "Player " .. id, level = 1, faction = Bots.Side(id), slotIndex = id - 1,
      maxHP = 400, maxSP = 100, attack = 40, moveSpeed = 50000,
    })
  end
end

local function Tell(players)
  for id = 1, players do
    local player = RoomStatic.GetPlayer(id)
    if player then print("Player " .. id .. " has " .. CharacterHelper.GetPlayerHPByPlayerID(id) .. " HP") end
  end
end

local hasLeft = false -- the others

-- Without a server nobody else can play, unless the battle was recorded.
local function IsAlone()
  return hasLeft or Launch.Get("server") == "" and Launch.Get("replay") == ""
end

-- From here on matches are played alone.
function Match.Leave()
  hasLeft = true
  Connection.Leave()
end

local function Begin(players, length)
  RoomStatic.Begin()
  Loading.Close()
  Waits.End("battle")
  BattleScreen.Start()
  MessengerLuaHelper.Broadcast("ViewLoaded", "battle")
  Dialogues.Welcome()
  Meadow.Begin(players, length / 20)
  Bots.DropWeapons()
  Fingers.Play(Setting("seed", 1))
  Looks.Begin()
end

-- `over` is called in the tick in which the match ends, with its result if somebody has won.
function Match.Play(battle, over)
  RoomStatic.SetSelfPlayerID(IsAlone() and 1 or Setting("player", 1))
  Stage.Answer()
  RoomStatic.InitRoom({battleConfig = battle.config})
  RoomStatic.SetStatusRawData({isMinimapEnabled = true})
  local players = battle.players > 0 and Setting("players", battle.players) or 0
  BattleScreen.Open(Launch.Get("display"))
  AddPlayers(IsAlone() and math.min(players, 1) or players, battle.fighter)
  Bots.Add(players, math.min(Setting("bots", battle.bots), places - players), battle)
  MessengerLuaHelper.AddListenerOnce("OnStageComplete", 0, function()
    Tell(players)
    Connection.EndMatch()
    local result = Meadow.End()
    Bots.End()
    Fingers.Rest()
    Dialogues.Close()
    BattleScreen.Close()
    Looks.End(result and result.winner, players, function() over(result) end)
  end)
  local begin = function()
    if players > 0 then return Begin(players, Setting("length", 400)) end
    RoomStatic.Begin()
    Loading.Close()
    Bots.Begin(Setting("seed", 1), Setting("length", 6000) / 20)
  end
  Loading.Show(0.3)
  RoomStatic.Preload(function()
    Loading.Show(0.9)
    RoomStatic.FirstLoadBegin(function()
      GameMainCamera.Instance.startFollow = true
      if not Connection.IsOnline() then return begin() end
      local function Join()
        Loading.ShowStage("Waiting for the others")
        Waits.Begin()
        Connection.Join(players, begin, function()
          RoomStatic.reConnectRoom = true
          RoomStatic.Begin()
        end)
      end
      -- The others fight already.
      if Connection.WasCut() then return Join() end
      Waits.End("stage")
      Looks.Enter(Join)
    end)
  end)
end

return Match
