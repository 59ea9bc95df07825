-- The scripts take over here, once everything is loaded.
GameMain = {}

function GameMain.OnInitOK()
  local resources = VTPackSystem.ResourceManager.Instance
  resources:LoadUI("Hello", function(page)
    resources:UnloadLauncherUI()
    page.transform:SetParent(UIUtils.FindRootUI("GUI", false, false).transform, false)
    local button = page.transform:Find("Quit").gameObject
    ScriptFramework.LuaHelper.GetComponent(button.transform:Find("Label").gameObject, "Engine.UI.Label").text = "Hello"
    Engine.UI.EventListener.Get(button).onClick = function() Launch.Quit() end
  end)
end

function GameMain.OnApplicationQuit() end
function GameMain.OnDestroy() end
