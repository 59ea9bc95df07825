// The process's pool of packet buffers in five size classes; thread-safe. Buffers allocated in the scope of a
// MemoryPool::Frame are released at its end, unless LeakFromFrame was called.
#pragma once

#include <array>
#include <atomic>
#include <map>
#include <mutex>
#include <vector>

#include "core/Single.h"
#include "net/buffers/Bytes.h"

namespace Pomelo::Common {

class MemoryPool {
 public:
  static constexpr std::array<size_t, 5> MemorySizes{32, 128, 256, 512, 1024};

  MemoryPool() = default;
  MemoryPool(const MemoryPool&) = delete;
  static constexpr core::Single<MemoryPool> Instance{};

  // Returns a buffer of length `size` in state InUse; its content is undefined.
  BytesPtr Alloc(size_t size);
  void Free(const BytesPtr& buffer);

  // Open and close a frame: CollectFrame releases all buffers allocated since BeginFrame on this thread.
  // Frames may be nested. CollectFrame throws std::logic_error without an open frame.
  void BeginFrame();
  void CollectFrame();
  // Removes a buffer from the innermost open frame, so that closing the frame doesn't release the buffer.
  void LeakFromFrame(const BytesPtr& buffer);

  // Returns the smallest size class in which `size` fits. If `size` is above all classes, returns it
  // unchanged and sets `usePool` to false.
  static size_t SelectPool(size_t size, bool& usePool);

  // Calls BeginFrame, and CollectFrame at the end of a scope.
  class Frame {
   public:
    explicit Frame(MemoryPool& pool = *Instance) : pool_(pool) { pool_.BeginFrame(); }
    ~Frame() { pool_.CollectFrame(); }
    Frame(const Frame&) = delete;

   private:
    MemoryPool& pool_;
  };

  std::atomic<uint64_t> poolMiss = 0;
  std::atomic<uint64_t> poolReuse = 0;
  std::atomic<bool> enable = true;
  // Records where buffers are allocated and released, and logs a report at every tenth CollectFrame.
  std::atomic<bool> debug = false;

 private:
  struct SizeClass {
    std::mutex lock;
    std::vector<BytesPtr> buffers;
  };
  BytesPtr Take(size_t classSize);
  SizeClass& ClassOf(size_t classSize);
  void NoteMissedSize(size_t size);
  void ReportFrame();

  std::array<SizeClass, MemorySizes.size()> pool_;
  std::mutex debugLock_;
  uint64_t frameCount_ = 0;
  // Requested sizes above all classes, each with the call stack of its last request. Recorded only while
  // `debug` is set.
  std::map<size_t, std::string> missed_;
};

}  // namespace Pomelo::Common
