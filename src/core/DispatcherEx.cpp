#include "core/DispatcherEx.h"

#include <exception>
#include <mutex>
#include <utility>
#include <vector>

#include "engine/base/Log.h"

namespace core {
namespace {

// A FIFO queue that keeps its memory when it becomes empty.
struct Queue {
  std::vector<DispatcherEx::Action> actions;
  size_t next = 0;

  bool Empty() const { return next == actions.size(); }
  DispatcherEx::Action Take() { return std::exchange(actions[next++], nullptr); }
  void DropFinished() {
    actions.erase(actions.begin(), actions.begin() + static_cast<std::ptrdiff_t>(next));
    next = 0;
  }
};

struct Queues {
  std::mutex lock;  // guards `pending` and the swap with `working`
  Queue pending;
  Queue working;
};

// Never destroyed: other threads may still queue actions while the process ends.
Queues& GetQueues() {
  static Queues* const queues = new Queues;
  return *queues;
}

thread_local uint64_t queuedHere = 0;

void LogFailure(const char* message) {
  // The empty text stands in place of a call stack, which C++ exceptions don't have.
  engine::Log::Error("{0}: {1}", message, "");
}

}  // namespace

uint64_t DispatcherEx::CountQueued() {
  return queuedHere;
}

void DispatcherEx::RunOnMainThread(Action action) {
  ++queuedHere;
  Queues& queues = GetQueues();
  const std::scoped_lock lock(queues.lock);
  queues.pending.actions.push_back(std::move(action));
}

void DispatcherEx::Drain() {
  Queues& queues = GetQueues();
  {
    const std::scoped_lock lock(queues.lock);
    std::swap(queues.pending, queues.working);
  }
  try {
    while (!queues.working.Empty()) queues.working.Take()();
  } catch (const std::exception& error) {
    LogFailure(error.what());
  } catch (...) {
    LogFailure("unknown exception");
  }
  queues.working.DropFinished();
}

void DispatcherEx::Clear() {
  // Destroyed after the lock is released, as the actions' destructors may queue more.
  Queue dropped[2];
  Queues& queues = GetQueues();
  const std::scoped_lock lock(queues.lock);
  std::swap(queues.pending, dropped[0]);
  std::swap(queues.working, dropped[1]);
}

}  // namespace core
