-- Asks the player for a name, once.
local Fingers = require "Fingers"
local Pages = require "Pages"

local Login = {}

local Util = ScriptFramework.Util
local nameKey = "PlayerName"

function Login.GetName()
  return Util.HasKey(nameKey) and Util.GetString(nameKey) or ""
end

function Login.Ask(done)
  if Login.GetName() ~= "" then return done() end
  Pages.Open("Login", function(page)
    local field = ScriptFramework.LuaHelper.GetComponent(page:Find("Name").gameObject, "Engine.UI.InputField")
    local enter = page:Find("Enter")
    Pages.OnClick(enter.gameObject, function()
      Util.SetString(nameKey, field.value ~= "" and field.value or "Player")
      Pages.Leave(done)
    end)
    Waits.End("login")
    Fingers.Tap(enter)
  end)
end

return Login
