#include "lockstep/states/CustomizedCamera.h"

#include "core/MessengerEvents.h"
#include "core/SimulationClock.h"
#include "core/TimeInfoManager.h"
#include "engine/Instantiate.h"
#include "engine/World.h"
#include "lockstep/loop/BesideMatch.h"
#include "lockstep/loop/Tick.h"

namespace battle {
namespace {

// Ticks (0.8 seconds) in which the main camera glides back, before the AI is unlocked.
constexpr int32_t kBlendTicks = 16;

}  // namespace

struct CustomizedCamera::Lock {
  engine::Ref<engine::Component> owner;
  int32_t run = core::SimulationClock::Run();
  int32_t ticksLeft = -1;  // ticks until the AI is unlocked; -1 while the camera plays
  int64_t timer = 0;

  // Empty if the program has no view.
  engine::Ref<engine::SceneObject> instance;
  std::shared_ptr<void> mainCameraOff;
  std::shared_ptr<void> guiOff;

  void OnTick() {
    if (core::SimulationClock::Run() > run + 1) {
      // The clock has restarted more than once, so the battle that this camera locked is over. One restart is
      // normal: a camera may start before its battle does.
      core::TimeInfoManager::StopLTimer(timer);
    } else if (ticksLeft < 0 ? !owner : --ticksLeft == 0) {
      // Show the interface before the event: its listeners may pause the game until the player touches the
      // interface.
      guiOff.reset();
      core::TimeInfoManager::StopLTimer(timer);
      if (Battle::current) Battle::current->UnlockAllCharactersAI();
      core::Messenger::Broadcast(MessengerEvents::ON_CUSTOMIZED_CAMERA_OVER);
    }
  }
  void Hide() {
    if (instance) engine::Service<engine::World>().Destroy(*instance);
    mainCameraOff.reset();
    guiOff.reset();
  }
};

void CustomizedCamera::Play(const engine::SceneObject& camera, engine::Component& owner) {
  if (lock_ || IsMatchOver() || IsBesideMatch(owner)) return;
  if (Battle::current) Battle::current->LockAllCharactersAI();
  lock_ = std::make_shared<Lock>();
  lock_->owner = &owner;
  lock_->timer = core::TimeInfoManager::StartLTimer(kTick.RawValue(), kTick.RawValue(),
                                                    [lock = lock_] { lock->OnTick(); });
  if (!CameraStage::current) return;
  lock_->instance = &engine::Instantiate(camera);
  lock_->mainCameraOff = CameraStage::current->HoldMainCamera();
  lock_->guiOff = CameraStage::current->HoldGUI();
  std::erase_if(locks_, [](const auto& lock) { return lock.expired(); });
  locks_.push_back(lock_);
}

void CustomizedCamera::Stop() {
  const std::shared_ptr<Lock> lock = std::exchange(lock_, nullptr);
  if (!lock) return;
  lock->ticksLeft = kBlendTicks;
  if (!CameraStage::current || !lock->instance) return lock->Hide();
  const engine::Transform& pose = lock->instance->GetTransform();
  CameraStage::current->RecoverFrom(pose.GetPosition(), pose.GetRotation(), [lock] { lock->guiOff.reset(); });
  engine::Service<engine::World>().Destroy(*lock->instance);
  lock->mainCameraOff.reset();
}

void CustomizedCamera::Abort() {
  if (const auto lock = std::exchange(lock_, nullptr)) lock->Hide();
}

void CustomizedCamera::HideAll() {
  for (const auto& lock : std::exchange(locks_, {})) {
    if (const auto shown = lock.lock()) shown->Hide();
  }
}

}  // namespace battle
