// The members of character types that templates and scripts can access.
#include "battle/fighters/Character.h"
#include "battle/fighters/CharacterColliderComponent.h"
#include "core/FixedPointFields.h"

namespace battle {

// The registered name differs from the C++ one, as the nested enum is just called `Type` there.
void DescribeType(engine::TypeBuilder<CharacterCollider::Type>& type) {
  type.Name("CharacterColliderType");
}

// The members are template arguments, so renaming one without changing this list fails to compile.
// A new member stays unregistered until it is added here.
void CharacterCollider::Describe(engine::TypeBuilder<CharacterCollider>& type) {
  using Self = CharacterCollider;
  type.Copied()
      .Fields<&Self::colliderType, &Self::collider, &Self::colliderName, &Self::bindPoint, &Self::center,
              &Self::size, &Self::radius, &Self::height, &Self::direction>();
}

void CharacterCommand::Describe(engine::TypeBuilder<CharacterCommand>& type) {
  type.Fields<&CharacterCommand::target, &CharacterCommand::command>();
}

void Dialogue3DOptions::Describe(engine::TypeBuilder<Dialogue3DOptions>& type) {
  type.Fields<&Dialogue3DOptions::triggerOnce, &Dialogue3DOptions::probability>();
}

void OpenDialogueEventArgs::Describe(engine::TypeBuilder<OpenDialogueEventArgs>& type) {
  using Self = OpenDialogueEventArgs;
  // Marked `Copied` like CharacterCollider, which CharacterCommand and Dialogue3DOptions are not.
  type.Copied().Fields<&Self::go, &Self::character, &Self::target, &Self::text, &Self::textType>();
}

}  // namespace battle
