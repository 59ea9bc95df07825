// Components without behaviour that mark their object.
#pragma once

#include "engine/Component.h"

namespace interface {

// Marks a tab, which has another click sound.
class Tab final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<Tab>& type) { type.Base<engine::Component>(); }
};

// Marks an object that fades along with its page.
class UIFadeAnimationTag final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<UIFadeAnimationTag>& type) {
    type.Base<engine::Component>();
    type.Fields<&UIFadeAnimationTag::indecisive>();
  }
  bool indecisive = false;
};

}  // namespace interface
