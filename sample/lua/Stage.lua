-- What a game server would answer: what a stage may need, and what appears at its command points.
local Stage = {}

local networkID = 1000
local function NextID()
  networkID = networkID + 1
  return networkID
end

local commands = {
  [1] = function()
    local wolves = {}
    for i = 1, 3 do
      wolves[i] = {monsterID = 1, networkID = NextID(), level = 1, strategyLevel = 1, faction = 9, groupID = 1,
                   groupIndex = i, isBoss = 0, weaponInfos = {{weaponID = 1, networkID = NextID()}}}
    end
    return {commandType = 1, monsterData = {monsterInfos = wolves}}
  end,
  [2] = function()
    return {commandType = 5, foodData = {foodInfos = {{foodID = 1, networkID = NextID()}, {foodID = 1, networkID = NextID()}}}}
  end,
  [3] = function()
    return {commandType = 5, foodData = {foodInfos = {{foodID = 2, networkID = NextID()}, {foodID = 2, networkID = NextID()}}}}
  end,
  [4] = function()
    return {commandType = 5, foodData = {foodInfos = {{foodID = 2, networkID = NextID()}}}}
  end,
}

function Stage.Answer()
  LuaFunctionHelper.PreloadRoomData = function()
    CharacterHelper.ReceiveRoomPreloadData({
      preloadMonsterInfos = {{monsterID = 1, count = 6}},
      preloadFoodInfos = {{foodID = 1, count = 4}, {foodID = 2, count = 4}},
    })
  end
  LuaFunctionHelper.StrictlyMonitorNetRequest = function(route, handlerID, commandID)
    local answer = commands[commandID]()
    answer.handlerID, answer.repeatable, answer.passOnFinish = handlerID, 1, 0
    CharacterHelper.ReceiveRoomCommand(answer)
  end
end

return Stage
