// Runs the actions queued by DispatcherEx twice a frame. A component of the object "GameManager".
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
