/*
 * Checks how a pool hands out byte buffers, takes them back and guards against their use
 * afterwards. A buffer returns to the pool by Free or when the frame that was open at its
 * allocation closes, and the next request of the same size class gets it again.
 */
#include <gtest/gtest.h>

#include <thread>

#include "engine/base/Log.h"
#include "net/buffers/MemoryPool.h"

namespace Pomelo::Common {
namespace {

TEST(MemoryPool, GivesTheSmallestClassThatHoldsTheSize) {
  MemoryPool pool;
  // Sizes are rounded up to a class, as 33 to 128. Above 1024 there is no class, and 1025 gets
  // exactly 1025 bytes.
  const std::pair<size_t, size_t> cases[] = {{1, 32}, {32, 32}, {33, 128}, {1024, 1024}, {1025, 1025}};
  for (const auto& [size, capacity] : cases) {
    const BytesPtr buffer = pool.Alloc(size);
    EXPECT_EQ(buffer->Length(), size);
    EXPECT_EQ(buffer->Buffer().size(), capacity);
  }
  EXPECT_EQ(pool.Alloc(0), pool.Alloc(0));
}

TEST(MemoryPool, ReusesAFreedBuffer) {
  MemoryPool pool;
  const BytesPtr first = pool.Alloc(100);
  pool.Free(first);
  // Sizes 100 and 120 both fall into the class of 128, so the second call counts as a reuse.
  EXPECT_EQ(pool.Alloc(120), first);
  EXPECT_EQ(pool.poolMiss, 1u);
  EXPECT_EQ(pool.poolReuse, 1u);
  const BytesPtr large = pool.Alloc(2000);
  pool.Free(large);
  EXPECT_FALSE(large->valid());
  EXPECT_EQ(large->Length(), 0u);
}

TEST(MemoryPool, AFrameReturnsWhatWasNotLeaked) {
  MemoryPool pool;
  BytesPtr kept, leaked;
  {
    MemoryPool::Frame frame(pool);
    kept = pool.Alloc(10);
    leaked = pool.Alloc(10);
    pool.LeakFromFrame(leaked);
  }
  EXPECT_EQ(kept->state, Bytes::State::Freed);
  EXPECT_EQ(leaked->state, Bytes::State::InUse);
  // The block above has closed the only frame, so there is none left to collect.
  EXPECT_THROW(pool.CollectFrame(), std::logic_error);
}

TEST(MemoryPool, ABufferFreedInAFrameMayHaveANewOwnerWhenTheFrameCloses) {
  MemoryPool pool;
  BytesPtr theirs;
  {
    MemoryPool::Frame frame(pool);
    const BytesPtr mine = pool.Alloc(10);
    pool.Free(mine);
    // The other thread allocates outside this thread's frame, which must therefore leave the
    // buffer alone when it closes.
    std::thread([&] { theirs = pool.Alloc(10); }).join();
    ASSERT_EQ(theirs, mine);
  }
  EXPECT_EQ(theirs->state, Bytes::State::InUse);
}

TEST(Bytes, LogsUseAfterReleaseAndChecksItsBounds) {
  MemoryPool pool;
  const BytesPtr buffer = pool.Alloc(4);
  // The bound is the capacity of 32, not the length of 4.
  EXPECT_THROW((*buffer)[32], std::out_of_range);
  EXPECT_THROW(buffer->Resize(33), std::out_of_range);
  pool.Free(buffer);
  engine::LogCapture log;
  (*buffer)[0] = 1;
  EXPECT_TRUE(log.Contains("[Pomelo][MemPool]invalid state Freed, size:4\nAlloc stack:\nFreed stack:"));
}

}  // namespace
}  // namespace Pomelo::Common
