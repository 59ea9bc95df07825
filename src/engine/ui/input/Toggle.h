// A switch that a click turns on and off. At most one toggle of a group is on.
#pragma once

#include "engine/ui/Widget.h"

namespace engine::ui {

class Toggle final : public Component, public ActiveList<Toggle> {
 public:
  static void Describe(TypeBuilder<Toggle>& type);

  int32_t group = 0;             // 0 for none
  bool optionCanBeNone = false;  // a click can switch off the group's active toggle
  Ref<Widget> activeSprite;      // shown while the toggle is on
  bool startsActive = false;

  bool IsOn() const { return on_; }
  void SetOn(bool on) { Set(on, true); }
  void Set(bool on, bool notify);
  // Also raised once in the toggle's first frame, so that listeners begin with the right state.
  Event<> onChange;

  // The toggle whose onChange is running; null at all other times.
  static Toggle* GetCurrent() { return current_.Get(); }
  // The toggle of that group that is on; null when none is.
  static Toggle* GetActive(int32_t group);

  void OnClick();
  void OnEnabled() override;
  void OnStarted() override;
  void OnDisabled() override { Leave(); }

 private:
  std::vector<Ref<Toggle>> OthersOn() const;
  void Show(bool on);
  void Notify();

  static inline Ref<Toggle> current_;
  bool on_ = false;
  bool started_ = false;
  int64_t choiceOrder_ = 0;  // rises with each toggle that is switched on
};

}  // namespace engine::ui
