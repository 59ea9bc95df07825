-- The start of the scripts: the program calls `GameMain.OnInitOK` when configuration and scripts are loaded.
require "Json"
local Account = require "Account"
local BackKey = require "BackKey"
local BattleScreen = require "BattleScreen"
local BattleTables = require "BattleTables"
local Connection = require "Connection"
local Dialogues = require "Dialogues"
local AbandonedMatches = require "AbandonedMatches"
local AutoPlayer = require "AutoPlayer"
local Failure = require "Failure"
local Loading = require "Loading"
local Lobby = require "Lobby"
local Login = require "Login"
local Match = require "Match"
local Pages = require "Pages"
local WorldMapPage = require "WorldMapPage"

GameMain = {}

local secondsForResult = 4

local resources, battles, wanted
local back -- leads from the open page back to the lobby; nil while a match loads or is played
-- Number of matches until the program quits. It has no effect when a person plays.
local matchesLeft = tonumber(Launch.Get("matches")) or 1

-- Loads the battle's scene and plays a match in it. `over` gets the match's result, and a function that unloads the
-- scene; further calls of that function do nothing.
local function Play(battle, over)
  Loading.Open(function()
    local scene
    local function End(result)
      matchesLeft = matchesLeft - 1
      if matchesLeft < 1 and not AutoPlayer.HasPerson() and not (result and AutoPlayer.HasScreen()) then return Launch.Quit() end
      -- Wait for the next frame: the match may end in the middle of a simulation tick, which still needs the scene.
      TimeInfoManager.StartTimer(1, 0, function()
        over(result, function()
          if not scene then return end
          resources:ClearScene(scene)
          resources:UnloadUnusedAssets()
          scene = nil
        end)
      end)
    end
    scene = resources:LoadScene(battle.scene, function(loaded)
      resources:UnloadLauncherUI()
      if not Account.IsLoggedIn() then
        Loading.Close()
        return End()
      end
      if loaded.SceneLoadComplete then return Match.Play(battle, End) end
      Failure.Show("This stage can't be loaded", function()
        Loading.Close()
        End()
      end)
    end)
  end)
end

-- Plays one match after the other without a lobby, for clients without a screen.
local function PlayWithoutLobby()
  Account.LogIn(function()
    Play(wanted, function(_, clear)
      clear()
      PlayWithoutLobby()
    end)
  end)
end

local function IsLast() return matchesLeft < 1 and not AutoPlayer.HasPerson() end

-- Quits after the last match, when its result was visible for some seconds. The timer repeats because a person who
-- plays may close the window later; then the program must quit too.
local quitTimer
local function QuitAfterLast()
  if quitTimer then TimeInfoManager.StopTimer(quitTimer) end
  quitTimer = TimeInfoManager.StartTimer(secondsForResult * 1000, secondsForResult * 1000, function()
    if IsLast() then Launch.Quit() end
  end)
end

-- Opens the lobby, after the login and the question for the player's name where these are needed. `clear` is called when
-- the lobby covers the screen.
local PlayFromLobby
local function OpenLobby(clear)
  back = function() OpenLobby(clear) end
  Account.LogIn(function()
    Login.Ask(function()
      Lobby.Open(battles, PlayFromLobby, wanted.name, function()
        WorldMapPage.Close()
        if clear then clear() end
      end)
    end)
  end)
end

-- Plays a match, shows its result and returns to the lobby.
function PlayFromLobby(battle)
  back = nil
  Play(battle, function(result, clear)
    local function Return() OpenLobby(clear) end
    if not result then return Return() end
    back = Return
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
    Connection.SetOnlineBattle(wanted)
    AbandonedMatches.Play(wanted, function()
      if not AutoPlayer.HasScreen() or wanted.players == 0 then return PlayWithoutLobby() end
      resources:UnloadLauncherUI()
      if Connection.CanReturn() then return PlayFromLobby(wanted) end
      OpenLobby()
    end)
  end)
end

-- Called when `QualityManager` has measured a low frame rate during a battle.
local function LogLowFrameRate()
  print("The frame rate is too low for the quality level " .. GameSettings.quality)
end

local function OnLogout()
  if not Match.Leave() and back then Pages.Leave(back) end
end

function GameMain.OnInitOK(testScene)
  MessengerLuaHelper.AddListener("LowFPSDetected", 0, LogLowFrameRate)
  ScriptFramework.LuaHelper.GetGameManager():OnEscapeKeyPress(BackKey.Press)
  Account.OnLogout(OnLogout)
  Account.LogIn(Failure.Catch(Begin, function() Failure.Show("The game can't start") end))
end

-- The program calls these functions when it ends. They must exist, but have nothing to do here.
function GameMain.OnApplicationQuit() end
function GameMain.OnDestroy() end
