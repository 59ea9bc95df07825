// Simulates a character that is shown in the lobby or a panel. In a battle the battle's ticks do this.
#pragma once

#include "engine/Component.h"

namespace interface {

class UIAvatarTransform final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<UIAvatarTransform>& type);
  void OnFixedStep() override;

 private:
  float sinceTick_ = 0;
};

}  // namespace interface
