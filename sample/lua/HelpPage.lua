-- The help page, which explains the game and has the sound settings.
local Pages = require "Pages"

local HelpPage = {}

local GetComponent = ScriptFramework.LuaHelper.GetComponent

-- After each click, calls `changed` with whether the toggle is on.
local function OnToggle(object, changed)
  local toggle = GetComponent(object.gameObject, "Engine.UI.Toggle")
  Pages.OnClick(object.gameObject, function() changed(toggle.value) end)
  return toggle
end

local function ShowSettings(sound)
  OnToggle(sound:Find("Music"), GameSettings.SetMusic).value = GameSettings.enableMusic
  local volume = sound:Find("Volume")
  GetComponent(volume.gameObject, "Engine.UI.Slider").value = GameSettings.soundFactor
  UILuaHelper.OnSliderValueChanged(volume, function(slider) GameSettings.SetSoundFactor(slider.value) end)
end

-- Calls `opened` with the page when it is loaded.
function HelpPage.Open(opened)
  Pages.Open("Help", function(page)
    local function Choose(name)
      return function()
        for _, part in ipairs({"Play", "Sound"}) do page:Find(part).gameObject:SetActive(part == name) end
      end
    end
    OnToggle(page:Find("PlayTab"), Choose("Play"))
    OnToggle(page:Find("SoundTab"), Choose("Sound"))
    ShowSettings(page:Find("Sound"))
    opened(page.gameObject)
  end)
end

return HelpPage
