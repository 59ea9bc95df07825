-- Joins matches on the game server, and joins again when the connection is lost. A player who was away returns to
-- the match, or learns that the server no longer has it.
local Connection = {}

local kRoutes = "replicator.replicationHandler."
local kGone = 404 -- the server's answer when it no longer has the match that this device wants to return to
local manager = PomeloClientManager.Instance

local secondsToRetry, longestPause = 0.5, 4
local secondsToEnter = 8 -- when joining takes longer, the server counts as unreachable
-- Time without an answer during a match, until the player is told and until the connection is closed.
local secondsToWorry, secondsToGiveUp = 2, 5

-- The preference "RunningMatch" holds the server, the number of the match that this device is in, and the device's id
-- in it. With it, the device can return to the match even if the program has ended meanwhile.
local Util, runningKey = ScriptFramework.Util, "RunningMatch"

local server = Launch.Get("server")
local onlineBattle -- name of the battle that is played on the server
local isAlone = false -- whether the chosen battle is played without the server
local number = 1 -- counts this device's matches, for the program that compares the clients
local guid = 0 -- this device's id in the match, from the server; 0 for none yet
local match -- the callbacks given to `Join`, and the state of the newest connection; nil between matches
local cut = tonumber(Launch.Get("cut")) or 0 -- for tests: milliseconds after which the first connection breaks; 0 for never

local function After(seconds, call)
  TimeInfoManager.StartTimer(seconds * 1000, 0, call)
end

local function Ask(client, route, body, answered)
  local message = JsonTableHelper.NewJsonObject()
  for key, value in pairs(body) do message[key] = value end
  manager:Request(client, kRoutes .. route, message, answered)
end

-- Asks the server for an answer every second. This is how a lost connection is noticed: often nothing reports it,
-- and never over KCP.
local function CheckAnswers(own, client)
  local unanswered = 0
  local function Check()
    if match ~= own or Connection.client ~= client then return end
    if unanswered == secondsToWorry then own.lost() end
    if unanswered == secondsToGiveUp then return manager:Disconnect(client) end
    unanswered = unanswered + 1
    Ask(client, "heartBeat", {uid = guid, latencyMs = LockstepManager.Instance.pingTime}, function(answer)
      if not answer.sendTime or match ~= own or Connection.client ~= client then return end
      if unanswered > secondsToWorry then own.found() end
      unanswered = 0
    end)
    After(1, Check)
  end
  Check()
end

local function DisconnectLater(client)
  if cut <= 0 then return end
  local delay = cut / 1000
  cut = 0
  After(delay, function()
    if match then match.pause = (tonumber(Launch.Get("away")) or 3000) / 1000 end
    manager:Disconnect(client)
  end)
end

local function Enter(own, client)
  -- Only players with the same version of the game can play together, so the version is a part of the name.
  local name = "sample " .. GameConfig.gameVersion.full
  Ask(client, "enter", {battle = name, players = own.players, clientGuid = guid}, function(answer)
    if match ~= own then return end
    if answer.code == kGone then
      local wasPlaying = Connection.CanReturn()
      guid = 0
      if not wasPlaying then return Enter(own, client) end
      match = nil
      manager:Disconnect(client)
      return own.gone()
    end
    if answer.code ~= 200 then return end
    guid, own.pause = answer.clientGuid, secondsToRetry
    Util.SetString(runningKey, server .. " " .. number .. " " .. guid)
    Connection.client = client
    manager:SetReplicatorClient(client, guid)
    if own.hasJoined then
      own.rejoined()
    else
      own.hasJoined = true
      print("match " .. number) -- tells the program that compares the clients which match begins
      own.joined()
    end
    CheckAnswers(own, client)
  end)
end

local function Connect(own)
  if match ~= own then return end
  local client
  local isOver = false
  local function TryAgain()
    if isOver then return end
    isOver = true
    if match ~= own then return end
    own.lost()
    After(own.pause, function() Connect(own) end)
    own.pause = math.min(2 * own.pause, longestPause)
  end
  local protocols = PomeloNet.NetworkProtocol
  client = manager:NewClient(server, Launch.Get("transport") == "kcp" and protocols.Kcp or protocols.Tcp, function(code)
    if code ~= 200 then return TryAgain() end
    if isOver or match ~= own then return manager:Disconnect(client) end
    if Launch.Get("plain") == "" then manager:InitProtos(client, false) end -- otherwise all messages are JSON texts
    manager:SetEncrypt(client, {}, "")
    manager:SetMainClient(client) -- the manager updates this client in every frame
    manager:RegisterNetEvent(client, "disconnect", TryAgain)
    manager:Connect(client, function() Enter(own, client) end)
  end)
  own.client = client
  After(secondsToEnter, function()
    if Connection.client == client or isOver then return end
    manager:Disconnect(client)
    TryAgain()
  end)
  DisconnectLater(client)
end

-- Returns the number of the match on this server that this device has not left, and its id there; nil for none.
local function FindRunning()
  if not Util.HasKey(runningKey) then return end
  return Util.GetString(runningKey):match("^" .. server:gsub("%p", "%%%0") .. " (%d+) (%d+)$")
end

-- Joins a match and reports to the functions in `callbacks`: `joined` is called once, and `rejoined` whenever this
-- device returns to the match. `lost` is called when there is no connection, `found` when the server answers again
-- over the same connection, `gone` when the server no longer has the match.
function Connection.Join(players, callbacks)
  match = callbacks
  match.players, match.pause = players, secondsToRetry
  local runningNumber, id = FindRunning()
  if id then number, guid = tonumber(runningNumber), tonumber(id) end
  Connect(match)
end

-- Returns whether this device was in a match on this server that it has not left. If so, the next `Join` returns to
-- it.
function Connection.CanReturn()
  return Connection.IsOnline() and FindRunning() ~= nil
end

-- Call it when this device leaves the match. A match that has begun is over for this device: the next `Join` enters
-- a new one. If it has not begun, the next `Join` enters it again.
function Connection.EndMatch(hasBegun)
  if hasBegun then print("match over") end
  if hasBegun and Connection.IsOnline() then number, guid = number + 1, 0 end
  local left = match
  match = nil
  Util.SetString(runningKey, "")
  if Connection.client then manager:SetReplicatorClient(nil, 0) end
  Connection.client = nil
  -- The newest connection may still be in the making. It would enter a match that nobody plays on this device.
  if left then manager:Disconnect(left.client) end
end

function Connection.SetOnlineBattle(battle) onlineBattle = battle.name end
function Connection.IsOnlineBattle(battle) return server ~= "" and battle.name == onlineBattle end

-- Call it before each match, with the battle that will be played.
function Connection.SetBattle(battle)
  isAlone = not Connection.IsOnlineBattle(battle)
  if isAlone and server ~= "" then print("match 0") end
end

-- Returns whether the chosen battle is played on the server, with other players.
function Connection.IsOnline() return not isAlone and server ~= "" end

return Connection
