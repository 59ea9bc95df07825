-- The scripts take over here, once configuration and scripts are loaded.
local BattleTables = require "BattleTables"
local Connection = require "Connection"

GameMain = {}

-- A number that the program was started with.
local function Setting(name, otherwise)
  return tonumber(Launch.Get(name)) or otherwise
end

local function Play(players)
  local battle, player = Sample.Battle.Find(), Setting("player", 1)
  battle.length = Setting("length", battle.length)
  battle:GetPlayer():SetSeed(Setting("seed", 1))
  if Launch.Get("server") == "" then
    battle:Begin(player)
  else
    Connection.Join(players, function() battle:Begin(player) end, function() battle:Resume() end)
  end
end

function GameMain.OnInitOK(testScene)
  local resources = VTPackSystem.ResourceManager.Instance
  BattleTables.Load(function(name, done) resources:LoadCSVFileInLua(name, done) end)
  resources:LoadCSVFileInLua("battles", function(battles)
    resources:LoadScene(battles[1].scene, function() Play(battles[1].players) end)
  end)
end
