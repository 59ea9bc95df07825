-- The scripts take over here, once configuration and scripts are loaded.
require "Json"
local Account = require "Account"
local BattleScreen = require "BattleScreen"
local BattleTables = require "BattleTables"
local Connection = require "Connection"
local Dialogues = require "Dialogues"
local AbandonedMatches = require "AbandonedMatches"
local AutoPlayer = require "AutoPlayer"
local Loading = require "Loading"
local Lobby = require "Lobby"
local Login = require "Login"
local Match = require "Match"

GameMain = {}

local secondsForResult = 4

local resources, battles, wanted
local left = tonumber(Launch.Get("matches")) or 1 -- unless a person plays, who goes when he likes

-- In a scene of its own. `over` is called with the result when the match may go.
local function Play(battle, over)
  Loading.Open(function()
    local scene
    scene = resources:LoadScene(battle.scene, function()
      resources:UnloadLauncherUI()
      Match.Play(battle, function(result)
        left = left - 1
        if left < 1 and not AutoPlayer.HasPerson() and not (result and AutoPlayer.HasScreen()) then return Launch.Quit() end
        -- The match ends in the middle of a tick, which needs its scene.
        TimeInfoManager.StartTimer(1, 0, function()
          over(result, function()
            resources:ClearScene(scene)
            resources:UnloadUnusedAssets()
          end)
        end)
      end)
    end)
  end)
end

-- One after the other, and nobody looks.
local function PlayOn()
  Play(wanted, function(_, clear)
    clear()
    PlayOn()
  end)
end

local function IsLast() return left < 1 and not AutoPlayer.HasPerson() end

-- Once the result was seen; a person may also lose the display.
local watch
local function QuitAfterLast()
  if watch then TimeInfoManager.StopTimer(watch) end
  watch = TimeInfoManager.StartTimer(secondsForResult * 1000, secondsForResult * 1000, function()
    if IsLast() then Launch.Quit() end
  end)
end

-- From the lobby to a match and back.
local function PlayFromLobby(battle)
  Play(battle, function(result, clear)
    local function Return() Lobby.Open(battles, PlayFromLobby, wanted.name, clear) end
    if not result then return Return() end
    QuitAfterLast()
    BattleScreen.ShowResult(result, IsLast(), Return)
  end)
end

local function Begin()
  resources = VTPackSystem.ResourceManager.Instance
  BattleTables.Load(function(name, done) resources:LoadCSVFileInLua(name, done) end)
  Dialogues.Init()
  resources:LoadCSVFileInLua("battles", function(rows)
    battles, wanted = rows, rows[1]
    for _, row in ipairs(battles) do
      if row.name == Launch.Get("battle") then wanted = row end
    end
    Connection.Meet(wanted)
    AbandonedMatches.Play(wanted, function()
      if not AutoPlayer.HasScreen() or wanted.players == 0 then return PlayOn() end
      resources:UnloadLauncherUI()
      if Connection.WasCut() then return PlayFromLobby(wanted) end
      Login.Ask(function() Lobby.Open(battles, PlayFromLobby, wanted.name) end)
    end)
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
