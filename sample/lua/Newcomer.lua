-- Brings a player into the match, at its born place. `info` is the same on all clients.
local Weapons = require "Weapons"

return function(prefab, objectName, info)
  CharacterHelper.CreateCharacter(prefab, function(character)
    character.name = objectName
    info.skillIDs = {Weapons.skill} -- it cools down between two uses
    CharacterHelper.SetPlayerInfoByCharacter(character, info, {isInTutorial = false, isMount = false})
    RoomStatic.PlacePlayer(RoomStatic.GetPlayer(info.playerID))
  end)
end
