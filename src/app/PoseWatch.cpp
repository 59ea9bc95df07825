#include "app/PoseWatch.h"

#include <algorithm>
#include <array>
#include <set>

#include "collision/VTTransform.h"
#include "engine/PoseWatch.h"
#include "engine/base/CallStack.h"
#include "engine/base/Log.h"
#include "lockstep/loop/LockstepManager.h"

namespace app {
namespace {

// Names in the call stack of code that only displays something: widgets, scripts, effects, sounds, camera.
constexpr const char* kShowing[] = {
    "interface::",          "engine::script::",     "battle::BattleLooks::",    "battle::BattleSounds::",
    "battle::FXManager::",  "battle::Player::Walk", "battle::GameMainCamera::", "battle::CameraPositioner::",
    "battle::RoomWinCamera"};

void OnPoseRead(const engine::Transform& read) {
  const auto* const loop = battle::LockstepManager::Instance.Get();
  const engine::SceneObject& object = read.GetSceneObject();
  if (!loop || !loop->IsInTick() || !object.GetComponentInParent<Lockstep::Collision::VTTransform>(true))
    return;
  // Resolving names is slow, so each call path is checked only once.
  static std::set<std::array<void*, 24>> known;
  std::array<void*, 24> callers{};
  engine::CaptureCallers(callers);
  if (!known.insert(callers).second) return;
  const std::string stack = engine::CallStack(2);
  if (std::ranges::any_of(kShowing, [&](const char* one) { return stack.find(one) != stack.npos; })) return;
  engine::Log::Error("A tick read where [{0}] is shown, not where it is simulated:\n{1}", object.GetName(),
                     stack);
}

}  // namespace

void WatchPoses() {
  engine::onPoseRead = &OnPoseRead;
}

}  // namespace app
