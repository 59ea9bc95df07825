// Fingers, mouse, keys and gyroscope, as they stand in the current frame.
// The platform (or a test) reports what happens at any time between frames; the frame loop takes it over, so
// that nothing changes while a frame runs. A tap shorter than a frame still shows its beginning and its end.
#pragma once

#include <bitset>
#include <cstdint>
#include <memory>
#include <span>
#include <string>
#include <vector>

#include "engine/base/Geometry.h"

namespace engine {

enum class TouchPhase : uint8_t { Began, Moved, Stationary, Ended, Cancelled };

// A finger on the screen; its position is in pixels from the bottom left.
struct Touch {
  int32_t finger;
  Vector2 position;
  TouchPhase phase;
};

// clang-format off
enum class Key : uint8_t {
  None, Escape, Enter, Space, Tab, Backspace, Delete, Up, Down, Left, Right, Shift, Control, Alt,
  A, B, C, D, E, F, G, H, I, J, K, L, M, N, O, P, Q, R, S, T, U, V, W, X, Y, Z,
  Digit0, Digit1, Digit2, Digit3, Digit4, Digit5, Digit6, Digit7, Digit8, Digit9,
  Keypad0, Keypad1, Keypad2, Keypad3, Keypad4, Keypad5, Keypad6, Keypad7, Keypad8, Keypad9,
  KeypadPlus, KeypadMinus, KeypadEnter,
  F1, F2, F3, F4, F5, F6, F7, F8, F9, F10, F11, F12, Backquote,
  Count,
  Back = Escape,  // the phone's back key
};
// clang-format on

class Input {
 public:
  static std::unique_ptr<Input> Make() { return std::make_unique<Input>(); }

  // --- What components read ---

  // In the order the fingers came down.
  std::span<const Touch> GetTouches() const { return touches_; }
  bool IsHeld(Key key) const { return keys_.held[Index(key)]; }
  bool WentDown(Key key) const { return keys_.down[Index(key)]; }
  bool WentUp(Key key) const { return keys_.up[Index(key)]; }
  // Buttons 0 (left), 1 (right) and 2; another number throws.
  bool IsButtonHeld(int32_t button) const { return buttons_.held.test(Button(button)); }
  bool ButtonWentDown(int32_t button) const { return buttons_.down.test(Button(button)); }
  bool ButtonWentUp(int32_t button) const { return buttons_.up.test(Button(button)); }
  Vector2 GetMousePosition() const { return mouse_; }
  Vector2 GetWheel() const { return wheel_; }
  // Text typed since the last frame, in UTF-8.
  const std::string& GetText() const { return text_; }
  // A text field has the focus: phones show their keyboard.
  bool wantsText = false;
  // Unbiased rotation rate in radians a second; zero while it is off or the device has none.
  Vector3 GetRotationRate() const { return gyroscope ? rotationRate_ : Vector3(); }
  bool gyroscope = false;  // set by the code that reads the rotation rate

  // --- What the platform reports ---

  void ReportTouch(int32_t finger, TouchPhase phase, Vector2 position) {
    waiting_.push_back({finger, position, phase});
  }
  void ReportKey(Key key, bool down) { keys_.Report(Index(key), down); }
  void ReportButton(int32_t button, bool down) {
    if (button >= 0 && button < kButtons) buttons_.Report(Button(button), down);
  }
  void ReportMouse(Vector2 position) { nextMouse_ = position; }
  void ReportWheel(Vector2 delta) {
    nextWheel_.x += delta.x;
    nextWheel_.y += delta.y;
  }
  void ReportText(std::string_view text) { nextText_ += text; }
  void ReportRotationRate(Vector3 rate) { rotationRate_ = rate; }

  // For touches, keys and buttons whose end the platform won't report.
  void CancelTouch(int32_t finger);
  void ReleaseKeysAndButtons();

  // Takes over what was reported; the frame loop calls it before each frame.
  void BeginFrame();

 private:
  static constexpr int32_t kButtons = 3;
  template <size_t N>
  struct Switches {
    std::bitset<N> held, down, up;
    std::bitset<N> nextHeld, next_down, next_up;
    void Report(size_t index, bool on) {
      if (nextHeld[index] == on) return;  // the platform repeats keys that are held
      nextHeld[index] = on;
      (on ? next_down : next_up)[index] = true;
    }
    void ReleaseAll() {
      for (size_t i = 0; i < N; ++i) Report(i, false);
    }
    void BeginFrame() {
      held = nextHeld;
      down = next_down;
      up = next_up;
      next_down.reset();
      next_up.reset();
    }
  };
  static size_t Index(Key key) { return static_cast<size_t>(key); }
  static size_t Button(int32_t button) { return static_cast<size_t>(button); }
  void TakeTouches();

  std::vector<Touch> touches_;
  std::vector<Touch> waiting_;
  Switches<static_cast<size_t>(Key::Count)> keys_;
  Switches<kButtons> buttons_;
  Vector2 mouse_, nextMouse_;
  Vector2 wheel_, nextWheel_;
  std::string text_, nextText_;
  Vector3 rotationRate_;
};

}  // namespace engine
