// A queue of values for scripts. With a maximum length, adding an entry to a full queue removes the oldest.
#pragma once

#include <deque>
#include <memory>
#include <mutex>

#include "engine/TypeBuilder.h"

namespace core {

class CustomQueue {
 public:
  static void Describe(engine::TypeBuilder<CustomQueue>& type);
  // 0 or less sets no limit.
  explicit CustomQueue(int32_t maxCount = 0) : maxCount_(maxCount) {}

  int32_t Count() const { return static_cast<int32_t>(queue_.size()); }
  void Enqueue(engine::Value value);
  // Throws if the queue is empty.
  engine::Value Dequeue();

 private:
  friend class QueueHelper;
  std::mutex mutex_;
  std::deque<engine::Value> queue_;
  int32_t maxCount_;
};

// The functions of CustomQueue with locking, for use from several threads.
class QueueHelper {
 public:
  static void Describe(engine::TypeBuilder<QueueHelper>& type);
  static std::shared_ptr<CustomQueue> Create(int32_t count) { return std::make_shared<CustomQueue>(count); }
  // Always returns false, which scripts rely on.
  static bool Enqueue(CustomQueue* queue, const engine::Value& value);
  // Returns an empty value if the queue is empty.
  static engine::Value Dequeue(CustomQueue* queue);
};

}  // namespace core
