// A switch that is on while it is set and no hold exists. Several parts of the game can hold it off at the
// same time; the last hold to end switches it on again.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>

namespace core {

class HeldSwitch {
 public:
  // `apply` is called with the new state after each `Set`, the first hold and the end of the last one. Its
  // exceptions are logged.
  explicit HeldSwitch(std::function<void(bool on)> apply);
  ~HeldSwitch();
  HeldSwitch(const HeldSwitch&) = delete;
  HeldSwitch& operator=(const HeldSwitch&) = delete;

  // Sets the switch itself; calls are not counted. `on` takes effect when no hold exists.
  void Set(bool on);
  bool IsSet() const { return state_->isSet; }
  bool IsHeld() const { return state_->holds > 0; }
  bool IsOn() const { return IsSet() && !IsHeld(); }
  // The switch is off until the result is released. The result may outlive the switch.
  std::shared_ptr<void> Hold();

 private:
  struct State {
    std::function<void(bool)> apply;
    bool isSet = true;
    int32_t holds = 0;
    void Apply() const;
  };
  std::shared_ptr<State> state_ = std::make_shared<State>();
};

}  // namespace core
