// Unused: the states of fighters are those of lockstep/states.
// A state, defined by three callbacks.
#pragma once

#include <functional>

namespace core {

using StateCallback = std::function<void()>;

class State {
 public:
  State(StateCallback start, StateCallback update, StateCallback timedEvent)
      : start_(std::move(start)), update_(std::move(update)), timedEvent_(std::move(timedEvent)) {}
  void Start() const { start_(); }
  void Update() const { update_(); }
  void TimedEvent() const { timedEvent_(); }

 private:
  StateCallback start_, update_, timedEvent_;
};

}  // namespace core
