-- Adds a player or bot to the match, at a place that the stage has for it. Except for the name, `info` must be the
-- same on all clients.
local Weapons = require "Weapons"

return function(prefab, objectName, info)
  CharacterHelper.CreateCharacter(prefab, function(character)
    character.name = objectName
    info.skillIDs = {Weapons.skill} -- gives the skill its cooldown
    CharacterHelper.SetPlayerInfoByCharacter(character, info, {isInTutorial = false, isMount = false})
    RoomStatic.PlacePlayer(RoomStatic.GetPlayer(info.playerID))
  end)
end
