-- Pages that fill the screen: the login, the lobby, the result of a match, and others that open over them.
local BackKey = require "BackKey"

local Pages = {}

local function Root() return UIUtils.FindUIObject("GUI", "Pages", false, true).transform end

local isLeaving = false
local departures = 0

-- Removes the pages that the player has left. Call it when something else covers the screen; otherwise the screen
-- would be black for a moment.
function Pages.Close()
  if isLeaving then ScriptFramework.Util.ClearChild(Root().gameObject) end
  isLeaving = false
end

function Pages.Open(name, opened)
  local resources, asked = VTPackSystem.ResourceManager.Instance, departures
  resources:LoadUI(name, function(page)
    -- The player has left the page that wanted to open this one.
    if asked ~= departures then return resources:Unload(page, true) end
    Pages.Close()
    page.transform:SetParent(Root(), false)
    -- Hide the sticks, which are only for battles.
    UIUtils.FindUIObject("GUI", "Controls", false, true):SetActive(false)
    opened(page.transform)
  end)
end

function Pages.OnClick(object, call)
  Engine.UI.EventListener.Get(object).onClick = UILuaHelper.VoidDelegate(function()
    if not isLeaving then call() end
  end)
end

-- Leaves all pages. `follow` is called in the next frame, when the interface has finished handling the touch.
function Pages.Leave(follow)
  if isLeaving then return end
  isLeaving = true
  departures = departures + 1
  BackKey.Set(nil)
  TimeInfoManager.StartTimer(1, 0, follow)
end

return Pages
