// What a state machine, its states and its triggers have in common.
#pragma once

#include "engine/SceneObject.h"

namespace battle {

class AIComponent : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<AIComponent>& type);

  // For people: what the designer wrote, else the kind of component.
  std::string GetDisplayName() const { return displayName.empty() ? DefaultDisplayName() : displayName; }
  virtual std::string DefaultDisplayName() const { return std::string(GetType().GetShortName()); }

  std::string displayName;
};

}  // namespace battle
