// Components that only tell what their object is.
#pragma once

#include "engine/Component.h"

namespace interface {

// A tab, which has a click sound of its own.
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
