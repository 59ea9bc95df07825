-- Stands for the player's fingers: it runs about, mostly back to the hill, and hits whoever is near.
local Fingers = {}

local reach = 5 -- who is farther away isn't worth a stroke

local LFloat, LVector3 = Lockstep.Math.LFloat, Lockstep.Math.LVector3

local function Press(key, state, x, z)
  LockstepManager.Instance:AddInput(key, state, LVector3(LFloat(x), LFloat(0), LFloat(z)), LFloat(0), 0, nil)
end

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

local isPlaying = false

function Fingers.Rest()
  isPlaying = false
end

function Fingers.Play(seed)
  math.randomseed(seed)
  isPlaying = true
  Engine.Routine.Start(function()
    while isPlaying do
      local self = RoomStatic.GetSelfPlayer()
      local x, z = 0, 1
      if self then x, z = Direction(self) end
      Press(BattleKeyType.Move, BattleKeyState.KeyDown, 0, 1)
      Press(BattleKeyType.ChangeDir, BattleKeyState.KeyNone, x, z)
      coroutine.yield(0.5 + 0.7 * math.random())
      Press(BattleKeyType.Move, BattleKeyState.KeyUp, 0, 1)
      local opponent = self and NearestOpponent(self)
      local distance
      if opponent then x, z, distance = Way(self.transform.position, opponent.transform.position) end
      if opponent and distance < reach then
        Press(BattleKeyType.Attack, BattleKeyState.KeyDown, x, z)
        coroutine.yield(0.2 + 0.4 * math.random())
        Press(BattleKeyType.Attack, BattleKeyState.KeyUp, x, z)
        coroutine.yield(0.6)
      end
    end
  end)
end

return Fingers
