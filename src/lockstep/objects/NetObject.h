// A simulated object with an id that the server and all clients know. Changes its state by name; derived
// classes may redirect or refuse a change.
#pragma once

#include "lockstep/objects/GameplayObject.h"

namespace battle {

class NetObject : public GameplayObject {
 public:
  static void Describe(engine::TypeBuilder<NetObject>& type);

  // Raised with the new state's name.
  engine::Event<const std::string&> OnCurrentStateChangedEvent;

  int32_t networkID() const { return networkID_; }
  void networkID(int32_t id) { networkID_ = id; }
  engine::Transform& cachedTransform() const { return GetTransform(); }
  // True while states are still being added, so that a missing one is no error.
  virtual bool isBuilding() const { return false; }

  // Null or empty without a state.
  BaseState* GetCurrentState() const { return fsm() ? fsm()->GetCurrentState() : nullptr; }
  std::string GetCurrentStateName() const { return NameOf(GetCurrentState()); }
  std::string GetPreviousStateName() const { return NameOf(fsm() ? fsm()->GetPreviousState() : nullptr); }
  BaseState* GetStateByName(std::string_view name) const {
    return fsm() ? fsm()->GetStateByName(name) : nullptr;
  }

  void ChangeActiveState(BaseState* state) { ForceChangeState(state, nullptr); }
  void ForceChangeState(BaseState* newState, const InitParam* param);
  // False without such a state; logs an error too, unless `nullable` or `isBuilding()`.
  bool ChangeStateByName(std::string_view name, bool nullable = false);
  bool ForceChangeStateByName(std::string_view name, const InitParam* param);
  // Enters the state at once only if the state machine runs already and `forceToInitialState` is set.
  void SetInitialStateName(std::string_view name, bool forceToInitialState);
  void SetInitialAnimation(const BaseState& state);
  void StartAI();

  void OnCreated() override;
  void OnDespawned(engine::ObjectPool& pool) override;
  void Dump(engine::JsonObject& json) override;

 protected:
  // Returns the state to enter instead, null to refuse the change, or nullopt to allow it.
  virtual std::optional<BaseState*> ChangeStateHandler(BaseState* /*curState*/, BaseState& /*newState*/) {
    return std::nullopt;
  }
  virtual void OnStateChanged(BaseState* newState, BaseState* previousState);
  // Replaces the state machine's handler with `ChangeStateHandler`.
  void InstallStateChangeHandler();

 private:
  static std::string NameOf(const BaseState* state) { return state ? state->name : std::string(); }

  int32_t networkID_ = 0;
};

}  // namespace battle
