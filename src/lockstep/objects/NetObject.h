// A simulated object that the server and all clients know by an id. Other code and scripts change its state
// by name here; derived classes may replace or refuse a change.
#pragma once

#include "lockstep/objects/GameplayObject.h"

namespace battle {

class NetObject : public GameplayObject {
 public:
  static void Describe(engine::TypeBuilder<NetObject>& type);

  // Gets the new state's name.
  engine::Event<const std::string&> OnCurrentStateChangedEvent;

  int32_t networkID() const { return networkID_; }
  void networkID(int32_t id) { networkID_ = id; }
  // Its states are still being put together, so that one may be missing yet.
  virtual bool isBuilding() const { return false; }

  // Null or empty when there is none.
  BaseState* GetCurrentState() const { return fsm() ? fsm()->GetCurrentState() : nullptr; }
  std::string GetCurrentStateName() const { return NameOf(GetCurrentState()); }
  std::string GetPreviousStateName() const { return NameOf(fsm() ? fsm()->GetPreviousState() : nullptr); }
  BaseState* GetStateByName(std::string_view name) const {
    return fsm() ? fsm()->GetStateByName(name) : nullptr;
  }

  void ChangeActiveState(BaseState* state) { ForceChangeState(state, nullptr); }
  void ForceChangeState(BaseState* newState, const InitParam* param);
  // False when there is no such state; an error too, unless `nullable` or building.
  bool ChangeStateByName(std::string_view name, bool nullable = false);
  bool ForceChangeStateByName(std::string_view name, const InitParam* param);
  // Enters the state at once only when the machine runs already and `forceToInitialState`.
  void SetInitialStateName(std::string_view name, bool forceToInitialState);
  void SetInitialAnimation(const BaseState& state);
  void StartAI();

  void OnCreated() override;
  void OnDespawned(engine::ObjectPool& pool) override;
  void Dump(engine::JsonObject& json) override;

 protected:
  // The answers are those of AIBehaviors::StateChangeHandler.
  virtual std::optional<BaseState*> ChangeStateHandler(BaseState* /*curState*/, BaseState& /*newState*/) {
    return std::nullopt;
  }
  virtual void OnStateChanged(BaseState* newState, BaseState* previousState);
  // Undoes what others installed on the machine.
  void InstallStateChangeHandler();

 private:
  static std::string NameOf(const BaseState* state) { return state ? state->name : std::string(); }

  int32_t networkID_ = 0;
};

}  // namespace battle
