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
  type.Name("CharacterCollider").Field("colliderType", &Self::colliderType);
  type.Field("collider", &Self::collider).Field("colliderName", &Self::colliderName);
  type.Field("bindPoint", &Self::bindPoint).Field("center", &Self::center).Field("size", &Self::size);
  type.Field("radius", &Self::radius).Field("height", &Self::height).Field("direction", &Self::direction);
}

void CharacterCommand::Describe(engine::TypeBuilder<CharacterCommand>& type) {
  type.Name("CharacterCommand").Field("target", &CharacterCommand::target);
  type.Field("command", &CharacterCommand::command);
}

void Dialogue3DOptions::Describe(engine::TypeBuilder<Dialogue3DOptions>& type) {
  type.Name("Dialogue3DOptions").Field("triggerOnce", &Dialogue3DOptions::triggerOnce);
  type.Field("probability", &Dialogue3DOptions::probability);
}

void OpenDialogueEventArgs::Describe(engine::TypeBuilder<OpenDialogueEventArgs>& type) {
  using Self = OpenDialogueEventArgs;
  type.Name("OpenDialogueEventArgs").Field("go", &Self::go).Field("character", &Self::character);
  type.Field("target", &Self::target).Field("text", &Self::text).Field("textType", &Self::textType);
}

void Character::Describe(engine::TypeBuilder<Character>& type) {
  using Self = Character;
  engine::Registry::Add<CharacterColliderComponent>();
  type.Name("Character").Base<NetObject>();
  type.Field("resilience", &Self::resilience).Field("breakResilienceState", &Self::breakResilienceState);
  type.Field("characterColliders", &Self::characterColliders);
  type.Field("characterDefenceColliders", &Self::characterDefenceColliders);
  type.Field("shadowPrefab", &Self::shadowPrefab).Field("attackRangePrefab", &Self::attackRangePrefab);
  type.Field("skillRangePrefab", &Self::skillRangePrefab).Field("shadowOffset", &Self::shadowOffset);
  type.Field("shadowScale", &Self::shadowScale).Field("enablePlanarShadow", &Self::enablePlanarShadow);
  type.Field("projectileLaunchPoint", &Self::projectileLaunchPoint);
}

void FightableCharacter::Describe(engine::TypeBuilder<FightableCharacter>& type) {
  type.Name("FightableCharacter").Base<Character>();
  type.Field("globalInvicibleStatus", &FightableCharacter::globalInvicibleStatus);
}

}  // namespace battle
