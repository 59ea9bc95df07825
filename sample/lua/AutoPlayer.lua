-- Plays in place of a person: runs around, mostly towards the hill, and attacks opponents that are near. With a
-- screen, it touches the sticks; otherwise it sends inputs directly. If a person plays, it does nothing.
local Inputs = require "Inputs"
local DirectInput = require "DirectInput"
local StickInput = require "StickInput"

local AutoPlayer = {}

local reach = 5 -- opponents farther away aren't attacked

-- Returns the direction from one position to another as x and z, and the distance between them.
local function GetDirection(from, to)
  local x, z = to.x - from.x, to.z - from.z
  local length = math.max(math.sqrt(x * x + z * z), 0.01)
  return x / length, z / length, length
end

local function NearestOpponent(self)
  local nearest, least
  local all = RoomStatic.GetFightableCharacters()
  for i = 0, all.Length - 1 do
    local other = all[i]
    local isOpponent = CharacterHelper.GetCharacterFaction(other) ~= CharacterHelper.GetCharacterFaction(self)
    if isOpponent and not CharacterHelper.IsDead(other) then
      local _, _, length = GetDirection(self.transform.position, other.transform.position)
      if not least or length < least then nearest, least = other, length end
    end
  end
  return nearest
end

-- Returns the direction in which to run next: a random one, or towards the hill at (0, 0).
local function ChooseDirection(self)
  local angle = 2 * math.pi * math.random()
  if math.random() < 0.4 then return math.cos(angle), math.sin(angle) end
  return GetDirection(self.transform.position, {x = 0, z = 0})
end

-- If a window is open, a person plays, unless the setting "auto" is given.
function AutoPlayer.HasPerson() return Launch.hasWindow and Launch.Get("auto") == "" end
function AutoPlayer.HasScreen() return Launch.Get("screen") == "1" end

-- Does nothing half of the times. Otherwise aims the skill, and then casts or cancels it.
local function UseSkill(x, z)
  if math.random() < 0.5 then StickInput.Skill(x, z, math.random() < 0.5) end
end

-- Now and then does what the battle's buttons do: calls a shadow or changes the weapon.
local function UseButtons()
  if math.random() < 0.3 then Inputs.Send(math.random() < 0.5 and Inputs.callShadow or Inputs.changeWeapon) end
end

-- Presses a button that leads to the next page. Waits a second before, so that the present page can be seen.
function AutoPlayer.Tap(button)
  if AutoPlayer.HasPerson() then return end
  Engine.Routine.Start(function()
    coroutine.yield(1)
    StickInput.Tap(button)
  end)
end

local turn = 0 -- changes whenever a running `Play` must end

function AutoPlayer.Stop()
  turn = turn + 1
end

function AutoPlayer.Play(seed)
  if AutoPlayer.HasPerson() then return end
  local hands = AutoPlayer.HasScreen() and StickInput or DirectInput
  math.randomseed(seed)
  AutoPlayer.Stop()
  local own = turn
  Engine.Routine.Start(function()
    while turn == own do
      local self = RoomStatic.GetSelfPlayer()
      local x, z = 0, 1
      if self then x, z = ChooseDirection(self) end
      hands.Run(x, z)
      coroutine.yield(0.5 + 0.7 * math.random())
      hands.Stand()
      if turn ~= own then return end
      local opponent = self and NearestOpponent(self)
      local distance
      if opponent then x, z, distance = GetDirection(self.transform.position, opponent.transform.position) end
      if opponent and distance < reach then
        hands.Aim(x, z)
        coroutine.yield(0.2 + 0.4 * math.random())
        hands.Strike(x, z)
        coroutine.yield(0.6)
        if hands == StickInput and turn == own then UseSkill(x, z) end
        UseButtons()
      end
    end
  end)
end

return AutoPlayer
