-- Answers what a stage asks the game server: which monsters and food can appear in it, and what appears at its
-- command points. If there is a connection, the server itself answers the second question.
local Connection = require "Connection"

local Stage = {}

local networkID

-- Scripts must not depend on the order in a Lua table: it differs from client to client.
local function SortedKeys(values)
  local keys = {}
  for key in pairs(values) do keys[#keys + 1] = key end
  table.sort(keys)
  return keys
end

-- Returns a copy of an answer in which every object has a new network id.
local function WithNewIDs(answer)
  if type(answer) ~= "table" then return answer end
  local made = {}
  for _, key in ipairs(SortedKeys(answer)) do
    local value = answer[key]
    if key == "networkID" then
      networkID = networkID + 1
      made[key] = networkID
    else
      made[key] = WithNewIDs(value)
    end
  end
  return made
end

local function Ask(route, handlerID, commandID)
  local message = JsonTableHelper.NewJsonObject()
  message.handlerID, message.commandID = handlerID, commandID
  PomeloClientManager.Instance:Request(Connection.client, route, message, function(answer)
    -- If the connection breaks, the answer is empty. The answer to another player then serves for all.
    if answer.commandType then CharacterHelper.ReceiveRoomCommand(jsonDecode(tostring(answer))) end
  end)
end

function Stage.Init()
  networkID = 1000
  -- Preload the players' shadows. The stage doesn't do that, as only players call them.
  VTPackSystem.ResourceManager.Instance:LoadCharacter("Shadow", function() end)
  LuaFunctionHelper.PreloadRoomData = function()
    CharacterHelper.ReceiveRoomPreloadData({
      preloadMonsterInfos = {{monsterID = 1, count = 6}, {monsterID = 2, count = 1}},
      preloadFoodInfos = {{foodID = 1, count = 4}, {foodID = 2, count = 4}},
    })
  end
  -- Effects to preload that no state names: those of wounds, of the tables monsterBaseFX and statusEffectShow, and
  -- of the hill.
  LuaFunctionHelper.GetCreatureFxs = function() return {
    "fx_wound", "fx_footprints", "fx_head_poison", "fx_head_stun", "fx_reborn", "fx_hill_ours", "fx_hill_theirs",
  } end
  local commands
  VTPackSystem.ResourceManager.Instance:LoadJsonFile("commands", function(file) commands = jsonDecode(tostring(file)) end)
  LuaFunctionHelper.StrictlyMonitorNetRequest = function(route, handlerID, commandID)
    if Connection.client then return Ask(route, handlerID, commandID) end
    local answer = WithNewIDs(commands[tostring(commandID)])
    answer.handlerID = handlerID
    CharacterHelper.ReceiveRoomCommand(answer)
  end
end

return Stage
