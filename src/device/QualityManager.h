// Sets the shaders to the graphics quality that the player has chosen. Also measures the frame rate in
// battles, and sends the message LOW_FPS_DETECTED once when it stays too low.
#pragma once

#include <deque>

#include "engine/Component.h"

namespace device {

class QualityManager final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<QualityManager>& type);
  static inline engine::Ref<QualityManager> Instance;

  // Level of detail that the shaders get for each quality.
  struct Lod {
    static constexpr int32_t High = 300;
    static constexpr int32_t Med = 200;
    static constexpr int32_t Low = 100;
  };

  bool enabledQualityAutoLow = false;
  int32_t minFPS = 30;
  int32_t detectTimeLength = 10;  // the frame rate is measured over this many seconds
  bool isLowFPSDetected = false;
  std::vector<std::string> shaders;  // names of the shaders whose level of detail is set

  // Starts to measure again. A low frame rate is then reported once more.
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

  // Measured time in seconds, and its value when the last sample was taken. Only time in battles counts.
  float currTime_ = 0;
  float lastTime_ = 0;
  int32_t updateCount_ = 0;
  std::deque<Info> infos_;
};

}  // namespace device
