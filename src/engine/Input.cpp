#include "engine/Input.h"

#include <algorithm>
#include <utility>

namespace engine {

void Input::BeginFrame() {
  shown_.keys = nextKeys_;
  nextKeys_.Settle();
  shown_.wheel = std::exchange(nextWheel_, {});
  shown_.text = std::exchange(nextText_, {});
  TakeButtons();
  TakeTouches();
}

void Input::HideDuring(const std::function<void()>& call) {
  Shown shown = std::exchange(shown_, {});
  hidden_ = true;
  call();
  hidden_ = false;
  shown_ = std::move(shown);
}

void Input::ReportButton(int32_t button, bool down) {
  if (button >= 0 && button < kButtons) waitingButtons_.push_back({Button(button), down, nextMouse_});
}

// Shows the reported button changes in this frame, up to the first one for a button that has changed already.
// The rest wait for the next frame.
void Input::TakeButtons() {
  mouse_ = nextMouse_;
  auto& buttons = shown_.buttons;
  buttons.Settle();
  size_t taken = 0;
  for (const auto& [button, down, position] : waitingButtons_) {
    if (buttons.down[button] || buttons.up[button]) break;
    buttons.Change(button, down);
    mouse_ = position;
    ++taken;
  }
  waitingButtons_.erase(waitingButtons_.begin(),
                        waitingButtons_.begin() + static_cast<std::ptrdiff_t>(taken));
}

void Input::ReleaseKeysAndButtons() {
  for (size_t key = 0; key < nextKeys_.held.size(); ++key) nextKeys_.Change(key, false);
  for (int32_t button = 0; button < kButtons; ++button) ReportButton(button, false);
}

void Input::CancelTouch(int32_t finger) {
  std::vector<Touch> touches = shown_.touches;
  touches.insert(touches.end(), waiting_.begin(), waiting_.end());
  const auto last = std::ranges::find(touches.rbegin(), touches.rend(), finger, &Touch::finger);
  // If the finger is already up, TakeTouches ignores this report.
  if (last != touches.rend()) ReportTouch(finger, TouchPhase::Cancelled, last->position);
}

void Input::TakeTouches() {
  std::erase_if(shown_.touches, [](const Touch& touch) {
    return touch.phase == TouchPhase::Ended || touch.phase == TouchPhase::Cancelled;
  });
  for (Touch& touch : shown_.touches) touch.phase = TouchPhase::Stationary;

  // A finger shows only one phase per frame: reports that follow its beginning or end wait for the next
  // frame.
  std::vector<Touch> later;
  const auto waits = [&](int32_t finger) {
    return std::ranges::any_of(later, [=](const Touch& touch) { return touch.finger == finger; });
  };
  for (const Touch& report : waiting_) {
    const auto touch = std::ranges::find(shown_.touches, report.finger, &Touch::finger);
    const bool begins = report.phase == TouchPhase::Began;
    if (waits(report.finger)) {
      later.push_back(report);
    } else if (touch == shown_.touches.end()) {
      if (begins) shown_.touches.push_back(report);
    } else if (touch->phase != TouchPhase::Stationary && touch->phase != TouchPhase::Moved) {
      later.push_back(report);
    } else if (begins) {
      // The finger comes down again, but the end of its old touch was never reported: cancel that first.
      touch->phase = TouchPhase::Cancelled;
      later.push_back(report);
    } else {
      *touch = report;
    }
  }
  waiting_ = std::move(later);
}

}  // namespace engine
