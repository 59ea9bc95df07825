// Steps a character in the lobby and on screens, where no battle does.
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
