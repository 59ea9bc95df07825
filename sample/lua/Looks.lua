-- What is only there to be seen: the flight that begins a match, the look at its winner, grass that feels the player.
-- None of it reaches the simulation, and clients without a picture leave it out.
local BattleScreen = require "BattleScreen"
local Loading = require "Loading"

local Looks = {}

local pointer -- the arrow to the hill, while it points

local function IsShown()
  return Launch.Get("screen") ~= ""
end

local function ShowInterface(shown)
  ScriptFramework.LuaHelper.GetGameManager():EnableGUI(shown)
end

-- The scene's own camera flies; none does where nobody sees it.
local function Fly(name, place, showInterface, landed)
  local camera = IsShown() and RoomStatic.FindSceneObject("Flights", false, false)
  if not camera then return landed() end
  -- Cameras change places behind a black screen. Here that takes no time.
  LuaFunctionHelper.FadeInBlackScreen = function(dark) dark() end
  LuaFunctionHelper.FadeOutBlackScreen = function() end
  LuaFunctionHelper.EnableBattleUIs = showInterface
  if place then
    camera.transform.position = place
    -- Wherever the last flight was ended.
    camera.transform:Find("Turn").localPosition = Engine.Vector3(0, 1.5, 0)
  end
  ScriptFramework.LuaHelper.GetComponent(camera, "RoomCamera"):Play(name, landed)
  return camera
end

-- Before the player joins, so that nobody fights somebody who is still looking. A tap ends it.
function Looks.Enter(entered)
  local camera = Fly("Entrance", nil, BattleScreen.SetShown, entered)
  if camera then Loading.ShowStage("Tap to go on", function() camera:SetActive(false) end) end
end

local nearHill = 4

-- Until the match is over.
local function PointToHill(self)
  local arrow, hill = RoomStatic.FindSceneObject("ToHill", false, false), RoomStatic.FindSceneObject("Hill", false, false)
  if not arrow or not hill then return end
  local own = arrow
  pointer = own
  Engine.Routine.Start(function()
    while pointer == own do
      local from, to = self.transform.position, hill.transform.position
      local x, z = to.x - from.x, to.z - from.z
      arrow:SetActive(x * x + z * z > nearHill * nearHill)
      arrow.transform.position = from
      arrow.transform.eulerAngles = Engine.Vector3(0, math.deg(math.atan2(x, z)), 0)
      coroutine.yield(0)
    end
  end)
end

function Looks.Begin()
  if not IsShown() then return end
  local feet, self = RoomStatic.FindSceneObject("Feet", false, false), RoomStatic.GetSelfPlayer()
  if feet and self then feet.transform:SetParent(self.transform) end
  if self then PointToHill(self) end
  -- Where somebody falls, the picture rushes for a moment.
  MessengerLuaHelper.AddListener("OnPlayerDead", 1, function(_, player)
    GameMainCamera.Instance:MotionBlur(player.transform.position, MotionBlurIntensity.Strong)
  end, Looks)
end

-- One who lives, at best this device's player: of the dead there is nothing to see.
local function FindWinner(side)
  local self = RoomStatic.GetSelfPlayer()
  local function HasWon(fighter) return CharacterHelper.GetCharacterFaction(fighter) == side and not CharacterHelper.IsDead(fighter) end
  if self and HasWon(self) then return self end
  local all = RoomStatic.GetFightableCharacters()
  for i = 0, all.Length - 1 do
    if HasWon(all[i]) then return all[i] end
  end
end

-- `over` is called when everybody has seen the winner.
function Looks.End(side, over)
  MessengerLuaHelper.RemoveListenersByReceiver(Looks)
  if pointer then pointer:SetActive(false) end
  pointer = nil
  local winner = side and IsShown() and FindWinner(side)
  if not winner then return over() end
  RoomStatic.OnStageEnded()
  -- The match ends in the middle of a tick.
  TimeInfoManager.StartTimer(100, 0, function()
    if winner ~= RoomStatic.GetSelfPlayer() then return Fly("Round", winner.transform.position, ShowInterface, over) end
    ShowInterface(false)
    RoomStatic.PlayWinCamera(function()
      ShowInterface(true)
      over()
    end)
  end)
end

return Looks
