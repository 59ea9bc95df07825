#include "engine/Input.h"

#include <algorithm>
#include <utility>

namespace engine {

void Input::BeginFrame() {
  keys_.BeginFrame();
  buttons_.BeginFrame();
  mouse_ = nextMouse_;
  wheel_ = std::exchange(nextWheel_, {});
  text_ = std::exchange(nextText_, {});
  TakeTouches();
}

void Input::ReleaseKeysAndButtons() {
  keys_.ReleaseAll();
  buttons_.ReleaseAll();
}

void Input::CancelTouch(int32_t finger) {
  std::vector<Touch> touches = touches_;
  touches.insert(touches.end(), waiting_.begin(), waiting_.end());
  const auto last = std::ranges::find(touches.rbegin(), touches.rend(), finger, &Touch::finger);
  // Changes nothing for a finger that is already up.
  if (last != touches.rend()) ReportTouch(finger, TouchPhase::Cancelled, last->position);
}

void Input::TakeTouches() {
  std::erase_if(touches_, [](const Touch& touch) {
    return touch.phase == TouchPhase::Ended || touch.phase == TouchPhase::Cancelled;
  });
  for (Touch& touch : touches_) touch.phase = TouchPhase::Stationary;

  // A finger shows one phase a frame; what comes after its beginning or end waits for the next.
  std::vector<Touch> later;
  const auto waits = [&](int32_t finger) {
    return std::ranges::any_of(later, [=](const Touch& touch) { return touch.finger == finger; });
  };
  for (const Touch& report : waiting_) {
    const auto touch = std::ranges::find(touches_, report.finger, &Touch::finger);
    const bool begins = report.phase == TouchPhase::Began;
    if (waits(report.finger)) {
      later.push_back(report);
    } else if (touch == touches_.end()) {
      if (begins) touches_.push_back(report);
    } else if (touch->phase != TouchPhase::Stationary && touch->phase != TouchPhase::Moved) {
      later.push_back(report);
    } else if (begins) {
      // The end of the old touch was never reported.
      touch->phase = TouchPhase::Cancelled;
      later.push_back(report);
    } else {
      *touch = report;
    }
  }
  waiting_ = std::move(later);
}

}  // namespace engine
