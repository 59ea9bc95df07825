-- Tells the player what has failed, and offers a way out. Without this, an error in a script would leave the page that
-- is open for ever.
local AutoPlayer = require "AutoPlayer"
local Notice = require "Notice"

local Failure = {}

local secondsToRead = 2 -- without a person, until the button is pressed by itself

-- `leave` is called when the player presses the button; without `leave`, the button quits the program. Clients without
-- a screen quit at once.
function Failure.Show(text, leave)
  if not AutoPlayer.HasScreen() then
    ScriptFramework.Util.LogError(text)
    return Launch.Quit()
  end
  local function Leave()
    if not Notice.IsShown() then return end
    Notice.Close()
    if leave then leave() else Launch.Quit() end
  end
  Notice.Show(text, Leave, not leave and "Quit")
  if not AutoPlayer.HasPerson() then TimeInfoManager.StartTimer(secondsToRead * 1000, 0, Leave) end
end

-- Returns a function that does the same as `call`, but logs an error in it and then calls `failed`.
function Failure.Catch(call, failed)
  return function(...)
    local isFine, message = xpcall(call, debug.traceback, ...)
    if isFine then return end
    ScriptFramework.Util.LogError(message)
    failed()
  end
end

return Failure
