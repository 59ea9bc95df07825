-- What the Back key of Android phones does: the button of a notice if one is shown, otherwise what was set last.
local Notice = require "Notice"

local BackKey = {}

local pressed

-- Call it whenever something else covers the screen; nil if the player can't go back from there. It also takes back
-- the question whether to leave.
function BackKey.Set(call)
  pressed = call
  Notice.CloseQuestion()
end

-- Asks before it quits the game. For pages that nothing comes before.
function BackKey.AskToQuit() Notice.Ask("Quit the game?", "Quit", Launch.Quit) end

function BackKey.Press()
  if Notice.IsShown() then return Notice.Press() end
  if pressed then pressed() end
end

return BackKey
