// Index and name of an additional collider on a character's model.
#pragma once

#include "battle/fighters/Character.h"

namespace battle {

class CharacterColliderComponent final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<CharacterColliderComponent>& type) {
    using Self = CharacterColliderComponent;
    type.Base<Component>()
        .Fields<&Self::ColliderIndex, &Self::ColliderName>()
        .InertFields<&Self::colliderType>();
  }
  CharacterCollider::Type colliderType = CharacterCollider::Type::Box;
  int32_t ColliderIndex = 0;
  std::string ColliderName;
};

}  // namespace battle
