-- What a match lets hear beside the sounds of its fighters' states. None of it reaches the simulation.
local Sounds = {}

local function Play(name) SoundManager.Instance:PlaySound(name) end

function Sounds.Begin()
  MessengerLuaHelper.AddListener("OnPlayerRelive", 1, function(_, playerID)
    if RoomStatic.IsSelfPlayer(playerID) then Play("battle/return") end
  end, Sounds)
  MessengerLuaHelper.AddListener("OnSelfCanPickWeaponBox", 3, function() Play("battle/open") end, Sounds)
end

-- The music ends with its match, however that was left.
function Sounds.End()
  MessengerLuaHelper.RemoveListenersByReceiver(Sounds)
  SoundManager.Instance:FadeOutMusicByTime(1)
end

return Sounds
