// The round shadow below a character. Its size follows the character's body.
#pragma once

#include "battle/fighters/ports/CharacterView.h"

namespace battle {

class Shadow final : public CharacterShadow {
 public:
  static void Describe(engine::TypeBuilder<Shadow>& type) { type.Base<CharacterShadow>(); }

  void Setup(Character& owner, engine::Vector3 offset, float baseScale) override;
};

}  // namespace battle
