// Components that do nothing themselves: other code looks for the objects that have them.
#pragma once

#include "engine/Component.h"

namespace interface {

// Marks a tab: clicks on tabs have their own sound.
class Tab final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<Tab>& type) { type.Base<engine::Component>(); }
};

// Marks an object that fades in and out together with its page.
class UIFadeAnimationTag final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<UIFadeAnimationTag>& type) {
    type.Base<engine::Component>();
    type.Fields<&UIFadeAnimationTag::indecisive>();
  }
  bool indecisive = false;
};

}  // namespace interface
