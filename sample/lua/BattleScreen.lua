-- The display of a match. The program itself shows bars and numbers over fighters. This file adds what the rules of
-- the meadow need: how long each side has held the hill, the player's opponent, and the result.
local BackKey = require "BackKey"
local BattleTables = require "BattleTables"
local FailingScreen = require "FailingScreen"
local AutoPlayer = require "AutoPlayer"
local Inputs = require "Inputs"
local Pages = require "Pages"

local BattleScreen = {}

local secondsToForgetTarget = 4

local sides = {"[59F273]Your side[-]", "[FF4D38]The others[-]"} -- in the colours of the rings under the fighters
local screen, target, targetID, targetTimer

local function Part(object, path, type)
  return ScriptFramework.LuaHelper.GetComponent(object.transform:Find(path).gameObject, type)
end

local function Show(object, path, text)
  Part(object, path, "Engine.UI.Label").text = text
end

-- Returns 1 for the side of this device's player, 2 for the other side.
local function RelativeSide(side)
  local self = RoomStatic.GetSelfPlayer()
  return self and side == CharacterHelper.GetCharacterFaction(self) and 1 or 2
end

local function Load(name, opened)
  VTPackSystem.ResourceManager.Instance:LoadUI(name, function(loaded)
    loaded.transform:SetParent(UIUtils.FindRootUI("GUI", false, false).transform, false)
    opened(loaded)
  end)
end

-- ---- The hill

local function ShowScore(_, held1, held2, toWin)
  if not screen then return end
  local held = {0, 0}
  held[RelativeSide(1)], held[RelativeSide(2)] = held1, held2
  for view, name in ipairs({"Ours", "Theirs"}) do
    Part(screen, "Score/" .. name .. "/Bar", "Engine.UI.ProgressBar").value = held[view] / toWin
    Show(screen, "Score/" .. name .. "/Seconds", math.floor(held[view]) .. " s")
  end
  local leader = held[1] == held[2] and "even" or held[1] > held[2] and "[59F273]we lead[-]" or "[FF4D38]they lead[-]"
  Show(screen, "Score/Leader", leader)
end

local function ShowHolder(_, side, isContested)
  if not screen then return end
  local message = screen.transform:Find("Message").gameObject
  message:SetActive(side ~= 0)
  if side == 0 then return end -- nobody is there any more
  local holder = RelativeSide(side)
  local text = isContested and "The hill is fought for" or sides[holder] .. (holder == 1 and " holds" or " hold") .. " the hill"
  Part(screen, "Message", "RollingMessage"):Play(text, function() message:SetActive(false) end)
end

-- ---- The player's opponent

-- The panel calls these functions when it shows another fighter.
local targetPanel = {}
function targetPanel:OnSetPlayer(player) Show(target, "Name", player.name) end
function targetPanel:OnSetPuppet() Show(target, "Name", "Shadow") end
function targetPanel:OnSetMonster(monsterID) Show(target, "Name", BattleTables.monsterNames[monsterID] or "") end

local function FollowTarget(_, attacker, hurt)
  local self = RoomStatic.GetSelfPlayer()
  if not target or not self or not attacker or not hurt then return end
  if CharacterHelper.GetCharacterNetWorkID(attacker) ~= CharacterHelper.GetCharacterNetWorkID(self) then return end
  if targetTimer then TimeInfoManager.StopTimer(targetTimer) end
  targetTimer = TimeInfoManager.StartTimer(secondsToForgetTarget * 1000, 0, function()
    targetID, targetTimer = nil, nil
    if target then target:SetActive(false) end
  end)
  local id = CharacterHelper.GetCharacterNetWorkID(hurt)
  if id == targetID then return end
  targetID = id
  target:SetActive(true)
  Part(screen, "Target", "CharacterInfoUIHandler"):SetCharacter(hurt)
end

-- ---- The player's death and return

local function ShowDead(player, isDead)
  local note = screen and RoomStatic.IsSelfPlayer(player) and screen.transform:Find("Fallen")
  if note then note.gameObject:SetActive(isDead) end
end

local function OnPlayerDied(_, player) ShowDead(player, true) end
local function OnPlayerReturned(_, playerID) ShowDead(playerID, false) end

-- ---- The player's own panel and buttons

local function ShowSelf()
  local self = RoomStatic.GetSelfPlayer()
  if self and screen and screen.transform:Find("Own") then Part(screen, "Own", "CharacterInfoUIHandler"):SetCharacter(self) end
end

local function ShowButton(name, playerID, shown)
  local button = screen and RoomStatic.IsSelfPlayer(playerID) and screen.transform:Find("Buttons/" .. name)
  if button then button.gameObject:SetActive(shown) end
end

