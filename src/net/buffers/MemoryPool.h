// The process's pool of packet buffers in five size classes, safe from any thread.
// Buffers taken inside a frame go back when the frame closes, unless they were leaked from it.
#pragma once

#include <array>
#include <atomic>
#include <map>
#include <mutex>
#include <vector>

#include "net/buffers/Bytes.h"

namespace Pomelo::Common {

class MemoryPool {
 public:
  static constexpr std::array<size_t, 5> MemorySizes{32, 128, 256, 512, 1024};

  MemoryPool() = default;
  MemoryPool(const MemoryPool&) = delete;
  static MemoryPool& Instance();

  // A buffer of length `size` in state InUse; its content is left over from earlier use.
  BytesPtr Alloc(size_t size);
  void Free(const BytesPtr& buffer);

  // Frames belong to the calling thread. Closing one where none is open throws std::logic_error.
  void BeginFrame();
  void CollectFrame();
  // Takes a buffer out of the innermost frame, for one that must outlive it.
  void LeakFromFrame(const BytesPtr& buffer);

  // The smallest class that holds `size`; a size above them all is its own class.
  static size_t SelectPool(size_t size, bool& usePool);

  // Opens a frame for a scope.
  class Frame {
   public:
    explicit Frame(MemoryPool& pool = Instance()) : pool_(pool) { pool_.BeginFrame(); }
    ~Frame() { pool_.CollectFrame(); }
    Frame(const Frame&) = delete;

   private:
    MemoryPool& pool_;
  };

  std::atomic<uint64_t> poolMiss = 0;
  std::atomic<uint64_t> poolReuse = 0;
  std::atomic<bool> enable = true;
  // Records where buffers are taken and released, and reports every tenth closed frame.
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
  // Allocated sizes above the classes, with the call stack of the last one.
  std::map<size_t, std::string> missed_;
};

}  // namespace Pomelo::Common
