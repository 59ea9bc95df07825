#include "battle/combat/states/EnableState.h"

namespace battle {
namespace {

template <class T>
void Collect(const engine::SceneObject& object, std::vector<engine::Ref<engine::Component>>& parts) {
  for (T* const part : object.GetComponentsInChildren<T>(true)) parts.emplace_back(part);
}

void Switch(std::span<const engine::Ref<engine::Component>> parts, EnableState::EnableMode mode) {
  if (mode == EnableState::EnableMode::NoChange) return;
  for (const auto& part : parts) {
    if (part) part->SetEnabled(mode == EnableState::EnableMode::Enable);
  }
}

}  // namespace

void EnableState::ChangeOption::Apply(Character& character) const {
  if (colliderMode != EnableMode::NoChange) character.EnableCollider(colliderMode == EnableMode::Enable);
  if (rendererMode != EnableMode::NoChange) character.EnableRender(rendererMode == EnableMode::Enable);
}

void EnableState::Bind(const engine::SceneObject& object) {
  if (std::exchange(bound_, true)) return;
  character = object.GetComponent<Character>();
  if (character) return;
  Collect<EngineCollider>(object, colliders);
  Collect<VTColliderProxy>(object, colliders);
  Collect<Renderer>(object, renderers);
}

void EnableState::Apply(const ChangeOption& option) {
  if (character) return option.Apply(*character);
  Switch(colliders, option.colliderMode);
  Switch(renderers, option.rendererMode);
}

void EnableState::Init(AIBehaviors& fsm, const InitParam* param) {
  AnimationBasedState::Init(fsm, param);
  Bind(fsm.GetSceneObject());
  if (changeAtStart) Apply(startOption);
}

void EnableState::StateEnded(AIBehaviors& fsm) {
  if (changeAtEnd) Apply(endOption);
  AnimationBasedState::StateEnded(fsm);
}

void CharacterEnableState::Init(AIBehaviors& fsm, const InitParam* param) {
  CharacterBaseState::Init(fsm, param);
  if (changeAtStart && character) startOption.Apply(*character);
}

void CharacterEnableState::StateEnded(AIBehaviors& fsm) {
  if (changeAtEnd && character) endOption.Apply(*character);
  CharacterBaseState::StateEnded(fsm);
}

// ---- Description

void DescribeType(engine::TypeBuilder<EnableState::EnableMode>& type) {
  using M = EnableState::EnableMode;
  type.Name("EnableState.EnableMode").Enumerator("NoChange", M::NoChange);
  type.Enumerator("Enable", M::Enable).Enumerator("Disable", M::Disable);
}

void EnableState::ChangeOption::Describe(engine::TypeBuilder<ChangeOption>& type) {
  type.Name("EnableState.ChangeOption").Field("colliderMode", &ChangeOption::colliderMode);
  type.Field("rendererMode", &ChangeOption::rendererMode);
}

void EnableState::Describe(engine::TypeBuilder<EnableState>& type) {
  type.Name("EnableState").Base<AnimationBasedState>();
  type.Field("changeAtStart", &EnableState::changeAtStart).Field("startOption", &EnableState::startOption);
  type.Field("changeAtEnd", &EnableState::changeAtEnd).Field("endOption", &EnableState::endOption);
}

void CharacterEnableState::Describe(engine::TypeBuilder<CharacterEnableState>& type) {
  using Self = CharacterEnableState;
  type.Name("CharacterEnableState").Base<CharacterBaseState>();
  type.Field("changeAtStart", &Self::changeAtStart).Field("startOption", &Self::startOption);
  type.Field("changeAtEnd", &Self::changeAtEnd).Field("endOption", &Self::endOption);
}

}  // namespace battle
