// Runs the main-thread queue twice a frame. One of the managers' components.
#pragma once

#include "core/DispatcherEx.h"
#include "engine/Component.h"

namespace core {

class DispatcherComponent final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<DispatcherComponent>& type) {
    type.Name("DispatcherEx").Base<Component>();
  }
  void OnFrame() override { DispatcherEx::Drain(); }
  void OnLateFrame() override { DispatcherEx::Drain(); }
};

}  // namespace core
