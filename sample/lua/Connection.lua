-- Joins a battle on the replication server, and joins again when the connection is lost.
local Connection = {}

local kRoute = "replicator.replicationHandler.enter"
local manager = PomeloClientManager.Instance
local guid = 0
local hasLeft = false

-- Where a match runs that this device has not seen the end of, even if the program ended in it.
local Util, runningKey = ScriptFramework.Util, "RunningMatch"

local secondsToRetry = 0.5

local function After(seconds, call)
  TimeInfoManager.StartTimer(seconds * 1000, 0, call)
end

local function Enter(client, players, joined)
  local message = JsonTableHelper.NewJsonObject()
  message.battle, message.players, message.clientGuid = "sample", players, guid
  manager:Request(client, kRoute, message, function(answer)
    if answer.code ~= 200 then return end
    guid = answer.clientGuid
    Util.SetString(runningKey, Launch.Get("server"))
    Connection.client = client
    manager:SetReplicatorClient(client, guid)
    joined()
  end)
end

-- `joined` is called the first time, however many attempts that takes, and `rejoined` from then on.
function Connection.Join(players, joined, rejoined)
  local client
  local pause = secondsToRetry
  local function TryAgain()
    if hasLeft then return end
    After(pause, function() Connection.Join(players, joined, rejoined) end)
  end
  local protocols = PomeloNet.NetworkProtocol
  local protocol = Launch.Get("transport") == "kcp" and protocols.Kcp or protocols.Tcp
  client = manager:NewClient(Launch.Get("server"), protocol, function(code)
    if code ~= 200 then return TryAgain() end
    manager:InitProtos(client, false)
    manager:SetEncrypt(client, {}, "")
    manager:SetMainClient(client) -- the manager keeps it going
    manager:RegisterNetEvent(client, "disconnect", TryAgain)
    manager:Connect(client, function()
      Enter(client, players, function()
        local begin = joined
        joined = rejoined
        begin()
      end)
    end)
  end)
  -- The first connection can be told to break in mid-battle.
  local cut = tonumber(Launch.Get("cut")) or 0
  if cut > 0 and guid == 0 then
    After(cut / 1000, function()
      pause = (tonumber(Launch.Get("away")) or 3000) / 1000
      manager:Disconnect(client)
    end)
  end
end

function Connection.WasCut()
  return Connection.IsOnline() and Util.HasKey(runningKey) and Util.GetString(runningKey) == Launch.Get("server")
end

function Connection.EndMatch()
  Util.SetString(runningKey, "")
end

-- Whether others take part.
function Connection.IsOnline()
  return not hasLeft and Launch.Get("server") ~= ""
end

function Connection.Leave()
  hasLeft = true
  if Connection.client then manager:Disconnect(Connection.client) end
  Connection.client = nil
end

return Connection
