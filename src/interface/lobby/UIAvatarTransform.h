// Keeps a character alive where no battle steps it: in the lobby and on screens.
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
