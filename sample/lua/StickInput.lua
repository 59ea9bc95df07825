-- Controls the player as a person does on a screen, by touching the sticks. The sticks send the inputs to the
-- match.
local StickInput = {}

local far = 90 -- distance from a stick's centre to a point outside the stick
local left, right, other = 1, 2, 3

local function Stick(name) return UIUtils.FindUIObject("GUI", "Controls/" .. name, false, true).transform end

-- Converts a direction in the scene to one on the screen, which depends on where the camera looks.
local function OnScreen(x, z)
  local camera = GameMainCamera.Instance.camera
  if not camera then return x, z end
  local forward = camera.transform.forward
  local length = math.max(math.sqrt(forward.x * forward.x + forward.z * forward.z), 0.01)
  local fx, fz = forward.x / length, forward.z / length
  return x * fz - z * fx, x * fx + z * fz
end

local function Push(finger, name, x, z)
  local stick = Stick(name)
  local right, up = OnScreen(x, z)
  ScreenFingers.Press(finger, stick, 0, 0)
  ScreenFingers.Move(finger, stick, right * far, up * far)
end

function StickInput.Run(x, z) Push(left, "Move", x, z) end
function StickInput.Stand() ScreenFingers.Lift(left) end
function StickInput.Aim(x, z) Push(right, "Attack", x, z) end
function StickInput.Strike() ScreenFingers.Lift(right) end

-- Aims a skill for half a second. Then casts it, or cancels it by moving the stick back to its centre.
function StickInput.Skill(x, z, isCast)
  Push(other, "Skill", x, z)
  coroutine.yield(0.5)
  if not isCast then
    ScreenFingers.Move(other, Stick("Skill"), 2, 0)
    coroutine.yield(0.1)
  end
  ScreenFingers.Lift(other)
end

function StickInput.Tap(widget)
  ScreenFingers.Press(right, widget, 0, 0)
  coroutine.yield(0.1)
  ScreenFingers.Lift(right)
end

return StickInput
