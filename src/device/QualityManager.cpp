/*
 * Applies the quality setting to the listed shaders and watches for a low frame rate during
 * battles. UpdateAutoLow must run once per frame, since each call counts as one frame; about once
 * a second it stores a sample of time and frame count, and compares the average over the stored
 * samples with `minFPS`. A low rate is broadcast once, and then the watch rests until
 * ResetAutoLowDetection.
 */
#include "device/QualityManager.h"

#include <cmath>

#include "core/GameQuality.h"
#include "core/MessengerEvents.h"
#include "engine/World.h"
#include "engine/scene/rendering/Shader.h"
#include "launcher/BattleServices.h"
#include "launcher/GameStatusManager.h"
#include "launcher/identity/GameSettings.h"

namespace device {

void QualityManager::Describe(engine::TypeBuilder<QualityManager>& type) {
  using Self = QualityManager;
  type.Base<Component>().StaticProperties<&Instance>();
  type.Fields<&Self::enabledQualityAutoLow, &Self::minFPS, &Self::detectTimeLength, &Self::shaders>();
  type.Properties<&Self::enabledQualityAutoLow, &Self::isLowFPSDetected>();
  type.Methods<&Self::ResetAutoLowDetection, &Self::ClearAutoLow, &Self::ResetLod>();
}

void QualityManager::OnCreated() {
  Instance = this;
  ClearAutoLow();
  ResetLod();
  Listen(MessengerEvents::ON_APPLY_QUALITY, &QualityManager::OnGameQualityChanged);
}

void QualityManager::OnGameQualityChanged() {
  // Frames drawn at the old quality must not count for the new one. `isLowFPSDetected` stays set,
  // so a change of quality alone doesn't restart a finished watch.
  ClearAutoLow();
  ResetLod();
}

void QualityManager::ResetAutoLowDetection() {
  isLowFPSDetected = false;
  ClearAutoLow();
}

void QualityManager::ClearAutoLow() {
  if (!enabledQualityAutoLow) return;
  currTime_ = lastTime_ = 0;
  updateCount_ = 0;
  infos_.clear();
}

void QualityManager::ResetLod() const {
  const int32_t quality = launcher::GameSettings::quality;
  // A value other than High or Med falls back to the low level of detail.
  const int32_t lod = quality == core::GameQuality::High  ? Lod::High
                      : quality == core::GameQuality::Med ? Lod::Med
                                                          : Lod::Low;
  for (const std::string& name : shaders) {
    if (auto* const shader = engine::Shader::Find(name)) shader->maximumLOD = lod;
  }
}

bool QualityManager::IsWatching() const {
  return enabledQualityAutoLow && !isLowFPSDetected &&
         launcher::GameSettings::quality != core::GameQuality::Low &&
         !launcher::GameSettings::ignoreLowFPSTip && launcher::GameStatusManager::Instance &&
         launcher::GameStatusManager::Instance->isViewLoaded() && launcher::BattleServices::current &&
         launcher::BattleServices::current->HasRoom();
}

void QualityManager::UpdateAutoLow() {
  // Time and frames both stand still while the watch is paused, so a pause doesn't lower the
  // average.
  if (!IsWatching()) return;
  ++updateCount_;
  currTime_ += engine::Service<engine::World>().GetTime().delta;
  if (currTime_ - lastTime_ < 1) return;
  lastTime_ = currTime_;
  infos_.push_back({currTime_, updateCount_});
  // With a `detectTimeLength` of 5, the sixth sample pushes out the first, and the remaining 5
  // span about 4 seconds. From then on the window moves by one sample each time.
  if (static_cast<int32_t>(infos_.size()) <= detectTimeLength) return;
  infos_.pop_front();
  // A single sample spans no interval, so a rate needs at least two.
  if (infos_.size() < 2) return;
  const float time = infos_.back().time - infos_.front().time;
  if (time <= 0) return;
  const auto frames = static_cast<float>(infos_.back().updateCount - infos_.front().updateCount);
  // Rounding up favours the device: 97 frames in 4 seconds are 24.25, count as 25 and pass a
  // `minFPS` of 25, while 96 frames give 24 and are reported.
  if (std::ceil(frames / time) >= static_cast<float>(minFPS)) return;
  // Set before the broadcast, so listeners already see the new state.
  isLowFPSDetected = true;
  core::Messenger::Broadcast(MessengerEvents::LOW_FPS_DETECTED);
}

}  // namespace device
