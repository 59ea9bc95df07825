// Deactivates its object some time after it was activated.
#pragma once

#include "engine/Component.h"

namespace interface {

class AutoDeactive final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<AutoDeactive>& type);

  float delay = 1;  // seconds
  void Reset(float newDelay) { delay = remainTime_ = newDelay; }

  void OnEnabled() override { remainTime_ = delay; }
  void OnFixedStep() override;

 private:
  float remainTime_ = 0;
};

}  // namespace interface
