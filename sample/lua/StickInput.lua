-- What players do on a screen: thumbs on the sticks. The match gets its inputs from these alone.
local StickInput = {}

local far = 90 -- beyond a stick's edge
local left, right, other = 1, 2, 3

local function Stick(name) return UIUtils.FindUIObject("GUI", "Controls/" .. name, false, true).transform end

-- Sticks point as the camera looks.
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

-- Aims a skill for a while and casts it, or takes it back in the stick's middle.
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
