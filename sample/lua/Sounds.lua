-- Sounds of a match, except for those of the fighters' states. They don't affect the simulation.
local Sounds = {}

local function Play(name) SoundManager.Instance:PlaySound(name) end

function Sounds.Begin()
  MessengerLuaHelper.AddListener("OnPlayerRelive", 1, function(_, playerID)
    if RoomStatic.IsSelfPlayer(playerID) then Play("battle/return") end
  end, Sounds)
  MessengerLuaHelper.AddListener("OnSelfCanPickWeaponBox", 3, function() Play("battle/open") end, Sounds)
end

-- Call it whenever a match ends, even early. Also stops the music.
function Sounds.End()
  MessengerLuaHelper.RemoveListenersByReceiver(Sounds)
  SoundManager.Instance:FadeOutMusicByTime(1)
end

return Sounds
