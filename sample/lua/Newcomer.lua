-- Brings a player into the match, at its born place. `info` is the same on all clients.
return function(prefab, objectName, info)
  CharacterHelper.CreateCharacter(prefab, function(character)
    character.name = objectName
    CharacterHelper.SetPlayerInfoByCharacter(character, info, {isInTutorial = false, isMount = false})
    RoomStatic.PlacePlayer(RoomStatic.GetPlayer(info.playerID))
  end)
end
