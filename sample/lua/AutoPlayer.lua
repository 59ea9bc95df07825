-- Stands for a player: it runs about, mostly back to the hill, and hits whoever is near. On a screen it does so with
-- thumbs on the sticks, unless a person has them.
local Inputs = require "Inputs"
local DirectInput = require "DirectInput"
local StickInput = require "StickInput"

local AutoPlayer = {}

local reach = 5 -- who is farther away isn't worth a stroke

-- The direction from one place to another, and how far that is.
local function Way(from, to)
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
      local _, _, length = Way(self.transform.position, other.transform.position)
      if not least or length < least then nearest, least = other, length end
    end
  end
  return nearest
end

-- Where to run next.
local function Direction(self)
  local angle = 2 * math.pi * math.random()
  if math.random() < 0.4 then return math.cos(angle), math.sin(angle) end
  return Way(self.transform.position, {x = 0, z = 0})
end

-- Where a window is open somebody sits before it.
function AutoPlayer.HasPerson() return Launch.hasWindow and Launch.Get("auto") == "" end
function AutoPlayer.HasScreen() return Launch.Get("screen") == "1" end

-- Now and then, one way or the other.
local function UseSkill(x, z)
  if math.random() < 0.5 then StickInput.Skill(x, z, math.random() < 0.5) end
end

-- What the battle's buttons ask for.
local function AskForMore()
  if math.random() < 0.3 then Inputs.Send(math.random() < 0.5 and Inputs.callShadow or Inputs.changeWeapon) end
end

-- Presses a button that leads on, once there was time to look at its page.
function AutoPlayer.Tap(button)
  if AutoPlayer.HasPerson() then return end
  Engine.Routine.Start(function()
    coroutine.yield(1)
    StickInput.Tap(button)
  end)
end

local turn = 0 -- each match has its own

function AutoPlayer.Rest()
  turn = turn + 1
end

function AutoPlayer.Play(seed)
  if AutoPlayer.HasPerson() then return end
  local hands = AutoPlayer.HasScreen() and StickInput or DirectInput
  math.randomseed(seed)
  AutoPlayer.Rest()
  local own = turn
  Engine.Routine.Start(function()
    while turn == own do
      local self = RoomStatic.GetSelfPlayer()
      local x, z = 0, 1
      if self then x, z = Direction(self) end
      hands.Run(x, z)
      coroutine.yield(0.5 + 0.7 * math.random())
      hands.Stand()
      if turn ~= own then return end
      local opponent = self and NearestOpponent(self)
      local distance
      if opponent then x, z, distance = Way(self.transform.position, opponent.transform.position) end
      if opponent and distance < reach then
        hands.Aim(x, z)
        coroutine.yield(0.2 + 0.4 * math.random())
        hands.Strike(x, z)
        coroutine.yield(0.6)
        if hands == StickInput and turn == own then UseSkill(x, z) end
        AskForMore()
      end
    end
  end)
end

return AutoPlayer
