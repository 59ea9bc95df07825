/*
 * Checks the queue that lets any thread hand over work to the thread that calls Drain. Queued
 * actions append to `ran` or to a list per producer, so the order of execution can be read off
 * afterwards. An action runs during a Drain, and what it queues itself waits for the next one.
 */
#include "core/DispatcherEx.h"

#include <gtest/gtest.h>

#include <string>
#include <thread>
#include <vector>

#include "engine/base/Log.h"

namespace core {
namespace {

class DispatcherExTest : public testing::Test {
 protected:
  // The queue is shared by all tests, and leftover actions would hold a pointer to this destroyed
  // fixture.
  ~DispatcherExTest() override { DispatcherEx::Clear(); }
  void Queue(char name) {
    DispatcherEx::RunOnMainThread([this, name] { ran += name; });
  }
  std::string ran;
};

TEST_F(DispatcherExTest, AnActionQueuedByAnActionRunsInTheNextDrain) {
  DispatcherEx::RunOnMainThread([this] {
    ran += 'a';
    Queue('c');
  });
  Queue('b');
  DispatcherEx::Drain();
  EXPECT_EQ(ran, "ab");
  DispatcherEx::Drain();
  EXPECT_EQ(ran, "abc");
}

TEST_F(DispatcherExTest, AFailureDelaysTheRestByTwoDrains) {
  const DispatcherEx::Action failures[] = {[] { throw std::runtime_error("broken"); }, [] { throw 7; },
                                           nullptr};
  for (const auto& failure : failures) {
    ran.clear();
    engine::LogCapture log;
    Queue('a');
    DispatcherEx::RunOnMainThread(failure);
    Queue('c');
    DispatcherEx::Drain();
    EXPECT_EQ(ran, "a");
    ASSERT_EQ(log.Lines().size(), 1u);
    EXPECT_EQ(log.Lines()[0].level, engine::LogLevel::Error);
    Queue('d');
    DispatcherEx::Drain();
    EXPECT_EQ(ran, "ad");
    Queue('e');
    DispatcherEx::Drain();
    // The failure ends the first drain before c. The second runs the newly queued d, and the third
    // brings c back ahead of e, so order is not kept across a failure.
    EXPECT_EQ(ran, "adce");
  }
}

TEST_F(DispatcherExTest, RunsEveryActionOfManyThreadsOnceAndInTheirOrder) {
  constexpr int kThreads = 4, kActions = 5000;
  std::vector<std::vector<int>> seen(kThreads);
  std::vector<std::thread> producers;
  for (int t = 0; t < kThreads; ++t) {
    producers.emplace_back([&seen, t] {
      for (int i = 0; i < kActions; ++i)
        DispatcherEx::RunOnMainThread([&seen, t, i] { seen[t].push_back(i); });
    });
  }
  // These drains race with the producers on purpose; the one after the joins picks up whatever is
  // left.
  for (int i = 0; i < 100; ++i) DispatcherEx::Drain();
  for (auto& producer : producers) producer.join();
  DispatcherEx::Drain();
  for (const auto& list : seen) {
    ASSERT_EQ(list.size(), static_cast<size_t>(kActions));
    for (int i = 0; i < kActions; ++i) ASSERT_EQ(list[i], i);
  }
}

}  // namespace
}  // namespace core
