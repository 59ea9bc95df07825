// Holds the target of a link in an HTML text. Belongs to the object that the player can click.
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
