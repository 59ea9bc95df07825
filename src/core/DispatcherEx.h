// Runs actions from any thread on the main thread, which empties the queue twice a frame.
#pragma once

#include <cstdint>
#include <functional>

namespace core {

class DispatcherEx {
 public:
  using Action = std::function<void()>;

  // Thread-safe. An action queued during a drain runs in the next one.
  static void RunOnMainThread(Action action);
  // Number of actions queued by the calling thread so far.
  static uint64_t CountQueued();

  // Runs the queued actions in order; main thread only. An action that throws or is empty is logged and ends
  // the drain. The remaining actions run two drains later, before newer ones.
  static void Drain();

  // Drops all queued actions; for tests and the end of the process.
  static void Clear();
};

}  // namespace core
