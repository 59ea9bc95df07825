// The stick that moves this device's player.
#pragma once

#include "interface/controls/UIJoystick.h"

namespace interface {

class UIJoystickMove final : public UIJoystick {
 public:
  static void Describe(engine::TypeBuilder<UIJoystickMove>& type);

 protected:
  void Init() override;
  void OnMoveStart() override;
  void OnMove(engine::Vector2 axis) override;
  void OnMoveEnd(engine::Vector2 axis) override;
};

}  // namespace interface
