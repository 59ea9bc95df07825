#include "core/Messenger.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/base/Log.h"

namespace core {
namespace {

class MessengerTest : public testing::Test {
 protected:
  ~MessengerTest() override { Messenger::Cleanup(); }
  std::vector<std::string> calls;
};

TEST_F(MessengerTest, ChangesDuringABroadcastShowFromTheNext) {
  const Callback<int> second = [&](int n) { calls.push_back("b" + std::to_string(n)); };
  const Callback<int> first = [&](int n) {
    calls.push_back("a" + std::to_string(n));
    if (n == 1) Messenger::RemoveListener("E", second);
  };
  Messenger::AddListener("E", first);
  Messenger::AddListener("E", second);
  Messenger::Broadcast("E", 1);
  Messenger::Broadcast("E", 2);
  EXPECT_THAT(calls, testing::ElementsAre("a1", "b1", "a2"));
}

TEST_F(MessengerTest, EachRemovalTakesOneOfTheSameHandler) {
  const Callback<int> handler = [&](int) { calls.push_back("x"); };
  Messenger::AddListener("E", handler);
  Messenger::AddListener("E", handler);
  Messenger::AddListener("F", handler);
  Messenger::RemoveListener("E", handler);
  Messenger::Broadcast("E", 0);
  EXPECT_EQ(calls.size(), 1u);
  Messenger::RemoveListener("E", handler);
  Messenger::Broadcast("E", 0);
  EXPECT_EQ(calls.size(), 1u);
  // The event is gone, so another signature may take its name.
  Messenger::AddListener("E", Callback<>([] {}));
  const engine::LogCapture log;
  Messenger::RemoveListener("F", Callback<int>([](int) {}));
  Messenger::RemoveListener("G", handler);
  EXPECT_TRUE(log.Contains("Listener not reigstered:F"));
  EXPECT_TRUE(log.Contains("type \"G\" but Messenger doesn't know"));
}

TEST_F(MessengerTest, RefusesOtherSignatures) {
  Messenger::AddListener("E", Callback<std::string, float>([](std::string, float) {}));
  EXPECT_THROW(Messenger::AddListener("E", Callback<>([] {})), Messenger::ListenerException);
  EXPECT_THROW(Messenger::RemoveListener("E", Callback<int>([](int) {})), Messenger::ListenerException);
  EXPECT_THROW(Messenger::Broadcast("E", 1), Messenger::BroadcastException);
  EXPECT_THROW(Messenger::Broadcast("E", "text", 1), engine::ConversionError);
  Messenger::Broadcast("E", engine::Value(), 1.0f);
  Messenger::Broadcast("nobody listens", 1, 2, 3);
}

TEST_F(MessengerTest, WhileTheBattleStepsOneFailureStopsNobodyElse) {
  static std::string errors;
  errors.clear();
  Messenger::onError = [](std::string_view event, const std::exception& error) {
    errors += engine::Format("{0}: {1}; ", event, error.what());
  };
  Messenger::AddListener("E", Callback<>([] { throw std::runtime_error("no"); }));
  Messenger::AddListener("E", Callback<>([&] { calls.push_back("second"); }));
  Messenger::Broadcast("E");
  Messenger::Broadcast("E", 1);
  Messenger::onError = nullptr;
  EXPECT_THAT(calls, testing::ElementsAre("second"));
  EXPECT_THAT(errors, testing::StartsWith("E: no; E: Broadcasting message"));
}

TEST_F(MessengerTest, CleanupKeepsPermanentEvents) {
  Messenger::MarkAsPermanent("Kept");
  Messenger::AddListener("Kept", Callback<>([&] { calls.push_back("kept"); }));
  Messenger::AddListener("Lost", Callback<>([&] { calls.push_back("lost"); }));
  Messenger::Cleanup();
  Messenger::Broadcast("Kept");
  Messenger::Broadcast("Lost");
  EXPECT_THAT(calls, testing::ElementsAre("kept"));
}

TEST_F(MessengerTest, AnEndingListenerMayRemoveOthers) {
  const Callback<> other([&] { calls.push_back("other"); });
  for (int i = 0; i < 8; ++i) {
    const std::string name = "E" + std::to_string(i);
    const std::shared_ptr<void> owner(nullptr, [=](void*) { Messenger::RemoveListener(name + "x", other); });
    Messenger::AddListener(name, Callback<>([owner] {}));
    Messenger::AddListener(name + "x", other);
  }
  const engine::LogCapture log;
  Messenger::Cleanup();
  Messenger::Broadcast("E0x");
  EXPECT_TRUE(calls.empty());
}

}  // namespace
}  // namespace core
