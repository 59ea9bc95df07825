/*
 * Connects an object to its state machine: requests by name become state changes, and finished
 * changes come back as an event with the state's name. The state machine asks `ChangeStateHandler`
 * before most changes, so a request may end in another state or in none. Without a state machine,
 * requests do nothing.
 */
#include "lockstep/objects/NetObject.h"

#include "engine/base/Log.h"

namespace battle {

void NetObject::Describe(engine::TypeBuilder<NetObject>& type) {
  engine::Registry::Add<ClipPlayer>();
  type.Base<GameplayObject>();
}

void NetObject::OnCreated() {
  // Must come first, as it finds the state machine that `fsm()` returns.
  GameplayObject::OnCreated();
  if (!fsm()) return;
  Listen(fsm()->onStateChanged, &NetObject::OnStateChanged);
  InstallStateChangeHandler();
}

void NetObject::OnDespawned(engine::ObjectPool& pool) {
  // Undoes a handler that was set during this life. It precedes the base call, which leaves the
  // current state and may thereby cause further changes.
  InstallStateChangeHandler();
  GameplayObject::OnDespawned(pool);
}

void NetObject::InstallStateChangeHandler() {
  if (fsm()) fsm()->stateChangeHandler = {this, &NetObject::ChangeStateHandler};
}

void NetObject::OnStateChanged(BaseState* newState, BaseState*) {
  if (newState) OnCurrentStateChangedEvent(newState->name);
}

void NetObject::ForceChangeState(BaseState* newState, const InitParam* param) {
  if (fsm()) fsm()->ChangeActiveState(newState, param);
}

// True means that the state exists, not that it was entered: a refused change gives true as well.
bool NetObject::ForceChangeStateByName(std::string_view name, const InitParam* param) {
  BaseState* const state = GetStateByName(name);
  if (state) ForceChangeState(state, param);
  return state != nullptr;
}

bool NetObject::ChangeStateByName(std::string_view name, bool nullable) {
  if (ForceChangeStateByName(name, nullptr)) return true;
  if (!nullable && !isBuilding()) {
    engine::Log::Error("Cannot find state [{0}] on character [{1}].", name, GetSceneObject().GetName());
  }
  return false;
}

void NetObject::SetInitialStateName(std::string_view name, bool forceToInitialState) {
  if (!fsm()) return;
  BaseState* const state = GetStateByName(name);
  // An unknown name sets the initial state to null.
  fsm()->initialState = state;
  if (fsm()->InitStated && forceToInitialState) ChangeActiveState(state);
}

void NetObject::SetInitialAnimation(const BaseState& state) {
  const AIAnimationState* const animation =
      state.animationStates.empty() ? nullptr : state.animationStates.front().Get();
  ClipPlayer* const player = GetComponent<ClipPlayer>();
  // Only the state's first animation counts, and without its clip the player stays as it is.
  if (animation && player && player->HasClip(animation->name)) player->PlayByDefault(animation->name);
}

void NetObject::StartAI() {
  if (!fsm()) return;
  fsm()->SetActive(true);
  // Enters the state now instead of in the next step.
  ChangeActiveState(fsm()->initialState.Get());
}

void NetObject::Dump(engine::JsonObject& json) {
  json.Set("id", networkID());
  GameplayObject::Dump(json);
}

}  // namespace battle
