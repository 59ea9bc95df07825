// Shows new errors of the log in the label on the same object, the latest error at the bottom. Errors logged
// before this component started aren't shown.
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
  int64_t before_ = 0;      // number of errors logged before this component started
  int64_t errorsSeen_ = 0;  // number of errors logged until the label was last updated
};

}  // namespace interface
