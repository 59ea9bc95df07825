// Base class of state machines, states and triggers.
#pragma once

#include "engine/SceneObject.h"

namespace battle {

class AIComponent : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<AIComponent>& type);

  // For logs and tools: the designer's text, or else the component's type.
  std::string GetDisplayName() const { return displayName.empty() ? DefaultDisplayName() : displayName; }
  virtual std::string DefaultDisplayName() const { return std::string(GetType().GetShortName()); }

  std::string displayName;
};

}  // namespace battle
