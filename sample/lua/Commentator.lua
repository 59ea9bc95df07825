-- Tells every five seconds how the battle goes. It only watches: what it does never reaches the simulation.
local Commentator = {}

local function Tell(players)
  while true do
    coroutine.yield(5)
    for i = 0, #players - 1 do
      print(players[i].gameObject.name .. " is in state " .. players[i]:GetCurrentStateName())
    end
  end
end

function Commentator:OnStarted()
  local players = Sample.Battle.Find():GetPlayers()
  Engine.Routine.Start(function() Tell(players) end)
end

return Commentator
