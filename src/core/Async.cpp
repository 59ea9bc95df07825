#include "core/Async.h"

#include <algorithm>

#include "engine/base/Log.h"

namespace core {
namespace {

// Number of steps on the calling thread's stack, over all chains.
thread_local int nestedSteps = 0;
constexpr int kMaxNestedSteps = 32;

class Chain : public std::enable_shared_from_this<Chain> {
 public:
  Chain(size_t count, std::function<void(size_t, Async::Callback)> step, Async::Callback final)
      : count_(count), step_(std::move(step)), final_(std::move(final)) {}

  void Start(int maxParallel) {
    const size_t places = std::min(count_, static_cast<size_t>(std::max(maxParallel, 0)));
    for (size_t i = 0; i < places; ++i) StartNext();
  }

 private:
  // Starts the next step now. If steps are nested too deeply, the chain's outermost running step starts it
  // later.
  void StartNext() {
    if (running_ > 0 && nestedSteps >= kMaxNestedSteps) {
      ++postponed_;
      return;
    }
    std::exception_ptr thrown = StartOne();
    while (running_ == 0 && postponed_ > 0) {
      --postponed_;
      const std::exception_ptr next = StartOne();
      if (!thrown) thrown = next;
    }
    if (thrown) std::rethrow_exception(thrown);
  }

  // Returns the step's exception instead of throwing it, so that postponed steps still run.
  std::exception_ptr StartOne() {
    if (stop_ || next_ == count_) return nullptr;
    std::exception_ptr thrown;
    ++running_;
    ++nestedSteps;
    try {
      step_(next_++,
            Async::BuildSafeCallback(
                [self = shared_from_this()](Async::Error error) { self->OneDone(std::move(error)); }, false));
    } catch (...) {
      thrown = std::current_exception();
    }
    --nestedSteps;
    --running_;
    return thrown;
  }

  void OneDone(Async::Error error) {
    if (stop_) return;
    ++finished_;
    if (error || finished_ >= count_) {
      stop_ = true;
      if (final_) final_(std::move(error));
    } else {
      StartNext();
    }
  }

  const size_t count_;
  const std::function<void(size_t, Async::Callback)> step_;
  const Async::Callback final_;
  size_t next_ = 0;
  size_t finished_ = 0;
  size_t postponed_ = 0;
  int running_ = 0;  // number of this chain's steps on the stack
  bool stop_ = false;
};

}  // namespace

Async::Callback Async::BuildSafeCallback(Callback callback, bool noLog) {
  struct State {
    Callback callback;
    bool called = false;
  };
  return [state = std::make_shared<State>(State{std::move(callback)}), noLog](Error error) {
    if (std::exchange(state->called, true)) {
      if (!noLog) engine::Log::Error("Duplicated call!");
      return;
    }
    // Release the callback now: a step may keep this function, but must not keep the whole chain alive.
    const Callback first = std::exchange(state->callback, nullptr);
    if (first) first(std::move(error));
  };
}

void Async::Run(size_t count, IndexedStep step, Callback final, int maxParallel) {
  if (count == 0) {
    if (final) final(nullptr);
    return;
  }
  std::make_shared<Chain>(count, std::move(step), std::move(final))->Start(maxParallel);
}

}  // namespace core
