// Calls back when a given number of operations has completed.
#pragma once

#include <cstdint>
#include <functional>
#include <utility>

namespace core {

class CountDownLatch {
 public:
  static CountDownLatch CreateCountDownLatch(int32_t count, std::function<void()> cb) {
    return {count, std::move(cb)};
  }
  CountDownLatch(int32_t count, std::function<void()> cb) : count_(count), callback_(std::move(cb)) {}
  void Done() {
    // Moved out first: the callback may destroy the latch.
    if (count_-- == 1 && callback_) std::exchange(callback_, nullptr)();
  }

 private:
  int32_t count_;
  std::function<void()> callback_;
};

}  // namespace core
