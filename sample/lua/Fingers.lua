-- Stands for the player's fingers: it runs about and hits.
local Fingers = {}

local LFloat, LVector3 = Lockstep.Math.LFloat, Lockstep.Math.LVector3

local function Press(key, state, x, z)
  LockstepManager.Instance:AddInput(key, state, LVector3(LFloat(x), LFloat(0), LFloat(z)), LFloat(0), 0, nil)
end

function Fingers.Play(seed)
  math.randomseed(seed)
  Engine.Routine.Start(function()
    while true do
      local angle = 2 * math.pi * math.random()
      Press(BattleKeyType.Move, BattleKeyState.KeyDown, 0, 1)
      Press(BattleKeyType.ChangeDir, BattleKeyState.KeyNone, math.cos(angle), math.sin(angle))
      coroutine.yield(0.3 + math.random())
      Press(BattleKeyType.Move, BattleKeyState.KeyUp, 0, 1)
      Press(BattleKeyType.Attack, BattleKeyState.KeyDown, 0, 1)
      coroutine.yield(0.2 + 0.5 * math.random())
      Press(BattleKeyType.Attack, BattleKeyState.KeyUp, 0, 1)
    end
  end)
end

return Fingers
