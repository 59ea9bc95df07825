-- Plays in place of a person, by touching the sticks: one hand steers all the time, mostly towards opponents and the
-- hill, while the other one attacks, casts skills and changes the weapon. Counts what its taps do in the match. If a
-- person plays, it does nothing.
local Inputs = require "Inputs"
local StickInput = require "StickInput"
local Trouble = require "Trouble"
local Weapons = require "Weapons"

local AutoPlayer = {}

local reach = 5 -- opponents farther away aren't aimed at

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

-- Returns the direction to an opponent in reach, or nothing.
local function Aim(self)
  local opponent = NearestOpponent(self)
  if not opponent then return end
  local x, z, distance = GetDirection(self.transform.position, opponent.transform.position)
  if distance < reach then return x, z end
end

-- Returns the direction in which to run next: a random one, to an opponent in reach, or towards the hill.
local function ChooseDirection(self)
  local angle, choice = 2 * math.pi * math.random(), math.random()
  local x, z
  if choice < 0.3 then x, z = Aim(self) end
  if x then return x, z end
  local hill = choice >= 0.7 and RoomStatic.FindSceneObject("Hill", false, false)
  if not hill then return math.cos(angle), math.sin(angle) end
  return GetDirection(self.transform.position, hill.transform.position)
end

-- If a window is open, a person plays, unless the setting "auto" is given.
function AutoPlayer.HasPerson() return Launch.hasWindow and Launch.Get("auto") == "" end
function AutoPlayer.HasScreen() return Launch.Get("screen") == "1" end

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

-- Runs in changing directions, with short stops.
local function Steer()
  local isRunning = false
  return function(self)
    local x, z = ChooseDirection(self)
    if isRunning and math.random() < 0.3 then
      StickInput.Stand()
      isRunning = false
    elseif isRunning then
      StickInput.Turn(x, z)
    else
      StickInput.Run(x, z)
      isRunning = true
    end
    coroutine.yield(0.05 + (isRunning and 0.6 or 0.2) * math.random())
  end
end

-- What the other hand does. `effect` names the one effect that this should have, for `Taps`.
local actions = {
  {effect = "strike", touch = function() StickInput.Attack(0.05 + 0.1 * math.random()) end},
  {effect = "strike", touch = function(self) StickInput.Attack(0.1, Aim(self)) end},
  {effect = "shot", touch = function(self) StickInput.Attack(0.5 + 2 * math.random(), Aim(self)) end},
  {effect = "skill", touch = function(self)
    local x, z = Aim(self)
    StickInput.Skill(x or 0, z or 1, true)
  end},
  {effect = "weapon", needsTwoWeapons = true, touch = function() Inputs.Send(Inputs.changeWeapon) end},
  -- Several quick taps, a cancelled skill and a call for a shadow aren't counted.
  {touch = function()
    for _ = 1, 3 do
      StickInput.Attack(0.05)
      coroutine.yield(0.05 + 0.1 * math.random())
    end
  end},
  {touch = function() StickInput.Skill(0, 1, false) end},
  {touch = function() Inputs.Send(Inputs.callShadow) end},
}

-- Taps the attack stick and changes the weapon, in any order and less than 0.3 seconds apart.
local strikeAndChange = {effect = "both", touch = function()
  local wait = 0.6 * math.random() - 0.3
  Engine.Routine.Start(function()
    coroutine.yield(math.max(wait, 0))
    Inputs.Send(Inputs.changeWeapon)
  end)
  coroutine.yield(math.max(-wait, 0))
  StickInput.Attack(0.05 + 0.1 * math.random())
  -- Otherwise the change might arrive during the next pair, if a hit or the like ends the count of this one.
  coroutine.yield(1)
end}
local onlyChanges = Launch.Get("changes") ~= ""
local choices = Trouble.IsWanted() and 2 or #actions -- the first two are strikes

-- Waits a little until the fighter can do what the next tap is for, and returns whether the tap is counted.
local function BeginTap(effect)
  for _ = 1, 20 do
    if Taps.Begin(effect) then return true end
    coroutine.yield(0.05)
  end
  return false
end

local function Act(own)
  return function(self)
    local holdsTwo = Weapons.HoldsTwo(CharacterHelper.GetCharacterNetWorkID(self))
    local action = onlyChanges and holdsTwo and strikeAndChange or actions[math.random(choices)]
    if action.needsTwoWeapons and not holdsTwo then return coroutine.yield(0) end
    local isCounted = action.effect and BeginTap(action.effect)
    if turn ~= own then return end
    action.touch(RoomStatic.GetSelfPlayer()) -- the player may have got another body meanwhile
    while isCounted and turn == own and not Taps.IsOver() do coroutine.yield(0.05) end
    coroutine.yield(0.4 * math.random())
  end
end

function AutoPlayer.Play(seed)
  if AutoPlayer.HasPerson() then return end
  math.randomseed(seed)
  AutoPlayer.Stop()
  local own = turn
  for _, hand in ipairs {Steer(), Act(own)} do
    Engine.Routine.Start(function()
      while turn == own do
        local self = RoomStatic.GetSelfPlayer()
        if self then hand(self) else coroutine.yield(0.1) end
      end
    end)
  end
end

return AutoPlayer
