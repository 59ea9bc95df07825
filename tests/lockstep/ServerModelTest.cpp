// Battles over a simulated server and network, with all errors that a network can cause.
#include <random>
#include <thread>

#include "tests/lockstep/TestBattle.h"

namespace battle {
namespace {

using State = LockstepManager::State;

class ServerModelTest : public LockstepTest, public testing::WithParamInterface<uint32_t> {
 protected:
  int32_t Draw(int32_t count) { return static_cast<int32_t>(random() % static_cast<uint32_t>(count)); }

  // One more frame of the battle, and whether the client hears of it.
  void Confirm(int32_t fate) {
    Json frame = FrameJson(static_cast<int32_t>(history.size()), static_cast<int64_t>(random() % 10'001));
    // What the client sent is in it, unless it is still on its way.
    if (fate % 2 != 0) {
      for (const Json& upload : std::exchange(connection->uploads, {})) {
        for (const Json& input : upload["inputs"].Elements()) {
          InputsOf(frame).Add(input);
          if (input["key"].ToInt32() == 0) attack = input["storageValue"].ToInt64();
        }
      }
    }
    history.push_back(frame);
    for (const Json& input : InputsOf(frame)) charges.push_back(input["storageValue"].ToInt64());
    ends.push_back(charges.size());
    if (fate == 0) return;
    if (fate == 1) frame = Json::Object({{"frameID", frame["frameID"]}, {"playerInputs", "garbled"}});
    connection->push(frame);
    if (fate == 2) connection->push(frame);
  }

  // Answers the heartbeats and one of the requests for frames, of an old connection or battle too: whole,
  // short, with a frame that can't be read, or never.
  void Answer(int32_t fate) {
    const auto time = static_cast<int32_t>(history.size()) * 50;
    for (const auto& [body, handler] : std::exchange(connection->heartbeats, {}))
      handler(Json::Object({{"sendTime", time}}), 1);
    std::move(connection->fetches.begin(), connection->fetches.end(), std::back_inserter(asked));
    connection->fetches.clear();
    if (asked.empty()) return;
    std::swap(asked.back(), asked[static_cast<size_t>(Draw(static_cast<int32_t>(asked.size())))]);
    const auto [body, handler] = std::move(asked.back());
    asked.pop_back();
    if (fate == 4) return;
    ASSERT_GT(body["length"].ToInt32(), 0);
    const int32_t from = body["frameID"].ToInt32();
    const int32_t end = std::min(from + body["length"].ToInt32(), static_cast<int32_t>(history.size()));
    Json frames = Json::Array();
    for (int32_t i = from; i < end; ++i) {
      if (fate == 0 && Draw(10) == 0) continue;
      frames.Elements().Add(fate == 1 && Draw(10) == 0 ? Json("garbled") : history[static_cast<size_t>(i)]);
    }
    handler(fate == 2 ? Json::Object({{"code", 500}}) : Json::Object({{"frames", frames}}));
    if (fate == 3) handler(Json::Object({{"frames", frames}}));
  }

  void Reconnect() {
    std::move(connection->fetches.begin(), connection->fetches.end(), std::back_inserter(asked));
    connection = std::make_shared<TestConnection>();
    manager->SetReplicator(connection);
  }

  // What ran is how the server's history begins.
  void Check() {
    const auto ran = static_cast<size_t>(manager->frameID);
    ASSERT_LE(ran, history.size());
    ASSERT_EQ(battle.applied.size(), ran == 0 ? 0 : ends[ran - 1]);
    ASSERT_TRUE(std::equal(battle.applied.begin(), battle.applied.end(), charges.begin()));
  }

  std::mt19937 random{GetParam()};
  std::vector<Json> history;
  std::vector<int64_t> charges;  // of all its inputs
  std::vector<size_t> ends;      // how many of them there are up to each frame
  int64_t attack = 0;            // the newest that the server knows
  std::vector<std::pair<Json, ReplicatorConnection::Handler>> asked;
};

TEST_P(ServerModelTest, RunsEveryFrameOnceAndInOrder) {
  const engine::LogCapture log;
  for (int battles = 0; battles < 4; ++battles) {
    history.clear();
    charges.clear();
    ends.clear();
    battle.applied.clear();
    battleValues.mframeCount = Draw(3);
    manager->RegisterFrameReceiver();
    Start();
    for (int i = 0; i < 400; ++i) {
      switch (Draw(40)) {
        case 0:
          Reconnect();
          break;
        case 1:  // the same battle goes on after a new start of the stage
          battleValues.reConnectRoom = true;
          Start();
          break;
        case 2:  // or the program has forgotten all of it
          Complete();
          battle.applied.clear();
          battleValues.reConnectRoom = true;
          manager->RegisterFrameReceiver();
          Start();
          break;
        case 3:  // away for a while
          for (int j = Draw(200); j > 0; --j) Confirm(0);
          break;
        default:
          Confirm(Draw(30));
      }
      if (Draw(4) == 0) Answer(Draw(10));
      Press(BattleKeyType::Attack, i);
      Pass(Draw(120));
      ASSERT_NO_FATAL_FAILURE(Check());
    }
    // Once the network is well again, the battle goes on.
    for (int i = 0; i < 300; ++i) {
      Confirm(9);
      do Answer(9);
      while (!asked.empty());
      Pass(50);
      ASSERT_NO_FATAL_FAILURE(Check());
    }
    EXPECT_EQ(manager->GetState(), State::NormalPlay);
    EXPECT_LE(history.size() - static_cast<size_t>(manager->frameID), 4u);
    // Whatever was lost meanwhile, the key's last state has arrived.
    EXPECT_EQ(attack, 399);
    Complete();
  }
}
INSTANTIATE_TEST_SUITE_P(Seeds, ServerModelTest, testing::Range(1u, 13u));

// Frames and heartbeats arrive on a thread of their own.
TEST_F(LockstepTest, ReceivesWhileItRuns) {
  constexpr int32_t kFrames = 3000;
  manager->saveInputsToLog = true;
  Start();
  Pass(1);
  std::thread receiver([push = connection->push, beat = connection->heartbeats.at(0).second] {
    for (int32_t i = 0; i < 2 * kFrames; ++i) {
      push(FrameJson(i, i));
      if (i % 50 == 0) beat(Json::Object({{"sendTime", i * 50}}), 5);
    }
  });
  while (manager->frameID < kFrames) {
    Press(BattleKeyType::Attack, manager->frameID);
    Pass(10);
    ASSERT_LE(manager->GetLatestServerFrameID(), 2 * kFrames);
  }
  // What comes in while the battle ends is of no use to the next.
  Complete();
  receiver.join();
  Start();
  Pass(60);
  EXPECT_EQ(manager->frameID, 0);
  for (int32_t i = 0; i < kFrames; ++i) ASSERT_EQ(battle.applied[static_cast<size_t>(i)], i);
}

}  // namespace
}  // namespace battle
