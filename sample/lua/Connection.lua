-- Joins matches on the replication server, and joins again when the connection is lost: a player who was away comes
-- back into his match, or hears that it is gone.
local Connection = {}

local kRoutes = "replicator.replicationHandler."
local kGone = 404 -- the server knows nothing of the match that this device was in
local manager = PomeloClientManager.Instance

local secondsToRetry, longestPause = 0.5, 4
local secondsToEnter = 8 -- then the server doesn't answer
local secondsToWorry, secondsToGiveUp = 2, 5 -- without an answer in a running match

-- Where a match runs that this device has not seen the end of, even if the program ended in it.
local Util, runningKey = ScriptFramework.Util, "RunningMatch"

local server = Launch.Get("server")
local meeting -- the name of the battle that the others play
local isAlone = false -- in the one that was chosen last
local number = 1 -- of the match; all who play together count alike
local guid = 0 -- of this device in it
local match -- who is told of it; nil between matches
local cut = tonumber(Launch.Get("cut")) or 0 -- the first connection can be told to break in mid-battle

local function After(seconds, call)
  TimeInfoManager.StartTimer(seconds * 1000, 0, call)
end

local function Ask(client, route, body, answered)
  local message = JsonTableHelper.NewJsonObject()
  for key, value in pairs(body) do message[key] = value end
  manager:Request(client, kRoutes .. route, message, answered)
end

-- A connection may end without a word; over KCP nobody says goodbye. But the server answers as long as it is there.
local function Watch(own, client)
  local unanswered = 0
  local function Look()
    if match ~= own or Connection.client ~= client then return end
    if unanswered == secondsToWorry then own.lost() end
    if unanswered == secondsToGiveUp then return manager:Disconnect(client) end
    unanswered = unanswered + 1
    Ask(client, "heartBeat", {uid = guid, latencyMs = LockstepManager.Instance.pingTime}, function(answer)
      if not answer.sendTime or match ~= own or Connection.client ~= client then return end
      if unanswered > secondsToWorry then own.found() end
      unanswered = 0
    end)
    After(1, Look)
  end
  Look()
end

local function BreakLater(client)
  if cut <= 0 then return end
  local delay = cut / 1000
  cut = 0
  After(delay, function()
    if match then match.pause = (tonumber(Launch.Get("away")) or 3000) / 1000 end
    manager:Disconnect(client)
  end)
end

local function Enter(own, client)
  local name = number == 1 and "sample" or "sample " .. number
  Ask(client, "enter", {battle = name, players = own.players, clientGuid = guid}, function(answer)
    if match ~= own then return end
    if answer.code == kGone then
      guid = 0
      if not own.hasJoined then return Enter(own, client) end
      match = nil
      manager:Disconnect(client)
      return own.gone()
    end
    if answer.code ~= 200 then return end
    guid, own.pause = answer.clientGuid, secondsToRetry
    Util.SetString(runningKey, server .. " " .. number)
    Connection.client = client
    manager:SetReplicatorClient(client, guid)
    if own.hasJoined then
      own.rejoined()
    else
      own.hasJoined = true
      print("match " .. number) -- for whoever compares what the players see
      own.joined()
    end
    Watch(own, client)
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
    manager:SetMainClient(client) -- the manager keeps it going
    manager:RegisterNetEvent(client, "disconnect", TryAgain)
    manager:Connect(client, function() Enter(own, client) end)
  end)
  After(secondsToEnter, function()
    if Connection.client == client or isOver then return end
    manager:Disconnect(client)
    TryAgain()
  end)
  BreakLater(client)
end

-- `told` hears what becomes of the match: `joined` once, however many attempts that takes, and `rejoined` from then on;
-- `lost` while there is no connection, `found` when it was only slow, `gone` when the server has no such match any more.
function Connection.Join(players, told)
  match = told
  match.players, match.pause = players, secondsToRetry
  Connect(match)
end

-- Whether this device is missing in a match; then that one is the next.
function Connection.WasCut()
  if not Connection.IsOnline() or not Util.HasKey(runningKey) then return false end
  local running = Util.GetString(runningKey):match("^" .. server:gsub("%p", "%%%0") .. " (%d+)$")
  if running then number = tonumber(running) end
  return running ~= nil
end

-- Nobody comes back into a match that is over for him. One that has not begun is still the next.
function Connection.EndMatch(hasBegun)
  if hasBegun then print("match over") end
  if hasBegun and Connection.IsOnline() then number, guid = number + 1, 0 end
  match = nil
  Util.SetString(runningKey, "")
  if Connection.client then manager:SetReplicatorClient(nil, 0) end
  Connection.client = nil
end

function Connection.Meet(battle) meeting = battle.name end
function Connection.HasOthers(battle) return server ~= "" and battle.name == meeting end

-- From now on it is this battle.
function Connection.Choose(battle)
  isAlone = not Connection.HasOthers(battle)
  if isAlone and server ~= "" then print("match 0") end
end

-- Whether others take part.
function Connection.IsOnline() return not isAlone and server ~= "" end

return Connection
