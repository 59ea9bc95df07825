// A queue of any values for scripts. With a maximum length it drops its oldest entry when it grows beyond.
#pragma once

#include <deque>
#include <memory>
#include <mutex>

#include "engine/TypeBuilder.h"

namespace core {

class CustomQueue {
 public:
  static void Describe(engine::TypeBuilder<CustomQueue>& type);
  // 0 or less is no limit.
  explicit CustomQueue(int32_t maxCount = 0) : maxCount_(maxCount) {}

  int32_t Count() const { return static_cast<int32_t>(queue_.size()); }
  void Enqueue(engine::Value value);
  // Throws when there is none.
  engine::Value Dequeue();

 private:
  friend class QueueHelper;
  std::mutex lock_;
  std::deque<engine::Value> queue_;
  int32_t maxCount_;
};

// The same under the queue's own lock.
class QueueHelper {
 public:
  static void Describe(engine::TypeBuilder<QueueHelper>& type);
  static std::shared_ptr<CustomQueue> Create(int32_t count) { return std::make_shared<CustomQueue>(count); }
  // Always false; scripts rely on it.
  static bool Enqueue(CustomQueue* queue, const engine::Value& value);
  // None when the queue is empty.
  static engine::Value Dequeue(CustomQueue* queue);
};

}  // namespace core
