// A switch with one setting and several owners: it is on while it is set and nobody holds it off. So the
// first owner to end doesn't undo what another still needs.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>

namespace core {

class HeldSwitch {
 public:
  // `apply` gets the outcome after each change of the setting, of the first hold and of the last. Errors that
  // leave it are logged.
  explicit HeldSwitch(std::function<void(bool on)> apply);
  ~HeldSwitch();
  HeldSwitch(const HeldSwitch&) = delete;
  HeldSwitch& operator=(const HeldSwitch&) = delete;

  // Never counted: the last call holds, from the moment when nobody holds the switch off.
  void Set(bool on);
  bool IsSet() const { return state_->isSet; }
  bool IsHeld() const { return state_->holds > 0; }
  bool IsOn() const { return IsSet() && !IsHeld(); }
  // Off as long as the result is kept, which may outlive the switch.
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
