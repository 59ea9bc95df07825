// Shows the frame rate in `label`; if that isn't set, in the label on the same object.
#pragma once

#include "engine/ui/Label.h"

namespace interface {

class CalcFPS final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<CalcFPS>& type);

  engine::Ref<engine::ui::Label> label;
  float updateInterval = 0.5f;

  void OnCreated() override;
  void OnFrame() override;

 private:
  double lastTime_ = 0;
  int32_t frames_ = 0;
};

}  // namespace interface
