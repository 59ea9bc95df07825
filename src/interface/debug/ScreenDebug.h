// Shows errors logged since its start in its own object's label, the latest at the bottom.
#pragma once

#include "engine/ui/Label.h"

namespace interface {

class ScreenDebug final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<ScreenDebug>& type);
  bool showLog = true;
  bool showWarning = true;

  void OnStarted() override;
  void OnFrame() override;

 private:
  engine::Ref<engine::ui::Label> label_;
  int64_t before_ = 0;      // errors logged before this component started, which aren't shown
  int64_t errorsSeen_ = 0;  // errors logged until the last update
};

}  // namespace interface
