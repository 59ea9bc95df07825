-- What a stage asks of the game server: what may appear in it, and what appears at its command points. Without a
-- server it is answered here.
local Connection = require "Connection"

local Stage = {}

local networkID

-- A table's own order differs from client to client.
local function SortedKeys(values)
  local keys = {}
  for key in pairs(values) do keys[#keys + 1] = key end
  table.sort(keys)
  return keys
end

-- Every answer brings new things.
local function WithNewThings(answer)
  if type(answer) ~= "table" then return answer end
  local made = {}
  for _, key in ipairs(SortedKeys(answer)) do
    local value = answer[key]
    if key == "networkID" then
      networkID = networkID + 1
      made[key] = networkID
    else
      made[key] = WithNewThings(value)
    end
  end
  return made
end

local function Ask(route, handlerID, commandID)
  local message = JsonTableHelper.NewJsonObject()
  message.handlerID, message.commandID = handlerID, commandID
  PomeloClientManager.Instance:Request(Connection.client, route, message, function(answer)
    -- A connection that breaks brings none; another player's answer serves as well.
    if answer.commandType then CharacterHelper.ReceiveRoomCommand(jsonDecode(tostring(answer))) end
  end)
end

function Stage.Answer()
  networkID = 1000
  -- What only players call.
  VTPackSystem.ResourceManager.Instance:LoadCharacter("Shadow", function() end)
  LuaFunctionHelper.PreloadRoomData = function()
    CharacterHelper.ReceiveRoomPreloadData({
      preloadMonsterInfos = {{monsterID = 1, count = 6}, {monsterID = 2, count = 1}},
      preloadFoodInfos = {{foodID = 1, count = 4}, {foodID = 2, count = 4}},
    })
  end
  -- Effects that no state names: of wounds, of the tables monsterBaseFX and statusEffectShow, and of the hill.
  LuaFunctionHelper.GetCreatureFxs = function() return {
    "fx_wound", "fx_footprints", "fx_head_poison", "fx_head_stun", "fx_reborn", "fx_hill_ours", "fx_hill_theirs",
  } end
  local commands
  VTPackSystem.ResourceManager.Instance:LoadJsonFile("commands", function(file) commands = jsonDecode(tostring(file)) end)
  LuaFunctionHelper.StrictlyMonitorNetRequest = function(route, handlerID, commandID)
    if Connection.client then return Ask(route, handlerID, commandID) end
    local answer = WithNewThings(commands[tostring(commandID)])
    answer.handlerID = handlerID
    CharacterHelper.ReceiveRoomCommand(answer)
  end
end

return Stage
