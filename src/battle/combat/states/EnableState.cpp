/*
 * Turns colliders and renderers on or off when a state starts and ends, following the options set
 * on that state. `EnableState` looks its object up once: if a `Character` is there, options go
 * through it, otherwise the collected components are switched directly. `CharacterEnableState`
 * shares the option type but takes the character from its base class. In both, the base is
 * initialized first and ended last.
 */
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
    // The references are kept between runs of the state, so one may have become null since it was
    // collected.
    if (part) part->SetEnabled(mode == EnableState::EnableMode::Enable);
  }
}

}  // namespace

void EnableState::ChangeOption::Describe(engine::TypeBuilder<ChangeOption>& type) {
  type.Fields<&ChangeOption::colliderMode, &ChangeOption::rendererMode>();
}

void EnableState::Describe(engine::TypeBuilder<EnableState>& type) {
  using Self = EnableState;
  type.Base<AnimationBasedState>();
  type.Fields<&Self::changeAtStart, &Self::startOption, &Self::changeAtEnd, &Self::endOption>();
}

void CharacterEnableState::Describe(engine::TypeBuilder<CharacterEnableState>& type) {
  using Self = CharacterEnableState;
  type.Base<CharacterBaseState>();
  type.Fields<&Self::changeAtStart, &Self::startOption, &Self::changeAtEnd, &Self::endOption>();
}

void EnableState::ChangeOption::Apply(Character& character) const {
  if (colliderMode != EnableMode::NoChange) {
    // The agent forgets the body before the collider changes. An option that changes only the
    // renderer leaves the agent alone.
    if (character.moveAgent()) character.moveAgent()->ForgetBody();
    character.EnableCollider(colliderMode == EnableMode::Enable);
  }
  if (rendererMode != EnableMode::NoChange) character.EnableRender(rendererMode == EnableMode::Enable);
}

void EnableState::Bind(const engine::SceneObject& object) {
  // The flag is set on the first call whatever is found, so a later `Init` reuses the result, and
  // components added to the object afterwards are not switched.
  if (std::exchange(bound_, true)) return;
  character_ = object.GetComponent<Character>();
  // With a character the lists stay empty, as `Apply` never reaches them.
  if (character_) return;
  Collect<EngineCollider>(object, colliders_);
  Collect<VTColliderProxy>(object, colliders_);
  Collect<Renderer>(object, renderers_);
}

void EnableState::Apply(const ChangeOption& option) {
  if (character_) return option.Apply(*character_);
  Switch(colliders_, option.colliderMode);
  Switch(renderers_, option.rendererMode);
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

}  // namespace battle
