-- Input events: what players do in a match besides running and fighting. An input event reaches every client in the
-- same tick. Only its handler may change the match, so that the match stays the same on all clients.
local Inputs = {openBox = 101, changeWeapon = 102, openTreasure = 103, callShadow = 104}

local registered = {} -- the input events and the registrations of all handlers in this match

-- Adds a handler of an input event. It gets the event's message and the id of the player who sent it. The message
-- is a list of members in online matches and an object in others; its members are read by name in both cases.
function Inputs.On(input, call)
  registered[#registered + 1] = {input, LockstepManager.Instance:RegisterInputNetEvent(input, call)}
end

function Inputs.Send(input, message)
  LockstepManager.Instance:AddInput(input, message or JsonTableHelper.NewJsonObject())
end

function Inputs.End()
  for _, one in ipairs(registered) do LockstepManager.Instance:UnregisterInputNetEvent(one[1], one[2]) end
  registered = {}
end

return Inputs
