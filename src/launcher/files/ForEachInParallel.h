// Runs independent tasks on several threads.
#pragma once

#include <algorithm>
#include <atomic>
#include <exception>
#include <mutex>
#include <vector>

#include "engine/Device.h"
#include "engine/Service.h"
#include "engine/base/Thread.h"

namespace launcher {

// Calls `work(index)` for each index below `count`, in any order, and waits for all calls. After an exception
// no new call starts, and the exception is rethrown here.
template <class F>
void ForEachInParallel(size_t count, F&& work) {
  // More threads would not be faster, as the disk is the limit.
  constexpr size_t kMostThreads = 8;
  std::atomic<size_t> next{0};
  std::exception_ptr error;
  std::mutex mutex;
  const auto run = [&] {
    try {
      for (size_t i; (i = next++) < count;) work(i);
    } catch (...) {
      next = count;
      const std::scoped_lock lock(mutex);
      if (!error) error = std::current_exception();
    }
  };
  const auto cores = static_cast<size_t>(engine::Service<engine::Device>().GetProcessorCount());
  std::vector<engine::Thread> threads;
  while (threads.size() + 1 < std::min({cores, count, kMostThreads})) threads.emplace_back(run);
  run();
  threads.clear();
  if (error) std::rethrow_exception(error);
}

}  // namespace launcher
