#include "net/buffers/MemoryPool.h"

#include <algorithm>
#include <stdexcept>

#include "engine/base/CallStack.h"
#include "engine/base/Log.h"

namespace Pomelo::Common {

namespace {

// Frames that the calling thread has opened by BeginFrame; `depth` is their number. Closed frames remain at
// the end of `frames`, so that their memory is reused.
struct FrameStack {
  std::vector<std::vector<BytesPtr>> frames;
  size_t depth = 0;
};
thread_local FrameStack threadFrames;

void RemoveFrom(std::vector<BytesPtr>& frame, const BytesPtr& buffer) {
  const auto found = std::find(frame.rbegin(), frame.rend(), buffer);
  if (found != frame.rend()) frame.erase(std::next(found).base());
}

}  // namespace

size_t MemoryPool::SelectPool(size_t size, bool& usePool) {
  const auto found = std::lower_bound(MemorySizes.begin(), MemorySizes.end(), size);
  usePool = found != MemorySizes.end();
  return usePool ? *found : size;
}

BytesPtr MemoryPool::Alloc(size_t size) {
  if (!enable) {
    auto plain = std::make_shared<Bytes>(size);
    plain->state = Bytes::State::InUse;
    return plain;
  }
  if (size == 0) return Bytes::Empty();
  BytesPtr buffer;
  bool usePool = false;
  const size_t classSize = SelectPool(size, usePool);
  if (usePool) {
    buffer = Take(classSize);
  } else {
    buffer = std::make_shared<Bytes>(size);
    buffer->state = Bytes::State::InUse;
    ++poolMiss;
    if (debug) NoteMissedSize(size);
  }
  if (debug) buffer->allocStack = engine::CallStack();
  buffer->size_ = size;
  if (threadFrames.depth > 0) threadFrames.frames[threadFrames.depth - 1].push_back(buffer);
  return buffer;
}

BytesPtr MemoryPool::Take(size_t classSize) {
  SizeClass& pool = ClassOf(classSize);
  const std::lock_guard guard(pool.lock);
  for (const BytesPtr& buffer : pool.buffers) {
    if (buffer->state != Bytes::State::Freed) continue;
    buffer->state = Bytes::State::InUse;
    ++poolReuse;
    return buffer;
  }
  auto buffer = std::make_shared<Bytes>(classSize);
  buffer->state = Bytes::State::InUse;
  ++poolMiss;
  pool.buffers.push_back(buffer);
  return buffer;
}

MemoryPool::SizeClass& MemoryPool::ClassOf(size_t classSize) {
  const auto found = std::lower_bound(MemorySizes.begin(), MemorySizes.end(), classSize);
  return pool_.at(static_cast<size_t>(found - MemorySizes.begin()));
}

void MemoryPool::Free(const BytesPtr& buffer) {
  if (!enable || !buffer || buffer->Capacity() == 0) return;
  // Remove the buffer from all open frames: they would release it again, when it may have a new user.
  for (size_t i = 0; i < threadFrames.depth; ++i) RemoveFrom(threadFrames.frames[i], buffer);
  if (buffer->Capacity() > MemorySizes.back()) {
    buffer->Release();
    return;
  }
  SizeClass& pool = ClassOf(buffer->Capacity());
  const std::lock_guard guard(pool.lock);
  if (std::find(pool.buffers.begin(), pool.buffers.end(), buffer) != pool.buffers.end()) buffer->SetFreed();
}

void MemoryPool::BeginFrame() {
  if (threadFrames.depth == threadFrames.frames.size()) threadFrames.frames.emplace_back();
  ++threadFrames.depth;
}

void MemoryPool::CollectFrame() {
  if (threadFrames.depth == 0) throw std::logic_error("No buffer frame is open on this thread");
  std::vector<BytesPtr>& frame = threadFrames.frames[--threadFrames.depth];
  for (const BytesPtr& buffer : frame) Free(buffer);
  frame.clear();
  if (debug) ReportFrame();
}

void MemoryPool::LeakFromFrame(const BytesPtr& buffer) {
  if (threadFrames.depth > 0) RemoveFrom(threadFrames.frames[threadFrames.depth - 1], buffer);
}

void MemoryPool::NoteMissedSize(size_t size) {
  const std::lock_guard guard(debugLock_);
  missed_[size] = engine::CallStack();
}

void MemoryPool::ReportFrame() {
  const std::lock_guard guard(debugLock_);
  if (frameCount_++ % 10 != 0) return;
  std::string sizes;
  for (const auto& [size, stack] : missed_) sizes += engine::Format("{0} from {1}\n", size, stack);
  engine::Log::Info("[Pomelo][MemPool] {0} poolMiss, {1} reuse.\nmissed size:{2}", poolMiss.load(),
                    poolReuse.load(), sizes);
}

}  // namespace Pomelo::Common
