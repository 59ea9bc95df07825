-- The scripts take over here, once configuration and scripts are loaded.
require "Json"
local BattleTables = require "BattleTables"
local Dialogues = require "Dialogues"
local Match = require "Match"

GameMain = {}

-- One after the other, each in a scene of its own.
local function PlayMatches(resources, battle, count)
  local scene
  scene = resources:LoadScene(battle.scene, function()
    resources:UnloadLauncherUI()
    Match.Play(battle, function()
      if count <= 1 then return Launch.Quit() end
      -- The match ends in the middle of a tick, which needs its scene.
      TimeInfoManager.StartTimer(1, 0, function()
        resources:ClearScene(scene)
        PlayMatches(resources, battle, count - 1)
      end)
    end)
  end)
end

function GameMain.OnInitOK(testScene)
  local resources = VTPackSystem.ResourceManager.Instance
  BattleTables.Load(function(name, done) resources:LoadCSVFileInLua(name, done) end)
  Dialogues.Init()
  resources:LoadCSVFileInLua("battles", function(battles)
    local battle = battles[1]
    for _, row in ipairs(battles) do
      if row.name == Launch.Get("battle") then battle = row end
    end
    PlayMatches(resources, battle, tonumber(Launch.Get("matches")) or 1)
  end)
end

-- The program tells when it ends; nothing here needs it.
function GameMain.OnApplicationQuit() end
function GameMain.OnDestroy() end