-- The button for changing weapons is only visible while the player has two.
local function ShowWeapons(_, playerID, hasBoth) ShowButton("ChangeWeapon", playerID, hasBoth) end
local function ShowShadow(_, playerID, isReady) ShowButton("Shadow", playerID, isReady) end

-- Each button sends an input event to the match.
local function ListenToButtons()
  for name, input in pairs({ChangeWeapon = Inputs.changeWeapon, Shadow = Inputs.callShadow}) do
    local button = screen.transform:Find("Buttons/" .. name).gameObject
    Engine.UI.EventListener.Get(button).onClick = function() Inputs.Send(input) end
  end
end

-- ---- Opening and closing

local hasStarted

-- Call it before the first player joins. Tests set `kind`: "poor" is a display without most of its parts, "failing"
-- one whose scripts fail, "none" no display.
function BattleScreen.Open(kind)
  if kind == "none" then return end
  if kind == "failing" then FailingScreen.Open() end
  Load(kind == "poor" and "PoorHUD" or "BattleHUD", function(loaded)
    screen = loaded
    if kind == "poor" then return end
    ShowScore(nil, 0, 0, 1)
    target = loaded.transform:Find("Target").gameObject
    local panel = Part(screen, "Target", "CharacterInfoUIHandler")
    panel.disableColorEffect = true
    panel:SetLuaHandler(targetPanel)
    ListenToButtons()
    ShowSelf()
    -- The display's own parts have missed this message.
    if hasStarted then MessengerLuaHelper.Broadcast("OnBattleStart") end
  end)
  MessengerLuaHelper.AddListener("OnMeadowScore", 3, ShowScore, BattleScreen)
  MessengerLuaHelper.AddListener("OnPlayerCaptureCenter", 2, ShowHolder, BattleScreen)
  MessengerLuaHelper.AddListener("OnCharacterDamaged", 3, FollowTarget, BattleScreen)
  MessengerLuaHelper.AddListener("OnWeaponsHeld", 2, ShowWeapons, BattleScreen)
  MessengerLuaHelper.AddListener("OnShadowReady", 2, ShowShadow, BattleScreen)
  MessengerLuaHelper.AddListener("OnPlayerDead", 1, OnPlayerDied, BattleScreen)
  MessengerLuaHelper.AddListener("OnPlayerRelive", 1, OnPlayerReturned, BattleScreen)
end

-- Call it when all players have joined.
function BattleScreen.Start()
  hasStarted = true
  -- The stage's nodes may wait for the first message. The program ignores touches until the second one.
  MessengerLuaHelper.Broadcast("LoadingCompleted")
  MessengerLuaHelper.Broadcast("OnBattleStart")
  ShowSelf()
end

local function ShowSticks(shown)
  local controls = UIUtils.FindUIObject("GUI", "Controls", false, false)
  if controls then controls:SetActive(shown) end
end

-- Hides the display while a scripted camera runs. The program itself shows the sticks when the match starts.
function BattleScreen.SetShown(shown)
  if not screen then return end
  screen:SetActive(shown)
  if hasStarted then ShowSticks(shown) end
end

function BattleScreen.Close()
  -- Otherwise the sticks would be visible again after the view of the winner, until the result opens.
  ShowSticks(false)
  FailingScreen.Close()
  MessengerLuaHelper.RemoveListenersByReceiver(BattleScreen)
  if targetTimer then TimeInfoManager.StopTimer(targetTimer) end
  if screen then VTPackSystem.ResourceManager.Instance:Unload(screen, true) end
  screen, target, targetID, targetTimer, hasStarted = nil, nil, nil, nil, nil
end

-- Returns the title and the text of the result page.
local function DescribeResult(result)
  if result.isLost then return "You have lost", "" end
  local title = "A draw"
  if result.winner then title = RelativeSide(result.winner) == 1 and "You have won!" or "You have lost" end
  return title, ("%s held the hill for %d seconds.\n%s held it for %d.\nWho stands in its ring alone holds it."):format(
    sides[1], result.held[RelativeSide(1)], sides[2], result.held[RelativeSide(2)])
end

-- Shows the result of a match: who held the hill for how long, or only `isLost`. `back` is called when the player
-- leaves the page; it opens the next one.
function BattleScreen.ShowResult(result, isLast, back)
  Pages.Open("ResultPage", function(page)
    local title, text = DescribeResult(result)
    Show(page, "Title", title)
    Show(page, "Text", text)
    Part(page, "Back", "UIEffect").isFlow = true
    local button = page:Find("Back")
    local function Leave() Pages.Leave(back) end
    Pages.OnClick(button.gameObject, Leave)
    BackKey.Set(Leave)
    if not isLast then AutoPlayer.Tap(button) end
  end)
end

return BattleScreen
