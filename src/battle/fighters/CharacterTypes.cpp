// What templates and scripts see of characters.
#include "battle/fighters/Character.h"
#include "battle/fighters/CharacterColliderComponent.h"
#include "battle/fighters/FightableCharacter.h"
#include "core/FixedPointFields.h"

namespace battle {

void DescribeType(engine::TypeBuilder<CharacterCollider::Direction>& type) {
  using D = CharacterCollider::Direction;
  type.Name("CharacterCollider.Direction");
  type.Enumerator("XAxis", D::XAxis).Enumerator("YAxis", D::YAxis).Enumerator("ZAxis", D::ZAxis);
}

void DescribeType(engine::TypeBuilder<CharacterCollider::Type>& type) {
  using T = CharacterCollider::Type;
  type.Name("CharacterColliderType").Enumerator("Box", T::Box).Enumerator("Capsule", T::Capsule);
}

void DescribeType(engine::TypeBuilder<CharacterCommand::Target>& type) {
  using T = CharacterCommand::Target;
  type.Name("CharacterCommand.Target");
  type.Enumerator("Subordinates", T::Subordinates).Enumerator("Superior", T::Superior);
}

void DescribeType(engine::TypeBuilder<OpenDialogueEventArgs::TextType>& type) {
  using T = OpenDialogueEventArgs::TextType;
  type.Name("OpenDialogueEventArgs.TextType").Enumerator("DialogueID", T::DialogueID);
  type.Enumerator("PlainText", T::PlainText).Enumerator("RichText", T::RichText);
}

void CharacterCollider::Describe(engine::TypeBuilder<CharacterCollider>& type) {
  using Self = CharacterCollider;
  type.Name("CharacterCollider")
      .Fields<&Self::colliderType, &Self::collider, &Self::colliderName, &Self::bindPoint, &Self::center,
              &Self::size, &Self::radius, &Self::height, &Self::direction>();
}

void CharacterCommand::Describe(engine::TypeBuilder<CharacterCommand>& type) {
  type.Name("CharacterCommand").Fields<&CharacterCommand::target, &CharacterCommand::command>();
}

void Dialogue3DOptions::Describe(engine::TypeBuilder<Dialogue3DOptions>& type) {
  type.Name("Dialogue3DOptions").Fields<&Dialogue3DOptions::triggerOnce, &Dialogue3DOptions::probability>();
}

void OpenDialogueEventArgs::Describe(engine::TypeBuilder<OpenDialogueEventArgs>& type) {
  using Self = OpenDialogueEventArgs;
  type.Name("OpenDialogueEventArgs")
      .Fields<&Self::go, &Self::character, &Self::target, &Self::text, &Self::textType>();
}

void Character::Describe(engine::TypeBuilder<Character>& type) {
  using Self = Character;
  engine::Registry::Add<CharacterColliderComponent>();
  type.Name("Character").Base<NetObject>();
  type.Fields<&Self::resilience, &Self::breakResilienceState, &Self::characterColliders,
              &Self::characterDefenceColliders, &Self::shadowPrefab, &Self::attackRangePrefab,
              &Self::skillRangePrefab, &Self::shadowOffset, &Self::shadowScale, &Self::enablePlanarShadow,
              &Self::projectileLaunchPoint>();
}

void FightableCharacter::Describe(engine::TypeBuilder<FightableCharacter>& type) {
  type.Name("FightableCharacter").Base<Character>();
  type.Fields<&FightableCharacter::globalInvicibleStatus>();
}

}  // namespace battle
