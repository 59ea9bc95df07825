/*
 * Drives chains of asynchronous steps, one after another with Waterfall or several at a time with
 * Parallel, and checks when steps start and how often the final callback runs. Steps made by
 * Held() park their completion in `held`, so a test decides when and in which order they finish;
 * Final() collects each outcome in `results`. A null error means success. Other tests complete
 * their steps inside the call, to examine nesting, depth and exceptions.
 */
#include "core/Async.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <map>
#include <numeric>
#include <stdexcept>
#include <string>

#include "engine/base/Log.h"

namespace core {
namespace {

// Exception pointers compare equal when they refer to the same exception object, so the tests
// share this one instead of making new ones.
const Async::Error kFault = std::make_exception_ptr(std::runtime_error("fault"));

class AsyncTest : public testing::Test {
 protected:
  // A step that completes when the test says so.
  auto Held() {
    return [this](int element, Async::Callback done) {
      started.push_back(element);
      held[element] = std::move(done);
    };
  }
  auto Final() {
    return [this](Async::Error error) { results.push_back(std::move(error)); };
  }
  std::vector<int> started;
  // Calling held[1] may start step 2, which inserts into the map while that callback is still
  // running. A std::map leaves existing entries in place when it grows.
  std::map<int, Async::Callback> held;
  std::vector<Async::Error> results;
  using Ints = std::vector<int>;
  using Results = std::vector<Async::Error>;
};

TEST_F(AsyncTest, WaterfallStopsAtTheFirstError) {
  Async::Waterfall(Ints{1, 2, 3}, Held(), Final());
  EXPECT_EQ(started, Ints{1});
  held[1](nullptr);
  EXPECT_EQ(started, (Ints{1, 2}));
  held[2](kFault);
  EXPECT_EQ(started, (Ints{1, 2}));
  EXPECT_EQ(results, Results{kFault});
}

TEST_F(AsyncTest, ParallelKeepsItsBoundAndIgnoresWhatFollowsAnError) {
  Async::Parallel(Ints{1, 2, 3, 4, 5}, Held(), Final(), 2);
  EXPECT_EQ(started, (Ints{1, 2}));
  held[2](nullptr);
  held[1](nullptr);
  // Each completion frees one of the two places: finishing 2 starts 3, finishing 1 starts 4. After
  // the error of 4, element 5 is not started and the error of 3 is not reported.
  EXPECT_EQ(started, (Ints{1, 2, 3, 4}));
  held[4](kFault);
  held[3](kFault);
  EXPECT_EQ(started, (Ints{1, 2, 3, 4}));
  EXPECT_EQ(results, Results{kFault});
}

TEST_F(AsyncTest, EndsAtOnceWithoutElementsOrStep) {
  Async::Waterfall(Ints{}, Held(), Final());
  Async::Parallel(Ints{1}, std::function<void(int, Async::Callback)>(), Final(), 3);
  Async::Waterfall(std::vector<Async::Function>{}, Final());
  // A missing final callback is accepted, so the count stays at the three calls above.
  Async::Waterfall(Ints{}, Held(), nullptr);
  EXPECT_EQ(results, Results(3));
  // With a bound of 0 no step can start, and the final callback is not called either.
  Async::Parallel(Ints{1}, Held(), Final(), 0);
  EXPECT_EQ(results.size(), 3u);
  EXPECT_TRUE(started.empty());
}

TEST_F(AsyncTest, ASecondCallIsLoggedAndIgnored) {
  engine::LogCapture log;
  Async::Waterfall(std::vector<Async::Function>{[](Async::Callback next) {
                                                  next(nullptr);
                                                  next(nullptr);
                                                },
                                                [this](Async::Callback next) { held[2] = std::move(next); }},
                   Final());
  EXPECT_TRUE(results.empty());
  ASSERT_EQ(log.Lines().size(), 1u);
  EXPECT_EQ(log.Lines()[0].text, "Duplicated call!");
  held[2](nullptr);
  // One null error: the duplicate neither started the second step again nor ended the chain early.
  EXPECT_EQ(results, Results(1));
}

TEST_F(AsyncTest, AStepStartsInsideTheCompletionBeforeIt) {
  std::string order;
  Async::Waterfall(
      std::string("abc"),
      [&](char name, Async::Callback next) {
        order += name;
        next(nullptr);
        order += static_cast<char>(name - 'a' + 'A');
      },
      [&](Async::Error) { order += '.'; });
  // Each step starts within next() of the one before, so the capitals, added after next() returns,
  // come out in reverse.
  EXPECT_EQ(order, "abc.CBA");
}

// Each step runs a chain of its own, as preloaders do, and all of it completes inside the call.
TEST_F(AsyncTest, LongChainsStayShallow) {
  for (const int parallel : {1, 10}) {
    Ints elements(2000);
    std::iota(elements.begin(), elements.end(), 0);
    Ints seen;
    int depth = 0;
    int deepest = 0;
    Async::Parallel(
        elements,
        [&](int element, Async::Callback done) {
          deepest = std::max(deepest, ++depth);
          seen.push_back(element);
          Async::Waterfall(
              Ints(50), [](int, Async::Callback next) { next(nullptr); }, std::move(done));
          --depth;
        },
        Final(), parallel);
    EXPECT_EQ(seen, elements);
    // Plain recursion would nest 2000 steps here. `seen` shows that limiting the depth does not
    // change the order.
    EXPECT_LT(deepest, 50);
  }
  EXPECT_EQ(results, Results(2));
}

TEST_F(AsyncTest, AnExceptionReachesTheStarterAndLosesNoFinishedStep) {
  Async::Waterfall(
      Ints{1, 2},
      [this](int element, Async::Callback next) {
        if (element == 2) throw std::runtime_error("step");
        held[1] = std::move(next);
      },
      Final());
  // Step 2 runs inside the completion of step 1, so its exception comes out of that call and the
  // final callback is not reached.
  EXPECT_THROW(held[1](nullptr), std::runtime_error);
  EXPECT_TRUE(results.empty());

  // Throwing after having completed does not stop the chain, however deep it is.
  Ints elements(200);
  EXPECT_THROW(Async::Waterfall(
                   elements,
                   [this](int, Async::Callback next) {
                     started.push_back(0);
                     next(nullptr);
                     throw std::runtime_error("late");
                   },
                   Final()),
               std::runtime_error);
  // All 200 steps ran and the chain ended once with success, although each step threw after
  // completing; the starter still gets an exception.
  EXPECT_EQ(started.size(), elements.size());
  EXPECT_EQ(results, Results(1));
}

}  // namespace
}  // namespace core
