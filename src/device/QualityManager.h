// Applies the player's quality level to the configured shaders. Also measures the frame rate of battles and
// broadcasts LOW_FPS_DETECTED once when it stays too low.
#pragma once

#include <deque>

#include "engine/Component.h"

namespace device {

class QualityManager final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<QualityManager>& type);
  static inline engine::Ref<QualityManager> Instance;

  // Level of detail of the shaders.
  struct Lod {
    static constexpr int32_t High = 300;
    static constexpr int32_t Med = 200;
    static constexpr int32_t Low = 100;
  };

  bool enabledQualityAutoLow = false;
  int32_t minFPS = 30;
  int32_t detectTimeLength = 10;  // number of samples, one a second
  bool isLowFPSDetected = false;
  std::vector<std::string> shaders;  // names of the shaders to which the level applies

  // Restarts the measurement, so that a low frame rate is reported again.
  void ResetAutoLowDetection();
  void ClearAutoLow();
  void ResetLod() const;

  void OnCreated() override;
  void OnFrame() override { UpdateAutoLow(); }

 private:
  struct Info {
    float time;
    int32_t updateCount;
  };
  bool IsWatching() const;
  void UpdateAutoLow();
  void OnGameQualityChanged();

  // Seconds of play in battles, while the measurement runs.
  float currTime_ = 0;
  float lastTime_ = 0;
  int32_t updateCount_ = 0;
  std::deque<Info> infos_;
};

}  // namespace device
