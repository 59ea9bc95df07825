// Sets the opacity of its object's panel when a chosen event happens, such as the object being shown.
#pragma once

#include "engine/ui/Panel.h"

namespace interface {

class ResetPanelAlpha final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<ResetPanelAlpha>& type);
  enum class ResetMode : int32_t { ResetOnCreated, ResetOnShown, ResetOnStart };

  ResetMode mode = ResetMode::ResetOnShown;
  float alpha = 1;

  void OnCreated() override { ResetIf(ResetMode::ResetOnCreated); }
  void OnEnabled() override { ResetIf(ResetMode::ResetOnShown); }
  void OnStarted() override { ResetIf(ResetMode::ResetOnStart); }

 private:
  void ResetIf(ResetMode moment);
};

}  // namespace interface
