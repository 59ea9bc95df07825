/*
 * Registers the queue and its helper functions as script types and implements both; only the
 * helpers lock, so threads that share a queue must all use them.
 */
#include "core/CustomQueue.h"

namespace core {

void CustomQueue::Describe(engine::TypeBuilder<CustomQueue>& type) {
  using Self = CustomQueue;
  type.Constructor([] { return std::make_shared<CustomQueue>(); });
  type.Constructor([](int32_t count) { return std::make_shared<CustomQueue>(count); });
  type.Properties<&Self::Count>();
  type.Methods<&Self::Enqueue, &Self::Dequeue>();
}

void CustomQueue::Enqueue(engine::Value value) {
  queue_.push_back(std::move(value));
  // The new entry is added first: with a limit of 3, a fourth entry pushes out the oldest.
  if (maxCount_ > 0 && Count() > maxCount_) queue_.pop_front();
}

engine::Value CustomQueue::Dequeue() {
  if (queue_.empty()) throw std::out_of_range("Queue empty.");
  engine::Value value = std::move(queue_.front());
  queue_.pop_front();
  return value;
}

void QueueHelper::Describe(engine::TypeBuilder<QueueHelper>& type) {
  type.StaticMethods<&Create, &Enqueue, &Dequeue>();
}

bool QueueHelper::Enqueue(CustomQueue* queue, const engine::Value& value) {
  if (!queue || value.IsNone()) return false;
  const std::scoped_lock lock(queue->mutex_);
  queue->Enqueue(value);
  return false;
}

engine::Value QueueHelper::Dequeue(CustomQueue* queue) {
  if (!queue) return {};
  const std::scoped_lock lock(queue->mutex_);
  // Counting and removing under one lock keeps another helper call from emptying the queue in
  // between.
  return queue->Count() > 0 ? queue->Dequeue() : engine::Value();
}

}  // namespace core
