-- Moves the player without touching the sticks: sends inputs directly to the match.
local DirectInput = {}

local LFloat, LVector3 = Lockstep.Math.LFloat, Lockstep.Math.LVector3

local function Press(key, state, x, z)
  LockstepManager.Instance:AddInput(key, state, LVector3(LFloat(x), LFloat(0), LFloat(z)), LFloat(0), 0, nil)
end

function DirectInput.Run(x, z)
  Press(BattleKeyType.Move, BattleKeyState.KeyDown, 0, 1)
  Press(BattleKeyType.ChangeDir, BattleKeyState.KeyNone, x, z)
end

function DirectInput.Stand() Press(BattleKeyType.Move, BattleKeyState.KeyUp, 0, 1) end

return DirectInput
