-- One match: sets up the room and its fighters, starts the match when all players have joined, and cleans up
-- afterwards.
local AddFighter = require "AddFighter"
local BackKey = require "BackKey"
local BattleScreen = require "BattleScreen"
local Bots = require "Bots"
local Connection = require "Connection"
local Dialogues = require "Dialogues"
local AutoPlayer = require "AutoPlayer"
local Failure = require "Failure"
local Loading = require "Loading"
local Looks = require "Looks"
local Login = require "Login"
local Meadow = require "Meadow"
local Notice = require "Notice"
local Sounds = require "Sounds"
local Stage = require "Stage"
local Story = require "Story"
local Trouble = require "Trouble"
local Weapons = require "Weapons"

local Match = {}

-- Returns the number that was given for a launch setting, or `otherwise` if none was given.
local function Setting(name, otherwise)
  return tonumber(Launch.Get(name)) or otherwise
end

local secondsToWait = 1 -- time until the player is told that others are missing
local running -- a different table for each match, with the function that leaves it; nil between matches

-- Returns whether only one player takes part. Recorded battles (setting "replay") may have more players, even
-- without a server.
local function IsAlone()
  return not Connection.IsOnline() and Launch.Get("replay") == ""
end

local places = 10 -- number of fighters for which each stage has a place

-- Returns the numbers of players and bots. In a match that has bots, these also replace missing players.
local function CountFighters(battle)
  local players = battle.players > 0 and Setting("players", battle.players) or 0
  if IsAlone() then players = math.min(players, 1) end
  local bots = Setting("bots", battle.bots)
  if bots > 0 then bots = bots + math.max(battle.players - players, 0) end
  return players, math.min(bots, places - players)
end

-- Adds the players, with the same data on all clients. Only the names differ; they don't affect the match.
local function AddPlayers(count, prefab, selfID)
  for id = 1, count do
    Weapons.InitSkills(id)
    AddFighter(prefab, "player" .. id, {
      playerID = id, name = id == selfID and Login.GetName() or "Player " .. id, level = 1, faction = Bots.Side(id), slotIndex = id - 1,
      maxHP = 400, maxSP = 100, attack = 40, moveSpeed = 50000,
    })
  end
end

local function LogHealth(players)
  for id = 1, players do
    local player = RoomStatic.GetPlayer(id)
    if player then print("Player " .. id .. " has " .. CharacterHelper.GetPlayerHPByPlayerID(id) .. " HP") end
  end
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
  Looks.Begin()
  if Story.IsPlayed() then Story.Play() end
  if not Story.IsPlayed() or Trouble.IsWanted() then AutoPlayer.Play(Setting("seed", 1)) end
  Sounds.Begin()
end

local function HasBegun() return LockstepManager.Instance.frameID > 0 end

-- Closes everything that the match has opened. Then calls `over` with the result, or nil if there is none. `isLost`
-- is true if the stage has failed the match.
local function End(hasBegun, over, isLost)
  MessengerLuaHelper.RemoveListenersByReceiver(Match)
  BackKey.Set(nil)
  Connection.EndMatch(hasBegun)
  Notice.Close()
  Loading.Close()
  local result = Meadow.End()
  if isLost then result = {isLost = true} end
  Bots.End()
  AutoPlayer.Stop()
  Story.End()
  Dialogues.Close()
  BattleScreen.Close()
  Sounds.End()
  Looks.End(result and result.winner, function() over(result) end)
end

-- Joins the match on the server. While the match can't go on, a notice tells the player why and offers to leave.
-- `leave` is called if the player does so, or if the server no longer has the match.
local function Join(players, begin, leave)
  Waits.Begin()
  Loading.ShowStage("")
  local missing = "Connecting" -- what keeps the match from beginning
  Connection.Join(players, {
    joined = function()
      missing = "Waiting for the others"
      if Notice.IsShown() then Notice.Show(missing, leave) end
      begin()
    end,
    rejoined = function()
      Notice.Close()
      RoomStatic.reConnectRoom = true
      RoomStatic.Begin()
    end,
    lost = function() Notice.Show(HasBegun() and "Reconnecting" or "Connecting", leave) end,
    found = Notice.Close,
    gone = function()
      if not AutoPlayer.HasPerson() then return leave() end
      Notice.Show("This match is lost", leave)
    end,
  })
  local own = running
  Engine.Routine.Start(function()
    coroutine.yield(secondsToWait)
    while running == own and not HasBegun() do
      if not Notice.IsShown() then Notice.Show(missing, leave) end
      coroutine.yield(0.1)
    end
    if running == own then Notice.Close() end
  end)
end

-- Sets up the room and its fighters. Returns the number of players.
local function Prepare(battle)
  Connection.SetBattle(battle)
  local selfID = IsAlone() and 1 or Setting("player", 1)
  RoomStatic.SetSelfPlayerID(selfID)
  Stage.Init()
  RoomStatic.InitRoom({battleConfig = Story.IsPlayed() and "Story" or battle.config})
  RoomStatic.SetStatusRawData({isMinimapEnabled = true})
  local players, bots = CountFighters(battle)
  BattleScreen.Open(Launch.Get("display"))
  AddPlayers(players, battle.fighter, selfID)
  Bots.Add(players, bots, battle)
  return players
end

-- Plays a match, then calls `over` with its result, or nil if there is none. This may happen in the middle of a
-- simulation tick.
function Match.Play(battle, over)
  local own = {}
  running = own
  local isLost = false
  local function ShowFailure()
    Failure.Show("The match has failed", function() over() end)
  end
  local function Finish(hasBegun, follow)
    if running ~= own then return end
    running = nil
    Failure.Catch(End, ShowFailure)(hasBegun, follow, isLost)
  end
  local function Leave() Finish(HasBegun(), over) end
  own.leave = Leave
  -- Returns `call`, but an error in it ends the match. After the match it does nothing.
  local function Try(call)
    local caught = Failure.Catch(call, function() Finish(true, ShowFailure) end)
    return function(...)
      if running == own then caught(...) end
    end
  end
  local function ListenToBackKey()
    BackKey.Set(function() Notice.Ask("Leave the match?", "Leave", Leave) end)
  end
  local players
  local begin = Try(function()
    ListenToBackKey()
    if players > 0 then return Begin(players, Setting("length", 400)) end
    RoomStatic.Begin()
    Loading.Close()
    Bots.Begin(Setting("seed", 1), Setting("length", 6000) / 20)
  end)
  local joinOthers = Try(function()
    ListenToBackKey()
    Join(players, begin, Leave)
  end)
  local enter = Try(function()
    GameMainCamera.Instance.startFollow = true
    if not Connection.IsOnline() then return begin() end
    -- The others are already fighting, so skip the camera's flight.
    if Connection.CanReturn() then return joinOthers() end
    Waits.End("stage")
    Looks.ShowEntrance(joinOthers)
  end)
  local load = Try(function()
    players = Prepare(battle)
    MessengerLuaHelper.AddListener("OnStageComplete", 0, Try(function()
      LogHealth(players)
      Finish(true, over)
    end), Match)
    MessengerLuaHelper.AddListener("OnStageFail", 0, Try(function()
      isLost = true
      RoomStatic.Finish()
    end), Match)
    Loading.Show(0.3)
    RoomStatic.Preload(Try(function()
      Loading.Show(0.9)
      RoomStatic.FirstLoadBegin(enter)
    end))
  end)
  load()
end

-- Leaves the match, also while it loads. Returns false if there is none.
function Match.Leave()
  if not running then return false end
  running.leave()
  return true
end

return Match
