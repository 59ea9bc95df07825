-- The scripts take over here, once configuration and scripts are loaded.
require "Json"
local Account = require "Account"
local BattleScreen = require "BattleScreen"
local BattleTables = require "BattleTables"
local Dialogues = require "Dialogues"
local Fingers = require "Fingers"
local Lobby = require "Lobby"
local Match = require "Match"

GameMain = {}

local secondsForResult = 6

-- One after the other, each in a scene of its own.
local function PlayMatches(resources, battle, count)
  local scene
  scene = resources:LoadScene(battle.scene, function()
    resources:UnloadLauncherUI()
    local function PlayNext()
      resources:ClearScene(scene)
      resources:UnloadUnusedAssets()
      PlayMatches(resources, battle, count - 1)
    end
    -- Whoever watches sees the result, and may play again: alone, as the others have gone.
    local function ShowResult(result)
      local quit = TimeInfoManager.StartTimer(secondsForResult * 1000, 0, Launch.Quit)
      BattleScreen.ShowResult(result, function()
        TimeInfoManager.StopTimer(quit)
        Match.Leave()
        PlayNext()
      end)
    end
    Match.Play(battle, function(result)
      local isSeen = result and Launch.Get("screen") == "1"
      if count <= 1 and not isSeen then return Launch.Quit() end
      -- The match ends in the middle of a tick, which needs its scene.
      TimeInfoManager.StartTimer(1, 0, function()
        if count > 1 then return PlayNext() end
        ShowResult(result)
      end)
    end)
  end)
end

local function Begin()
  local resources = VTPackSystem.ResourceManager.Instance
  BattleTables.Load(function(name, done) resources:LoadCSVFileInLua(name, done) end)
  Dialogues.Init()
  resources:LoadCSVFileInLua("battles", function(battles)
    local function Play(battle) PlayMatches(resources, battle, tonumber(Launch.Get("matches")) or 1) end
    local wanted = battles[1]
    for _, row in ipairs(battles) do
      if row.name == Launch.Get("battle") then wanted = row end
    end
    if not Fingers.HasScreen() or wanted.players == 0 then return Play(wanted) end
    resources:UnloadLauncherUI()
    Lobby.Open(battles, Play, wanted.name)
    Fingers.PressStart(Lobby)
  end)
end

-- `QualityManager` has watched ten seconds of a battle.
local function TellOfSlowness()
  print("The frame rate is too low for the quality level " .. GameSettings.quality)
end

function GameMain.OnInitOK(testScene)
  MessengerLuaHelper.AddListener("LowFPSDetected", 0, TellOfSlowness)
  Account.LogIn(Begin)
end

-- The program tells when it ends; nothing here needs it.
function GameMain.OnApplicationQuit() end
function GameMain.OnDestroy() end
