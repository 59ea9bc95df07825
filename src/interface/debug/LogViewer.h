// Shows the latest lines of the log in the label on the same object, the newest line at the bottom.
#pragma once

#include "engine/ui/Label.h"

namespace interface {

class LogViewer final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<LogViewer>& type);
  int32_t lines = 24;

  void OnCreated() override;
  void OnFrame() override;

 private:
  engine::Ref<engine::ui::Label> label_;
  std::string shown_;  // text of the log when the label was last updated
  double nextTime_ = 0;
};

}  // namespace interface
