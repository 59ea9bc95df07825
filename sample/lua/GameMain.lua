-- The scripts take over here, once configuration and scripts are loaded.
require "Json"
local BattleTables = require "BattleTables"
local Match = require "Match"

GameMain = {}

function GameMain.OnInitOK(testScene)
  local resources = VTPackSystem.ResourceManager.Instance
  BattleTables.Load(function(name, done) resources:LoadCSVFileInLua(name, done) end)
  resources:LoadCSVFileInLua("battles", function(battles)
    resources:LoadScene(battles[1].scene, function() Match.Play(battles[1]) end)
  end)
end
