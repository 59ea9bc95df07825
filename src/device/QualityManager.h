// Applies the player's quality level to the shaders that a designer chose, and watches the frame rate of
// battles: when it stays too low it says so, once.
#pragma once

#include <deque>

#include "engine/Component.h"

namespace device {

class QualityManager final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<QualityManager>& type);
  static inline engine::Ref<QualityManager> Instance;

  // How much the shaders may draw.
  struct Lod {
    static constexpr int32_t High = 300;
    static constexpr int32_t Med = 200;
    static constexpr int32_t Low = 100;
  };

  bool enabledQualityAutoLow = false;
  int32_t minFPS = 30;
  int32_t detectTimeLength = 10;  // samples, one a second
  bool isLowFPSDetected = false;
  std::vector<std::string> shaders;  // by name

  // Lets it say so again.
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

  // Of the time that is watched.
  float currTime_ = 0;
  float lastTime_ = 0;
  int32_t updateCount_ = 0;
  std::deque<Info> infos_;
};

}  // namespace device
