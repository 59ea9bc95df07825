-- Logs the player in with the platform's account, and sets reminders.
local Failure = require "Failure"
local Notice = require "Notice"

local Account = {}

local secondsToRetry = 2
local isLoggedIn = false
local retry -- timer that opens the login again after a failure; nil before the first one

local function TryAgain(done)
  Failure.Show("The login has failed")
  retry = TimeInfoManager.StartTimer(secondsToRetry * 1000, 0, function() Account.LogIn(done) end)
end

-- Calls `done` when the player is logged in: at once, unless the player has logged out meanwhile. If the login fails or
-- the player closes it, it opens again after some seconds: the game needs an account.
function Account.LogIn(done)
  -- After a logout this function may be called while an earlier login waits to be repeated.
  if retry then TimeInfoManager.StopTimer(retry) end
  if isLoggedIn then return done() end
  local isAsked, message = pcall(SDKManager.CallSDK, SDKConstants.SDKLogin, "", function(text)
    local reply = jsonDecode(text)
    if reply.code ~= 0 then return TryAgain(done) end
    isLoggedIn = true
    Notice.Close()
    SDKData.sdkUid = reply.data and reply.data.uid or ""
    Account.Remind()
    done()
  end)
  if isAsked then return end
  ScriptFramework.Util.LogError(message)
  TryAgain(done)
end

function Account.IsLoggedIn() return isLoggedIn end

-- Calls `left` when the player has logged out in the platform's own pages. The next `LogIn` asks for an account again.
function Account.OnLogout(left)
  function LuaFunctionHelper.Logout()
    isLoggedIn = false
    SDKData.sdkUid = ""
    left()
  end
end

-- Reminds the player of the game every evening.
function Account.Remind()
  local notifications = ScriptFramework.LuaHelper.GetPushNotificationManager()
  notifications:CancelNotification(1)
  notifications:AddLocalNotificatoin {
    id = 1, title = "The hill is free", message = "Who takes it tonight?", weekday = -1, hour = 19, isRepeat = true
  }
end

return Account
