-- What covers the screen while a match loads, and tells how far it is.
local AutoPlayer = require "AutoPlayer"
local Pages = require "Pages"

local Loading = {}

local page

local function Part(path, type)
  return ScriptFramework.LuaHelper.GetComponent(page.transform:Find(path).gameObject, type)
end

-- `load` begins when the page is there.
function Loading.Open(load)
  if not AutoPlayer.HasScreen() then return load() end
  VTPackSystem.ResourceManager.Instance:LoadUI("Loading", function(loaded)
    page = loaded
    page.transform:SetParent(UIUtils.FindRootUI("GUI", false, false).transform, false)
    Pages.Close()
    Loading.Show(0, "Loading")
    load()
  end)
end

-- `done` is the part of the work that is done, from 0 to 1.
function Loading.Show(done, text)
  if not page then return end
  Part("Progress", "Engine.UI.ProgressBar").value = done
  if text then Part("Text", "Engine.UI.Label").text = text end
end

-- The stage can be seen, but the match has not begun. `tapped` is called at a touch anywhere.
function Loading.ShowStage(text, tapped)
  if not page then return end
  Engine.UI.EventListener.Get(page.transform:Find("Touch").gameObject).onClick = tapped or function() end
  for _, name in ipairs {"Background", "Progress"} do page.transform:Find(name).gameObject:SetActive(false) end
  Part("Text", "Engine.UI.Label").text = text
end

function Loading.Close()
  if page then VTPackSystem.ResourceManager.Instance:Unload(page, true) end
  page = nil
end

return Loading
