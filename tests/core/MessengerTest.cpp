/*
 * Checks how Messenger registers listeners under an event name, passes broadcasts on to them, and
 * reports mismatches. A Message constant ties a name to its argument types, so wrong calls through
 * it fail to compile, while two messages that share a name but not a signature collide at run
 * time. Messenger's state is global: each test ends with Cleanup, and a test that sets onError has
 * to reset it.
 */
#include "core/Messenger.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/base/Log.h"

namespace core {
namespace {

constexpr Message<int> kE{"E"};
constexpr Message<int> kF{"F"};
constexpr Message<int> kG{"G"};

class MessengerTest : public testing::Test {
 protected:
  ~MessengerTest() override { Messenger::Cleanup(); }
  std::vector<std::string> calls;
};

TEST_F(MessengerTest, ChangesDuringABroadcastShowFromTheNext) {
  // Declared before `first`, which captures it by reference in order to remove it.
  const Callback<int> second = [&](int n) { calls.push_back("b" + std::to_string(n)); };
  const Callback<int> first = [&](int n) {
    calls.push_back("a" + std::to_string(n));
    if (n == 1) Messenger::RemoveListener(kE, second);
  };
  Messenger::AddListener(kE, first);
  Messenger::AddListener(kE, second);
  Messenger::Broadcast(kE, 1);
  Messenger::Broadcast(kE, 2);
  // The removal happens during broadcast 1, which still reaches `second`; broadcast 2 no longer
  // does.
  EXPECT_THAT(calls, testing::ElementsAre("a1", "b1", "a2"));
}

TEST_F(MessengerTest, EachRemovalTakesOneOfTheSameHandler) {
  const Callback<int> handler = [&](int) { calls.push_back("x"); };
  Messenger::AddListener(kE, handler);
  Messenger::AddListener(kE, handler);
  Messenger::AddListener(kF, handler);
  Messenger::RemoveListener(kE, handler);
  Messenger::Broadcast(kE, 0);
  EXPECT_EQ(calls.size(), 1u);
  Messenger::RemoveListener(kE, handler);
  Messenger::Broadcast(kE, 0);
  EXPECT_EQ(calls.size(), 1u);
  // The event is gone, so another signature may take its name.
  Messenger::AddListener(Message<>{"E"}, Callback<>([] {}));
  const engine::LogCapture log;
  // A different lambda is not the registered handler, so nothing is removed and a line is logged.
  // For kG no listener was ever added, which gives another message.
  Messenger::RemoveListener(kF, Callback<int>([](int) {}));
  Messenger::RemoveListener(kG, handler);
  EXPECT_TRUE(log.Contains("Listener not reigstered:F"));
  EXPECT_TRUE(log.Contains("type \"G\" but Messenger doesn't know"));
}

// `Sends` is true if the event can be broadcast with these arguments, `Hears` if a listener with these
// parameters can be added to it.
template <class M, class... A>
concept Sends = requires(A... arguments) {
  Messenger::Broadcast(M{"E"}, arguments...);
};
template <class M, class... A>
concept Hears = requires(Callback<A...> listener) {
  Messenger::AddListener(M{"E"}, listener);
};

TEST_F(MessengerTest, OnlyTheDeclaredArgumentsCompile) {
  using Named = Message<int64_t, std::string>;
  // Arguments of a broadcast may convert, here int to int64_t and const char* to std::string, but
  // their number and order must fit.
  static_assert(Sends<Named, int, const char*>);
  static_assert(!Sends<Named, int> && !Sends<Named, const char*, int> &&
                !Sends<Named, int, const char*, int>);
  // A listener's types must match exactly apart from const reference: int does not stand in for
  // int64_t.
  static_assert(Hears<Named, int64_t, const std::string&>);
  static_assert(!Hears<Named, int, std::string> && !Hears<Named, int64_t> && !Hears<Named>);
}

// Scripts and designers name events at run time, so their arguments may still differ.
TEST_F(MessengerTest, RefusesOtherSignatures) {
  Messenger::AddListener(Message<std::string, float>{"E"},
                         Callback<std::string, float>([](std::string, float) {}));
  EXPECT_THROW(Messenger::AddListener(Message<>{"E"}, Callback<>([] {})), Messenger::ListenerException);
  EXPECT_THROW(Messenger::RemoveListener(kE, Callback<int>([](int) {})), Messenger::ListenerException);
  EXPECT_THROW(Messenger::Broadcast(kE, 1), Messenger::BroadcastException);
  // The number of arguments is right here, but an int arrives where the listener takes a float,
  // which is a ConversionError and not a BroadcastException.
  EXPECT_THROW(Messenger::Broadcast(Message<std::string, int>{"E"}, "text", 1), engine::ConversionError);
  // An empty Value is accepted for the std::string parameter.
  Messenger::Broadcast(Message<engine::Value, float>{"E"}, engine::Value(), 1.0f);
  // An event without listeners is ignored, whatever its arguments.
  Messenger::Broadcast(Message<int, int, int>{"nobody listens"}, 1, 2, 3);
}

TEST_F(MessengerTest, WhileTheBattleStepsOneFailureStopsNobodyElse) {
  // Static, so that the handler below can use it without capturing anything.
  static std::string errors;
  errors.clear();
  Messenger::onError = [](std::string_view event, const std::exception& error) {
    errors += engine::Format("{0}: {1}; ", event, error.what());
  };
  Messenger::AddListener(Message<>{"E"}, Callback<>([] { throw std::runtime_error("no"); }));
  Messenger::AddListener(Message<>{"E"}, Callback<>([&] { calls.push_back("second"); }));
  Messenger::Broadcast(Message<>{"E"});
  // The int does not fit the listeners without parameters. With onError set, the mismatch is
  // reported there instead of being thrown.
  Messenger::Broadcast(kE, 1);
  // Left in place, the handler would swallow the exceptions that other tests expect.
  Messenger::onError = nullptr;
  EXPECT_THAT(calls, testing::ElementsAre("second"));
  EXPECT_THAT(errors, testing::StartsWith("E: no; E: Broadcasting message"));
}

TEST_F(MessengerTest, CleanupKeepsPermanentEvents) {
  Messenger::MarkAsPermanent("Kept");
  Messenger::AddListener(Message<>{"Kept"}, Callback<>([&] { calls.push_back("kept"); }));
  Messenger::AddListener(Message<>{"Lost"}, Callback<>([&] { calls.push_back("lost"); }));
  Messenger::Cleanup();
  Messenger::Broadcast(Message<>{"Kept"});
  Messenger::Broadcast(Message<>{"Lost"});
  EXPECT_THAT(calls, testing::ElementsAre("kept"));
}

TEST_F(MessengerTest, AnEndingListenerMayRemoveOthers) {
  const Callback<> other([&] { calls.push_back("other"); });
  // Several pairs, so that the check does not hang on the order in which Cleanup visits the
  // events.
  for (int i = 0; i < 8; ++i) {
    const std::string name = "E" + std::to_string(i);
    // A shared_ptr built from nullptr with a deleter still runs that deleter when its last copy
    // goes. The listener below holds that copy after this round, so destroying the listener calls
    // RemoveListener in the middle of Cleanup.
    const std::shared_ptr<void> owner(
        nullptr, [=](void*) { Messenger::RemoveListener(Message<>{name + "x"}, other); });
    Messenger::AddListener(Message<>{name}, Callback<>([owner] {}));
    Messenger::AddListener(Message<>{name + "x"}, other);
  }
  const engine::LogCapture log;
  Messenger::Cleanup();
  Messenger::Broadcast(Message<>{"E0x"});
  EXPECT_TRUE(calls.empty());
}

}  // namespace
}  // namespace core
