-- Logs the player in with the platform's account, and sets reminders.
local Failure = require "Failure"
local Notice = require "Notice"

local Account = {}

local secondsToRetry = 2

-- If the login fails or the player closes it, it opens again after some seconds: the game needs an account.
function Account.LogIn(done)
  SDKManager.CallSDK(SDKConstants.SDKLogin, "", function(text)
    local reply = jsonDecode(text)
    if reply.code ~= 0 then
      Failure.Show("The login has failed")
      TimeInfoManager.StartTimer(secondsToRetry * 1000, 0, function() Account.LogIn(done) end)
      return
    end
    Notice.Close()
    SDKData.sdkUid = reply.data and reply.data.uid or ""
    Account.Remind()
    done()
  end)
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
