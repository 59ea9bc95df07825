-- What the old wolf's treasure box gives to whoever opens it first: strong arms, a venomous blade, and a temper.
local Inputs = require "Inputs"

local Treasure = {}

local gifts = {"Strength", "VenomBlade", "Revenge"}

function Treasure.Begin()
  local isGiven = false
  -- The device of whoever has opened it asks for him; a server would know what is in it.
  RewardManager.LuaRequestTreasureBoxReward = function() Inputs.Send(Inputs.openTreasure) end
  Inputs.On(Inputs.openTreasure, function(_, playerID)
    if isGiven then return end
    isGiven = true
    for _, gift in ipairs(gifts) do CharacterHelper.AddBuffToCharacter(playerID, gift, 1, false) end
  end)
end

return Treasure
