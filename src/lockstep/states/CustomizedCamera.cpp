#include "lockstep/states/CustomizedCamera.h"

#include "core/MessengerEvents.h"
#include "core/SimulationClock.h"
#include "core/TimeInfoManager.h"
#include "engine/Instantiate.h"
#include "engine/World.h"
#include "lockstep/loop/Battle.h"
#include "lockstep/loop/Tick.h"

namespace battle {
namespace {

// 0.8 seconds, while the main camera glides back.
constexpr int32_t kBlendTicks = 16;

}  // namespace

struct CustomizedCamera::Lock {
  engine::Ref<engine::Component> owner;
  int32_t run = core::SimulationClock::Run();
  int32_t ticksLeft = -1;  // ticks until the AI is unlocked; -1 while the camera plays
  int64_t timer = 0;

  void OnTick() {
    if (core::SimulationClock::Run() > run + 1) {
      // The locked battle is over. One restart of the clock is allowed: a camera may start before its battle
      // does.
      core::TimeInfoManager::StopLTimer(timer);
    } else if (ticksLeft < 0 ? !owner : --ticksLeft == 0) {
      core::TimeInfoManager::StopLTimer(timer);
      if (Battle::current) Battle::current->UnlockAllCharactersAI();
      core::Messenger::Broadcast(MessengerEvents::ON_CUSTOMIZED_CAMERA_OVER);
    }
  }
};

void CustomizedCamera::Play(const engine::SceneObject& camera, engine::Component& owner) {
  if (lock_) return;
  if (Battle::current) Battle::current->LockAllCharactersAI();
  lock_ = std::make_shared<Lock>();
  lock_->owner = &owner;
  lock_->timer = core::TimeInfoManager::StartLTimer(kTick.RawValue(), kTick.RawValue(),
                                                    [lock = lock_] { lock->OnTick(); });
  if (!CameraStage::current) return;
  instance_ = &engine::Instantiate(camera);
  CameraStage::current->EnableMainCamera(false);
  CameraStage::current->EnableGUI(false);
}

void CustomizedCamera::Stop() {
  if (!lock_) return;
  std::exchange(lock_, nullptr)->ticksLeft = kBlendTicks;
  if (!CameraStage::current) return;
  if (instance_) {
    const engine::Transform& pose = instance_->GetTransform();
    CameraStage::current->RecoverFrom(pose.GetPosition(), pose.GetRotation(), [] {
      if (CameraStage::current) CameraStage::current->EnableGUI(true);
    });
    engine::World::Get().Destroy(*instance_);
  } else {
    CameraStage::current->EnableGUI(true);
  }
  CameraStage::current->EnableMainCamera(true);
}

void CustomizedCamera::Abort() {
  if (!std::exchange(lock_, nullptr)) return;
  if (instance_) engine::World::Get().Destroy(*instance_);
  if (!CameraStage::current) return;
  CameraStage::current->EnableMainCamera(true);
  CameraStage::current->EnableGUI(true);
}

}  // namespace battle
