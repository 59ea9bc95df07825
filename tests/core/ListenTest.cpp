/*
 * Checks that a component's subscriptions end with the component, both on the global Messenger and
 * on an engine::Event. Hearer subscribes the same method to both and writes its object's name and
 * the number to `calls`; Raise sends one number through both channels. Through `ends` a Hearer can
 * destroy another object in the middle of a delivery.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "core/Messenger.h"
#include "engine/World.h"
#include "engine/base/Log.h"

namespace core {
namespace {

constexpr Message<int32_t> kNumber{"Number"};
std::vector<std::string> calls;

class Hearer : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<Hearer>& type) { type.Name("Test.Hearer").Base<Component>(); }
  void ListenTo(engine::Event<int32_t>& event) {
    // Subscribing twice must not deliver twice: one Raise in the tests gives one call for each
    // channel, not two.
    for (int twice = 0; twice < 2; ++twice) {
      Listen(kNumber, &Hearer::OnMessage);
      Listen(event, &Hearer::OnMessage);
    }
  }
  void Stop(engine::Event<int32_t>& event) {
    StopListening(kNumber, &Hearer::OnMessage);
    StopListening(event, &Hearer::OnMessage);
  }
  void OnMessage(int32_t number) {
    calls.push_back(GetSceneObject().GetName() + std::to_string(number));
    if (ends) engine::Service<engine::World>().Destroy(*ends);
  }
  engine::Ref<engine::SceneObject> ends;
};

class ListenTest : public testing::Test {
 protected:
  ListenTest() {
    engine::Registry::Add<Hearer>();
    // `calls` is global and would otherwise still hold the entries of the test before.
    calls.clear();
  }
  ~ListenTest() override { Messenger::Cleanup(); }
  Hearer& Make(const char* name) {
    Hearer& hearer = world.CreateObject(name).AddComponent<Hearer>();
    hearer.ListenTo(event);
    return hearer;
  }
  void Raise(int32_t number) {
    Messenger::Broadcast(kNumber, number);
    event(number);
  }
  engine::World world;
  engine::Event<int32_t> event;
};

TEST_F(ListenTest, NoEventReachesADestroyedComponent) {
  Hearer& first = Make("a");
  // "a" subscribed first and so hears the message first, in time to destroy "b" before its turn.
  first.ends = &Make("b").GetSceneObject();
  // It ends while the message is on its way to it.
  Messenger::Broadcast(kNumber, 1);
  first.ends = nullptr;
  event(2);
  EXPECT_THAT(calls, testing::ElementsAre("a1", "a2"));
  // Nothing is kept of it once its memory is gone.
  world.Frame(0.1);
  world.Destroy(first.GetSceneObject());
  world.Frame(0.1);
  Raise(3);
  EXPECT_EQ(calls.size(), 2u);
  // Another signature for "Number" is accepted only if no listener of the old one remains. In the
  // same way, a Size() of 1 below counts just the new handler.
  Messenger::AddListener(Message<>{"Number"}, Callback<>([] {}));
  event.Add([](int32_t) {});
  EXPECT_EQ(event.Size(), 1u);
}

TEST_F(ListenTest, AComponentMayStopEarlier) {
  Hearer& hearer = Make("a");
  Raise(1);
  EXPECT_THAT(calls, testing::ElementsAre("a1", "a1"));
  const engine::LogCapture log;
  hearer.Stop(event);
  hearer.Stop(event);
  Raise(2);
  EXPECT_EQ(calls.size(), 2u);
  // The second Stop finds nothing to remove, and that is neither logged nor an error.
  EXPECT_TRUE(log.Lines().empty());
}

// The same for delegates that are kept by hand.
TEST_F(ListenTest, ADelegateKnowsThatItsReceiverIsGone) {
  Hearer& hearer = world.CreateObject("a").AddComponent<Hearer>();
  const Callback<int32_t> call(&hearer, &Hearer::OnMessage);
  Messenger::AddListener(kNumber, call);
  world.Destroy(hearer.GetSceneObject());
  EXPECT_FALSE(call);
  // Calling the dead delegate does nothing. It is still registered with Messenger, so Raise checks
  // the same through a broadcast.
  call(1);
  Raise(2);
  EXPECT_TRUE(calls.empty());
}

}  // namespace
}  // namespace core
