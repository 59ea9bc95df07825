// Hands work from any thread to the main thread, which drains the queue twice a frame.
#pragma once

#include <cstdint>
#include <functional>

namespace core {

class DispatcherEx {
 public:
  using Action = std::function<void()>;

  // From any thread. An action queued while the main thread drains runs in the next drain.
  static void RunOnMainThread(Action action);
  // How many actions the calling thread has queued so far.
  static uint64_t CountQueued();

  // Main thread only. Runs the queued actions in order. One that throws, or is empty, is logged and ends the
  // drain; the rest runs two drains later, after what was queued before the next one.
  static void Drain();

  // Drops everything queued; for tests and for the end of the process.
  static void Clear();
};

}  // namespace core
