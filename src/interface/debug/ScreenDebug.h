// Shows the errors that are logged from its start on in the label of its own object, the latest at the
// bottom.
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
  int64_t before_ = 0;  // errors when it started
  int64_t shown_ = 0;   // errors when it last looked
};

}  // namespace interface
