-- Controls the player without a screen. `Run`, `Stand`, `Aim` and `Strike` do the same as in StickInput.lua, but send
-- inputs directly to the match.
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
function DirectInput.Aim(x, z) Press(BattleKeyType.Attack, BattleKeyState.KeyDown, x, z) end
function DirectInput.Strike(x, z) Press(BattleKeyType.Attack, BattleKeyState.KeyUp, x, z) end

return DirectInput
