// Fingers, mouse, keys and gyroscope, as they stand in the current frame.
// The platform (or a test) reports input at any time between frames. The frame loop takes it over before each
// frame, so that nothing changes while a frame runs. Even a tap that is shorter than a frame is seen: press
// and release of a finger or mouse button show in two successive frames, those of a key in one.
#pragma once

#include <bitset>
#include <cstdint>
#include <functional>
#include <memory>
#include <span>
#include <string>
#include <utility>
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

  // ---- What components read

  // Touches in the order in which the fingers came down.
  std::span<const Touch> GetTouches() const { return shown_.touches; }
  bool IsHeld(Key key) const { return shown_.keys.held[Index(key)]; }
  bool WentDown(Key key) const { return shown_.keys.down[Index(key)]; }
  bool WentUp(Key key) const { return shown_.keys.up[Index(key)]; }
  // Buttons 0 (left), 1 (right) and 2; another number throws.
  bool IsButtonHeld(int32_t button) const { return shown_.buttons.held.test(Button(button)); }
  bool ButtonWentDown(int32_t button) const { return shown_.buttons.down.test(Button(button)); }
  bool ButtonWentUp(int32_t button) const { return shown_.buttons.up.test(Button(button)); }
  Vector2 GetMousePosition() const { return mouse_; }
  Vector2 GetWheel() const { return shown_.wheel; }
  // Text typed since the last frame, in UTF-8.
  const std::string& GetText() const { return shown_.text; }
  // Like `GetText`, but gives the text only once, so that a single text field gets it.
  std::string TakeText() { return std::exchange(shown_.text, {}); }
  // Set while a text field has the focus, so that phones show their keyboard. The platform clears it when the
  // player hides the keyboard.
  bool wantsText = false;
  // Unbiased rotation rate in radians a second; zero while the gyroscope is off or the device has none.
  Vector3 GetRotationRate() const { return gyroscope ? rotationRate_ : Vector3(); }
  bool gyroscope = false;  // set by the code that reads the rotation rate

  // ---- What the platform reports

  void ReportTouch(int32_t finger, TouchPhase phase, Vector2 position) {
    waiting_.push_back({finger, position, phase});
  }
  void ReportKey(Key key, bool down) { nextKeys_.Change(Index(key), down); }
  // The button counts as pressed at the mouse position reported last.
  void ReportButton(int32_t button, bool down);
  void ReportMouse(Vector2 position) { nextMouse_ = position; }
  void ReportWheel(Vector2 delta) {
    nextWheel_.x += delta.x;
    nextWheel_.y += delta.y;
  }
  void ReportText(std::string_view text) { nextText_ += text; }
  void ReportRotationRate(Vector3 rate) { rotationRate_ = rate; }

  // Cancel touches, keys and buttons whose end the platform won't report.
  void CancelTouch(int32_t finger);
  void ReleaseKeysAndButtons();

  // Lets components read the input reported since the last frame. The frame loop calls this before each
  // frame.
  void BeginFrame();
  // Runs `call` while all input reads as empty: no touches, keys, scrolling or text. For components that were
  // created after this frame's input was made.
  void HideDuring(const std::function<void()>& call);
  bool IsHidden() const { return hidden_; }

 private:
  static constexpr int32_t kButtons = 3;
  template <size_t N>
  struct Switches {
    std::bitset<N> held, down, up;
    void Change(size_t index, bool on) {
      if (held[index] == on) return;  // the platform repeats keys that are held
      held[index] = on;
      (on ? down : up)[index] = true;
    }
    void Settle() { down.reset(), up.reset(); }
  };
  struct Shown {
    std::vector<Touch> touches;
    Switches<static_cast<size_t>(Key::Count)> keys;
    Switches<kButtons> buttons;
    Vector2 wheel;
    std::string text;
  };
  struct ButtonChange {
    size_t button;
    bool down;
    Vector2 position;
  };
  static size_t Index(Key key) { return static_cast<size_t>(key); }
  static size_t Button(int32_t button) { return static_cast<size_t>(button); }
  void TakeTouches();
  void TakeButtons();

  Shown shown_;
  bool hidden_ = false;
  std::vector<Touch> waiting_;
  std::vector<ButtonChange> waitingButtons_;
  Switches<static_cast<size_t>(Key::Count)> nextKeys_;
  Vector2 mouse_, nextMouse_;
  Vector2 nextWheel_;
  std::string nextText_;
  Vector3 rotationRate_;
};

}  // namespace engine
