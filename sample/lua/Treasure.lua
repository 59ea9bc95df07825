-- The old wolf's treasure box. It gives three status effects to the first player who opens it: more strength, a
-- venomous blade and revenge.
local Inputs = require "Inputs"

local Treasure = {}

local gifts = {"Strength", "VenomBlade", "Revenge"}

-- `after` starts a timer of the match.
function Treasure.Begin(after)
  local isOpener, isGiven = false, false
  local function Ask()
    if isOpener and not isGiven then Inputs.Send(Inputs.openTreasure) end
  end
  -- Called on the device of the player who has opened the box. An online game would ask its server for the
  -- contents.
  RewardManager.LuaRequestTreasureBoxReward = function()
    isOpener = true
    Ask()
  end
  -- Repeated, as the event is lost while the player's connection is broken, and does nothing for a dead player.
  after(10000, 10000, Ask)
  Inputs.On(Inputs.openTreasure, function(_, playerID)
    if isGiven or CharacterHelper.GetPlayerHPByPlayerID(playerID) <= 0 then return end
    isGiven = true
    for _, gift in ipairs(gifts) do CharacterHelper.AddBuffToCharacter(playerID, gift, 1, false) end
  end)
end

return Treasure
