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

local function Drag(finger, stick, x, z)
  local right, up = OnScreen(x, z)
  ScreenFingers.Move(finger, stick, right * far, up * far)
end

local function Push(finger, name, x, z)
  local stick = Stick(name)
  ScreenFingers.Press(finger, stick, 0, 0)
  Drag(finger, stick, x, z)
end

function StickInput.Run(x, z) Push(left, "Move", x, z) end
-- Changes the direction of a run, without lifting the finger.
function StickInput.Turn(x, z) Drag(left, Stick("Move"), x, z) end
function StickInput.Stand() ScreenFingers.Lift(left) end

-- Touches the attack stick for some time. Aims if a direction is given.
function StickInput.Attack(seconds, x, z)
  if x then Push(right, "Attack", x, z) else ScreenFingers.Press(right, Stick("Attack"), 0, 0) end
  coroutine.yield(seconds)
  ScreenFingers.Lift(right)
end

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
