-- For tests, with the setting lastblow=1: shortly before the end of the match, all players enter a state that has
-- its own camera and hides the interface. The interface must return for the result.
local LastBlow = {}

local function IsWanted() return Launch.Get("lastblow") ~= "" end

local hasBegun

function LastBlow.Begin(players)
  if not IsWanted() or hasBegun then return end
  hasBegun = true
  for id = 1, players do
    if CharacterHelper.GetPlayerHPByPlayerID(id) > 0 then CharacterHelper.ChangePlayerStateByID(id, "LastBlow") end
  end
end

-- Fails if the interface is still hidden: players could neither see nor close the result.
function LastBlow.End(result)
  hasBegun = nil
  if not IsWanted() then return end
  local camera = UIUtils.FindUIObject("GUI", "Camera", false, false)
  if result and not (camera and camera.activeInHierarchy) then error("The match has ended without its interface") end
end

return LastBlow
