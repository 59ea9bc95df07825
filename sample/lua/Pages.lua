-- Full pages of the interface: the login, the lobby, a match's result and what opens over them.
local Pages = {}

local function Root() return UIUtils.FindUIObject("GUI", "Pages", false, true).transform end

local isLeaving = false
local departures = 0

-- The last pages go once something else covers the screen, which would be black in between.
function Pages.Close()
  if isLeaving then ScriptFramework.Util.ClearChild(Root().gameObject) end
  isLeaving = false
end

function Pages.Open(name, opened)
  local resources, asked = VTPackSystem.ResourceManager.Instance, departures
  resources:LoadUI(name, function(page)
    -- Whoever asked for it was left meanwhile.
    if asked ~= departures then return resources:Unload(page, true) end
    Pages.Close()
    page.transform:SetParent(Root(), false)
    -- The sticks come with the battle.
    UIUtils.FindUIObject("GUI", "Controls", false, true):SetActive(false)
    opened(page.transform)
  end)
end

function Pages.OnClick(object, call)
  Engine.UI.EventListener.Get(object).onClick = UILuaHelper.VoidDelegate(function()
    if not isLeaving then call() end
  end)
end

-- What follows a click begins once its touch is through the pages.
function Pages.Leave(follow)
  if isLeaving then return end
  isLeaving = true
  departures = departures + 1
  TimeInfoManager.StartTimer(1, 0, follow)
end

return Pages
