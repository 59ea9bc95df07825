// What a piece of text leads to when it is clicked.
#pragma once

#include "engine/Component.h"

namespace interface {

class HTMLLink final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<HTMLLink>& type) {
    type.Base<Component>().Properties<&HTMLLink::linkText>();
  }
  std::string linkText;
};

}  // namespace interface
