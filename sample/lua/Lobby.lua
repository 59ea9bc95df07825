-- The lobby, in which the player chooses a match and starts it. On the first visit, a tutorial points at the start
-- button.
local BackKey = require "BackKey"
local Connection = require "Connection"
local AutoPlayer = require "AutoPlayer"
local HelpPage = require "HelpPage"
local Login = require "Login"
local Pages = require "Pages"
local WorldMapPage = require "WorldMapPage"

local Lobby = {}

local UI, Util = UILuaHelper, ScriptFramework.Util
local GetComponent = ScriptFramework.LuaHelper.GetComponent

local shownStart = "LobbyShownStart"
local plain, chosenColor = Engine.Color(0.25, 0.45, 0.3, 1), Engine.Color(0.5, 0.7, 0.3, 1)

local function FillRow(row, match, choose)
  -- Matches of bots alone can't be chosen.
  local isForPeople = match.players > 0
  local isAlone = isForPeople and not Connection.IsOnlineBattle(match)
  row.gameObject.name = "Match" .. match.name
  GetComponent(row:Find("Name").gameObject, "Engine.UI.Label").text = match.config .. (not isForPeople and ", bots" or isAlone and ", alone" or "")
  UI.AttachExtraInfo(row, isForPeople and match or nil)
  UI.AddButtonSoundSafe(row)
  if isForPeople then
    UI.EnableReminder(row, true, 0, 6, 6, isAlone and 1 or match.players)
    Pages.OnClick(row.gameObject, function() choose(row) end)
  else
    UI.SetGray(row, true)
    UI.AddFunctionLock(row, "BotsOnly")
  end
end

-- Shows one row for each match. The list's first row is the template for the others.
local function FillList(list, matches, choose)
  local template = list:GetChild(0)
  for _ = 2, #matches do UIHelper.Clone(template) end
  for i, match in ipairs(matches) do FillRow(list:GetChild(i - 1), match, choose) end
  UI.RepositionImmediately(list.gameObject, function() end)
end

local function ShowStart(start)
  if Util.HasKey(shownStart) then return end
  Pages.Open("Tutorial", function(page)
    local tutorial = GetComponent(page.gameObject, "UITutorial")
    MessengerLuaHelper.AddListenerOnce("TutorialEvent", 1, function()
      tutorial:CloseMask()
      Util.SetInt(shownStart, 1)
    end)
    tutorial:ShowMask(start, nil, "Finger", "OnClick", shownStart, "", true, false, false, false, 0, nil)
  end)
end

-- `play` is called with the match that the player starts. `wanted` is the name of the match that is chosen at
-- first. `opened` is called when the page covers the screen.
function Lobby.Open(matches, play, wanted, opened)
  Pages.Open("Lobby", function(page)
    if opened then opened() end
    GetComponent(page:Find("Title").gameObject, "Engine.UI.Label").text = "Where to, " .. Login.GetName() .. "?"
    local chosen
    local function Choose(row)
      if chosen then GetComponent(chosen.gameObject, "Engine.UI.Sprite").color = plain end
      chosen = row
      GetComponent(row.gameObject, "Engine.UI.Sprite").color = chosenColor
    end
    local list = page:Find("Matches/List")
    FillList(list, matches, Choose)
    UI.GetChildrenByNamePrefix(list, "Match", function(row)
      local match = UI.GetExtraInfo(row)
      if match and (not chosen or match.name == wanted) then Choose(row) end
    end)
    local start = page:Find("Start")
    Pages.OnClick(start.gameObject, function()
      local match = UI.GetExtraInfo(chosen)
      Pages.Leave(function() play(match) end)
    end)
    local help -- the help page; false while it loads, nil before
    Pages.OnClick(page:Find("Help").gameObject, function()
      if help then help:SetActive(true) end
      if help ~= nil then return end
      help = false
      HelpPage.Open(function(page) help = page end)
    end)
    Pages.OnClick(page:Find("Map").gameObject, function()
      local match = UI.GetExtraInfo(chosen).name
      Pages.Leave(function()
        WorldMapPage.Open(function(place)
          Pages.Leave(function() Lobby.Open(matches, play, place or match, WorldMapPage.Close) end)
        end)
      end)
    end)
    BackKey.Set(function()
      if not help or not help.activeSelf then return BackKey.AskToQuit() end
      GetComponent(help, "UICloseMask"):Close()
    end)
    ShowStart(start)
    Waits.End("lobby")
    AutoPlayer.Tap(start)
  end)
end

return Lobby
