// Frames in the order in which they run. Allocates only when the queue grows longer than ever before.
#pragma once

#include <span>

#include "lockstep/loop/LockstepFrame.h"

namespace battle {

// Keeps popped slots at the front of a vector and skips them by `first_`, so that taking a frame
// moves no others; Push removes them when room runs out.
class FrameQueue {
 public:
  using Pointer = Vantorel::ObjectPool<LockstepFrame>::Pointer;

  size_t Size() const { return frames_.size() - first_; }
  bool Empty() const { return Size() == 0; }
  const LockstepFrame& Head() const { return *frames_[first_]; }
  LockstepFrame& Head() { return *frames_[first_]; }
  std::span<const Pointer> GetAll() const { return std::span(frames_).subspan(first_); }

  void Push(Pointer frame) {
    // With 8 slots full and 4 of them popped, the rest moves to the front and nothing is
    // allocated; with 3 popped the vector grows.
    if (frames_.size() == frames_.capacity() && first_ * 2 >= frames_.size()) {
      frames_.erase(frames_.begin(), frames_.begin() + static_cast<std::ptrdiff_t>(first_));
      first_ = 0;
    }
    frames_.push_back(std::move(frame));
  }
  // The queue must not be empty. The frame is released at once, not when its slot is removed.
  void Pop() {
    frames_[first_++].reset();
    if (Empty()) Clear();
  }
  void DropBefore(int32_t frameID) {
    while (!Empty() && Head().frameID < frameID) Pop();
  }
  void Clear() {
    frames_.clear();
    first_ = 0;
  }

 private:
  std::vector<Pointer> frames_;
  size_t first_ = 0;
};

}  // namespace battle
