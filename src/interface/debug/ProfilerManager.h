// Shows the program's memory use: titles in the label on the same object, values in a second label beside it.
// Without such a label it creates one at the top left of the interface.
#pragma once

#include "engine/ui/Label.h"

namespace interface {

class ProfilerManager final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<ProfilerManager>& type);
  static constexpr int32_t OneMegaBytes = 1'048'576;
  static constexpr int32_t TitleWidth = 240;

  static void LogCurrentMemory();

  void OnFrame() override;
  void OnDestroyed() override;

 private:
  void MakeRows(engine::ui::Label& titles);
  engine::Ref<engine::ui::Label> made_;  // label added by this component; null when the object has a label
  engine::Ref<engine::ui::Label> values_;
  double nextTime_ = 0;
};

}  // namespace interface
