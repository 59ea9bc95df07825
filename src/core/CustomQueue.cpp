#include "core/CustomQueue.h"

void CustomQueue::Describe(engine::TypeBuilder<CustomQueue>& type) {
  type.Name("CustomQueue");
  type.Constructor(+[] { return std::make_shared<CustomQueue>(); });
  type.Constructor(+[](int32_t count) { return std::make_shared<CustomQueue>(count); });
  type.Property("Count", &CustomQueue::Count);
  type.Method("Enqueue", &CustomQueue::Enqueue).Method("Dequeue", &CustomQueue::Dequeue);
}

void CustomQueue::Enqueue(engine::Value value) {
  _queue.push_back(std::move(value));
  if (_maxCount > 0 && Count() > _maxCount) _queue.pop_front();
}

engine::Value CustomQueue::Dequeue() {
  if (_queue.empty()) throw std::out_of_range("Queue empty.");
  engine::Value value = std::move(_queue.front());
  _queue.pop_front();
  return value;
}

void QueueHelper::Describe(engine::TypeBuilder<QueueHelper>& type) {
  type.Name("QueueHelper").StaticMethod("Create", &Create);
  type.StaticMethod("Enqueue", &Enqueue).StaticMethod("Dequeue", &Dequeue);
}

bool QueueHelper::Enqueue(CustomQueue* queue, const engine::Value& value) {
  if (!queue || value.IsNone()) return false;
  const std::scoped_lock lock(queue->lock_);
  queue->Enqueue(value);
  return false;
}

engine::Value QueueHelper::Dequeue(CustomQueue* queue) {
  if (!queue) return {};
  const std::scoped_lock lock(queue->lock_);
  return queue->Count() > 0 ? queue->Dequeue() : engine::Value();
}
