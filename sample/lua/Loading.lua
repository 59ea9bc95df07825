-- The page that covers the screen while a match loads, and shows the progress.
local AutoPlayer = require "AutoPlayer"
local Pages = require "Pages"

local Loading = {}

local page

local function Part(path, type)
  return ScriptFramework.LuaHelper.GetComponent(page.transform:Find(path).gameObject, type)
end

-- Calls `load` when the page is visible. Without a screen, calls it at once.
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

-- `done` is the finished part of the work, from 0 to 1.
function Loading.Show(done, text)
  if not page then return end
  Part("Progress", "Engine.UI.ProgressBar").value = done
  if text then Part("Text", "Engine.UI.Label").text = text end
end

-- Makes the stage visible behind the text, before the match begins. `tapped` is called when the player touches the
-- screen.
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
