-- Visible extras of a match: the camera's flight at the beginning, the view of the winner, an arrow to the hill,
-- and grass that bends around the player. They don't affect the simulation. Clients without a view skip them.
local BattleScreen = require "BattleScreen"
local Loading = require "Loading"

local Looks = {}

local pointer -- the arrow that points to the hill; nil between matches

local function IsShown()
  return Launch.Get("screen") ~= ""
end

local function ShowInterface(shown)
  ScriptFramework.LuaHelper.GetGameManager():EnableGUI(shown)
end

-- Scripted cameras call these functions. The program fades to black before it switches cameras; the sample switches
-- without fading. Clients without a view need the functions, too: without them a monster's entrance is over at once,
-- and the first client to end it ends it for all.
local function PrepareCameras(showInterface)
  LuaFunctionHelper.FadeInBlackScreen = function(dark) dark() end
  LuaFunctionHelper.FadeOutBlackScreen = function() end
  LuaFunctionHelper.EnableBattleUIs = showInterface
end

-- Plays an animation of the scene's camera "Flights", at `place` if given, and calls `landed` at its end. If there
-- is no such camera or no view, calls `landed` at once.
local function PlayFlight(name, place, showInterface, landed)
  local camera = IsShown() and RoomStatic.FindSceneObject("Flights", false, false)
  if not camera then return landed() end
  PrepareCameras(showInterface)
  if place then
    camera.transform.position = place
    -- The last flight may have ended anywhere.
    camera.transform:Find("Turn").localPosition = Engine.Vector3(0, 1.5, 0)
  end
  ScriptFramework.LuaHelper.GetComponent(camera, "RoomCamera"):Play(name, landed)
  return camera
end

-- Shows the stage. The player joins the match only after that, so nobody can attack a player who is still watching.
-- A tap ends the flight.
function Looks.ShowEntrance(entered)
  local camera = PlayFlight("Entrance", nil, BattleScreen.SetShown, entered)
  if camera then Loading.ShowStage("Tap to go on", function() camera:SetActive(false) end) end
end

local nearHill = 4

-- Shows an arrow from the player to the hill until the match is over. Near the hill, the arrow is hidden.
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
  PrepareCameras(BattleScreen.SetShown)
  if not IsShown() then return end
  local feet, self = RoomStatic.FindSceneObject("Feet", false, false), RoomStatic.GetSelfPlayer()
  if feet and self then feet.transform:SetParent(self.transform, false) end
  if self then PointToHill(self) end
  -- When a player dies, blur the picture for a moment towards that player.
  MessengerLuaHelper.AddListener("OnPlayerDead", 1, function(_, player)
    GameMainCamera.Instance:MotionBlur(player.transform.position, MotionBlurIntensity.Strong)
  end, Looks)
end

-- Returns a living fighter of the winning side, preferably this device's player.
local function FindWinner(side)
  local self = RoomStatic.GetSelfPlayer()
  local function HasWon(fighter) return CharacterHelper.GetCharacterFaction(fighter) == side and not CharacterHelper.IsDead(fighter) end
  if self and HasWon(self) then return self end
  local all = RoomStatic.GetFightableCharacters()
  for i = 0, all.Length - 1 do
    if HasWon(all[i]) then return all[i] end
  end
end

-- Shows the winner and then calls `over`.
function Looks.End(side, over)
  MessengerLuaHelper.RemoveListenersByReceiver(Looks)
  if pointer then pointer:SetActive(false) end
  pointer = nil
  local winner = side and IsShown() and FindWinner(side)
  if not winner then return over() end
  RoomStatic.OnStageEnded()
  -- Wait a moment: the match may end in the middle of a simulation tick.
  TimeInfoManager.StartTimer(100, 0, function()
    if winner ~= RoomStatic.GetSelfPlayer() then return PlayFlight("Round", winner.transform.position, ShowInterface, over) end
    ShowInterface(false)
    RoomStatic.PlayWinCamera(function()
      ShowInterface(true)
      over()
    end)
  end)
end

return Looks
