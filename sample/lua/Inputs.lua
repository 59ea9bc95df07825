-- What players ask of a match besides running and fighting. Such an input reaches every client in the same tick, and only
-- there may it change the match.
local Inputs = {openBox = 101, changeWeapon = 102, openTreasure = 103, callShadow = 104}

local registered = {}

-- `call` gets the message and the id of the player who sent it. Online the message is the list of its members, which is
-- read by name as the object is.
function Inputs.On(input, call)
  registered[input] = LockstepManager.Instance:RegisterInputNetEvent(input, call)
end

function Inputs.Send(input, message)
  LockstepManager.Instance:AddInput(input, message or JsonTableHelper.NewJsonObject())
end

function Inputs.End()
  for input, registration in pairs(registered) do LockstepManager.Instance:UnregisterInputNetEvent(input, registration) end
  registered = {}
end

return Inputs
