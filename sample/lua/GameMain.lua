-- The scripts take over here, once configuration and scripts are loaded.
require "Json"
local BattleTables = require "BattleTables"
local Match = require "Match"

GameMain = {}

function GameMain.OnInitOK(testScene)
  local resources = VTPackSystem.ResourceManager.Instance
  BattleTables.Load(function(name, done) resources:LoadCSVFileInLua(name, done) end)
  resources:LoadCSVFileInLua("battles", function(battles)
    local battle = battles[1]
    for _, row in ipairs(battles) do
      if row.name == Launch.Get("battle") then battle = row end
    end
    resources:LoadScene(battle.scene, function() Match.Play(battle) end)
  end)
end
