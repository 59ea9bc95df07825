-- For trials, with lastblow=1: the match ends while a fighter's state shows a camera of its own, without the interface.
local LastBlow = {}

local wasStruck

function LastBlow.Strike(players)
  if Launch.Get("lastblow") == "" or wasStruck then return end
  wasStruck = true
  for id = 1, players do
    if CharacterHelper.GetPlayerHPByPlayerID(id) > 0 then CharacterHelper.ChangePlayerStateByID(id, "LastBlow") end
  end
end

-- Nobody could see or touch the result without the interface.
function LastBlow.End(result)
  wasStruck = nil
  local camera = UIUtils.FindUIObject("GUI", "Camera", false, false)
  if result and not (camera and camera.activeInHierarchy) then error("The match has ended without its interface") end
end

return LastBlow
