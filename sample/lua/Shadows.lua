-- Players can call a shadow with a button of the battle's display. The shadow fights for its player until one of
-- them dies.
local Inputs = require "Inputs"

local Shadows = {}

local secondsToCoolDown = 15
local puppet = 1 -- the shadow's row in the table "puppet"
local firstID = 8000 -- the shadows' network ids are higher than this; no other object in the match may have them

-- Call it in a simulation tick. `RequestPuppet` makes a request to a server. The sample answers it itself: the
-- answer is the request and the shadow's network id.
local function Call(playerID, number)
  local info = PuppetInfo()
  info.puppetID, info.dieWithOwner = puppet, true
  local at = CharacterHelper.GetPlayerPosition(playerID)
  local request = RoomStatic.RequestPuppet(info, number, RoomStatic.GetPlayer(playerID), nil, function()
    return {Engine.Vector3(at.x:ToFloat(), 0, at.z:ToFloat() + 1.2), Engine.Vector3(0, 0, 1)}
  end, 1)
  local answer = jsonDecode(tostring(request))
  answer.puppetNetworkID = firstID + number
  CharacterHelper.ReceivePuppetRequest(answer)
end

-- `after(delay, period, call)` must start a timer that ends with the match.
function Shadows.Begin(players, after)
  local coolingDown, number = {}, 0
  local function SetCoolingDown(playerID, isCoolingDown)
    coolingDown[playerID] = isCoolingDown
    MessengerLuaHelper.Broadcast("OnShadowReady", playerID, not isCoolingDown)
  end
  Inputs.On(Inputs.callShadow, function(_, playerID)
    if playerID > players or coolingDown[playerID] or CharacterHelper.GetPlayerHPByPlayerID(playerID) <= 0 then return end
    number = number + 1
    Call(playerID, number)
    SetCoolingDown(playerID, true)
    after(secondsToCoolDown * 10000, 0, function() SetCoolingDown(playerID, false) end)
  end)
end

return Shadows
