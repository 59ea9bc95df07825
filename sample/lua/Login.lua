-- Asks for the player's name when the game starts for the first time.
local AutoPlayer = require "AutoPlayer"
local BackKey = require "BackKey"
local Pages = require "Pages"

local Login = {}

local Util = ScriptFramework.Util
local nameKey = "PlayerName"

local function HasName() return Util.HasKey(nameKey) and Util.GetString(nameKey) ~= "" end

function Login.GetName()
  return HasName() and Util.GetString(nameKey) or "Player"
end

function Login.Ask(done)
  if HasName() then return done() end
  Pages.Open("Login", function(page)
    local field = ScriptFramework.LuaHelper.GetComponent(page:Find("Name").gameObject, "Engine.UI.InputField")
    local enter = page:Find("Enter")
    local function Enter()
      Util.SetString(nameKey, field.value:match("%S") and field.value or "Player")
      Pages.Leave(done)
    end
    Pages.OnClick(enter.gameObject, Enter)
    UILuaHelper.OnInputSubmit(page:Find("Name"), Enter)
    BackKey.Set(BackKey.AskToQuit)
    Waits.End("login")
    AutoPlayer.Tap(enter)
  end)
end

return Login
