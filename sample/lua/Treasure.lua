-- The old wolf's treasure box. It gives three status effects to the first player who opens it: more strength, a
-- venomous blade and revenge.
local Inputs = require "Inputs"

local Treasure = {}

local gifts = {"Strength", "VenomBlade", "Revenge"}

function Treasure.Begin()
  local isGiven = false
  -- Called on the device of the player who has opened the box. An online game would ask its server for the
  -- contents.
  RewardManager.LuaRequestTreasureBoxReward = function() Inputs.Send(Inputs.openTreasure) end
  Inputs.On(Inputs.openTreasure, function(_, playerID)
    if isGiven then return end
    isGiven = true
    for _, gift in ipairs(gifts) do CharacterHelper.AddBuffToCharacter(playerID, gift, 1, false) end
  end)
end

return Treasure
