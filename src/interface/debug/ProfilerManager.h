// Shows the program's memory use: titles in its own object's label, values in a second label beside it.
#pragma once

#include "engine/ui/Label.h"

namespace interface {

class ProfilerManager final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<ProfilerManager>& type);
  static constexpr int32_t OneMegaBytes = 1'048'576;
  static constexpr int32_t TitleWidth = 240;

  static void LogCurrentMemory();

  void OnCreated() override;
  void OnFrame() override;

 private:
  engine::Ref<engine::ui::Label> values_;
  double nextTime_ = 0;
};

}  // namespace interface
