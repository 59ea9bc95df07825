/*
 * Drives a whole LockstepManager with a hand-set clock and a connection that only records what it
 * gets. Press and AddInput feed it, Push delivers frames of the server, and Pass lets time go by,
 * in which the manager sends inputs and runs ticks. Frames that were skipped make it fetch them
 * and catch up. The tests then compare the uploads, the inputs that come back in frames, and the
 * frame number. Much of it is about breaks: the server must end up with the newest state of each
 * key, no event may get lost or be applied twice, and each client must draw the same random
 * numbers.
 */
#include "core/MessengerEvents.h"
#include "lockstep/loop/LockstepManager.h"

#include "core/TimeInfoManager.h"
#include "engine/ObjectPool.h"
#include "tests/lockstep/TestBattle.h"

namespace battle {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;

TEST_F(LockstepTest, StepsInOneOrder) {
  std::vector<std::string> calls;
  // Makes a callback that takes whatever arguments its place passes and writes down one name.
  const auto note = [&](const char* what) { return [&calls, what](auto&&...) { calls.push_back(what); }; };
  battle.players = 1;
  battle.room = [&] { calls.push_back("room"); };
  // Filled in the reverse of the expected order, so the result can't come from the order of
  // adding.
  const std::pair<BattleList, const char*> lists[] = {{BattleList::CaptureCenter, "center"},
                                                      {BattleList::WeaponBoxes, "box"},
                                                      {BattleList::Weapons, "weapon"},
                                                      {BattleList::Foods, "food"},
                                                      {BattleList::Fighters, "fighter"}};
  for (const auto& [list, name] : lists) battle.Add(list, name).step = note(name);
  manager->RegisterInputNetEvent(10001, note("event"));
  // 500 raw is 0.05 seconds, one tick. The timer was set before the start, so it is due when the
  // second tick begins, ahead of everything else in it.
  const auto timer = core::TimeInfoManager::StartLTimer(500, note("timer"));
  Start();
  manager->AddInput(10001, Json::Object());
  Pass(50);
  Pass(50);
  // The timer's callback writes into calls, a local of this test.
  core::TimeInfoManager::StopLTimer(timer);
  EXPECT_THAT(calls, ElementsAre("event", "room", "fighter", "food", "weapon", "box", "center", "timer",
                                 "room", "fighter", "food", "weapon", "box", "center"));
  EXPECT_EQ(manager->frameID, 2);
  EXPECT_EQ(battleValues.frameID, 2);
  EXPECT_EQ(LockstepManager::Time(), LFloat::FromRaw(1000));
}

TEST_F(LockstepTest, OfflineRunsAtMostOneTickAFrame) {
  battle.players = 1;
  battleValues.mframeCount = 3;
  Start();
  for (const int32_t ticks : {0, 0, 0, 1, 1, 1, 2}) {  // 0.015 s are left over after the fourth frame
    Pass(16);
    EXPECT_EQ(manager->frameID, ticks);
  }
  // Even 200 ms run a single tick, though the margin of 3 is set. About 0.16 seconds stay over,
  // which the three passes of 0 ms after the pause turn into three more ticks.
  Pass(200);
  EXPECT_EQ(manager->frameID, 3);
  // Time that is left over waits for the end of a pause.
  world.GetTime().scale = 0;
  Pass(16);
  EXPECT_EQ(manager->frameID, 3);
  world.GetTime().scale = 1;
  for (int i = 0; i < 3; ++i) Pass(0);
  EXPECT_EQ(manager->frameID, 6);
}

// The others may have left while the battle was loading; the server goes on all the same.
TEST_F(LockstepTest, OfflineTheServersFramesDoNotCount) {
  battle.players = 1;
  // Frames may come before the start and after it. With one player neither kind runs, and only the
  // elapsed time makes a tick.
  Push(0, 5);
  Start();
  Push(5, 5);
  Pass(50);
  EXPECT_EQ(manager->frameID, 1);
  Complete();
  // With two players the manager is online, and the same kind of frames run as they come.
  battle.players = 2;
  manager->RegisterFrameReceiver();
  Push(0, 3);
  Start();
  Pass(50);
  EXPECT_EQ(manager->frameID, 3);
}

TEST_F(LockstepTest, AnErrorOrAnEndStaysWithItsObject) {
  const engine::LogCapture log;
  battle.players = 1;
  Stepper& bad = battle.Add(BattleList::Fighters, "bad");
  Stepper& victim = battle.Add(BattleList::Fighters, "victim");
  Stepper& last = battle.Add(BattleList::Fighters, "last");
  int late = 0;
  // In one tick this fighter removes the next one, adds another and fails. The removed one must
  // not step any more, the added one not yet, and the last one must step as usual. The tick itself
  // still counts.
  bad.step = [&](Stepper&) {
    world.Destroy(victim.GetSceneObject());
    battle.Add(BattleList::Fighters, "new").step = [&](Stepper&) { ++late; };
    throw std::runtime_error("broken");
  };
  victim.step = [](Stepper&) { FAIL(); };
  Start();
  Pass(50);
  EXPECT_TRUE(log.Contains("Frame 0: Test.Stepper on [bad]: broken"));
  EXPECT_NE(last.value, 0);
  EXPECT_EQ(late, 0);
  EXPECT_EQ(manager->frameID, 1);
}

TEST_F(LockstepTest, AHoldCountsForItsOwnStage) {
  // There is nothing to hold before a stage has started.
  EXPECT_FALSE(manager->HoldPaused());
  Start();
  auto old = manager->HoldPaused();
  EXPECT_TRUE(manager->IsPaused());
  Start();
  EXPECT_FALSE(manager->IsPaused());
  const auto hold = manager->HoldPaused();
  // This hold belongs to the stage before. Letting go of it must not end the pause that the
  // current stage has.
  old.reset();
  EXPECT_TRUE(manager->IsPaused());
}

TEST_F(LockstepTest, OnlineHoldsFramesBack) {
  // Two frames are held back as a margin against an uneven connection.
  battleValues.mframeCount = 2;
  Start();
  struct Case {
    int32_t pushed, ms, ran, delay, miss;
  };
  int32_t next = 0, ran = 0;
  // Of the first 5 frames 3 run at once and 2 wait. They are then used up one at a time as tick
  // times go by, while delayNetwork rises to 2. When the next tick finds none left, miss goes up.
  // Of the 32 that follow, one pass runs 20 and the next 10, and 2 are held back again.
  for (const Case& c :
       {Case{5, 1, 3, 0, 0},  // more than the margin wait: at once
        Case{0, 50, 0, 0, 0}, Case{0, 10, 1, 1, 0}, Case{0, 60, 1, 1, 0}, Case{0, 60, 0, 2, 0},
        Case{0, 60, 0, 2, 1}, Case{32, 1, 20, 0, 1}, Case{0, 1, 10, 0, 1}, Case{0, 1, 0, 0, 1}}) {
    Push(next, c.pushed);
    next += c.pushed;
    Pass(c.ms);
    ran += c.ran;
    EXPECT_EQ(manager->frameID, ran);
    EXPECT_EQ(battleValues.delayNetwork, c.delay);
    EXPECT_EQ(battleValues.miss, c.miss);
  }
}

TEST_F(LockstepTest, StampsInputsForAComingFrame) {
  battleValues.mframeCount = 2;
  Start();
  const auto upload = [&] {
    Json inputs = Json::Array();
    for (const Json& input : connection->uploads.at(0)["inputs"].Elements())
      inputs.Elements().Add(input["key"]);
    return connection->uploads[0]["frameID"].ToText() + inputs.Write();
  };
  manager->ExecuteOneDefaultFrame();
  Press(BattleKeyType::Skill);
  Pass(60);
  // One tick has run, so the next is 1. With the margin of 2 and one more for the way, the input
  // is meant for frame 4.
  EXPECT_EQ(upload(), "4[2]");

  // From inside two ticks of one batch.
  battle.room = [&] { Press(manager->frameID == 1 ? BattleKeyType::Attack : BattleKeyType::Move); };
  // Four frames with a margin of 2 let ticks 1 and 2 run, and each of them presses a key.
  Push(1, 4);
  Pass(0);
  battle.room = nullptr;
  connection->uploads.clear();
  Push(5, 1);
  Pass(0);
  // Both keys go out together before tick 3: 3 + 2 + 1 = 6. Had the batch sent something itself,
  // the first upload would look different.
  EXPECT_EQ(upload(), "6[0,1]");
}

TEST_F(LockstepTest, AReleaseIsNotLostBehindAPressThatWaits) {
  Start();
  manager->ExecuteOneDefaultFrame();
  Press(BattleKeyType::Attack, 0, BattleKeyState::KeyUp);
  Pass(60);
  // In two ticks of one batch, between which nothing is sent.
  battle.room = [&] {
    Press(BattleKeyType::Attack, 0, manager->frameID == 1 ? BattleKeyState::KeyDown : BattleKeyState::KeyUp);
  };
  Push(1, 2);
  Pass(0);
  battle.room = nullptr;
  Pass(60);
  ASSERT_EQ(connection->uploads.size(), 2u);
  // The first upload already said that the key is up. Compared with that alone the last release
  // would be no news, yet the press between them has to be followed by one.
  EXPECT_EQ(connection->uploads[1]["inputs"][size_t{0}]["state"].ToInt32(), 2);
}

TEST_F(LockstepTest, SendsInputsOnceAndDirectionsWithTheServersFrames) {
  Start();
  manager->ExecuteOneDefaultFrame();
  // The server's clock has not started: only the flush before a tick sends, and it keeps directions back.
  Press(BattleKeyType::ChangeDir);
  Press(BattleKeyType::Attack);
  Pass(10);
  EXPECT_TRUE(connection->uploads.empty());
  Pass(60);
  ASSERT_EQ(connection->uploads.size(), 1u);
  // Attack is key 0 and goes alone; the direction, key 3, waits.
  EXPECT_EQ(connection->uploads[0].Write(),
            R"({"clientGuid":77,"playerID":1,"frameID":2,"inputs":[{"key":0,"state":1,"dirX":0,"dirZ":0,)"
            R"("storageValue":0}]})");

  // A frame numbered -1 plays nothing, but it starts the server's clock, and now the direction may
  // go.
  connection->push(Json::Parse(R"({"frameID":-1,"playerInputs":[]})"));
  Pass(1);
  ASSERT_EQ(connection->uploads.size(), 2u);
  EXPECT_EQ(connection->uploads[1]["inputs"].Write(),
            R"([{"key":3,"state":1,"dirX":0,"dirZ":0,"storageValue":0}])");
  connection->uploads.clear();
  // 14 ticks of 50 ms later, the input is stamped with frame 14, although this client has run far
  // fewer.
  clock.Advance(std::chrono::milliseconds(14 * 50));
  Press(BattleKeyType::Move);
  Pass(0);
  ASSERT_EQ(connection->uploads.size(), 1u);
  EXPECT_EQ(connection->uploads[0]["frameID"].ToInt32(), 14);
  // Inputs that were sent before for the same tick don't go out again.
  EXPECT_EQ(connection->uploads[0]["inputs"].Write(),
            R"([{"key":1,"state":1,"dirX":0,"dirZ":0,"storageValue":0}])");
  // The same press again is no news, an event always is.
  Push(1, 1);
  Pass(1);
  connection->uploads.clear();
  Press(BattleKeyType::Move);
  Pass(60);
  EXPECT_TRUE(connection->uploads.empty());
  manager->AddInput(10001, {});
  Pass(60);
  manager->AddInput(10001, {});
  Pass(60);
  EXPECT_EQ(connection->uploads.size(), 2u);
}

// Adds a server that returns uploads in its frames. next_ is the number of its next frame; a test
// that raises it without a frame makes a gap, which the manager has to fill by fetching. got lists
// the keys that reached the server as key:state, with Attack 0, Move 1, Skill 2 and ChangeDir 3,
// and with 0 for none, 1 for down and 2 for up.
class LostInputTest : public LockstepTest {
 protected:
  // Frames of the server, which brings back what it got on this connection.
  void Confirm(int32_t count) {
    for (; count > 0; --count) {
      Json frame = EmptyFrame(next_++);
      Json inputs = Json::Array();
      // Taking the uploads away makes sure that each comes back once. They all go into the first
      // of these frames, and later ones hold only what was sent since.
      for (const Json& upload : std::exchange(connection->uploads, {})) {
        for (const Json& input : upload["inputs"].Elements()) {
          inputs.Elements().Add(input);
          // Events have no key and are left out of got.
          if (input.Members().Contains("key"))
            got.push_back(input["key"].ToText() + ":" + input["state"].ToText());
        }
      }
      frame["playerInputs"].Elements().Add(Json::Object({{"playerID", 1}, {"inputs", inputs}}));
      connection->push(frame);
      Pass(50);
    }
  }
  // What was uploaded to the old connection and not confirmed yet is gone with it.
  void Reconnect() {
    connection = std::make_shared<TestConnection>();
    manager->SetReplicator(connection);
  }
  std::vector<std::string> got;
  int32_t next_ = 0;
};

TEST_F(LostInputTest, TheNewestStateOfAKeyArrivesAfterABreak) {
  const auto up = BattleKeyState::KeyUp;
  Start();
  Confirm(2);
  Press(BattleKeyType::Move);
  Press(BattleKeyType::Skill);
  Pass(50);
  Confirm(2);
  EXPECT_THAT(std::exchange(got, {}), ElementsAre("1:1", "2:1"));

  // Sent, but lost with its connection; then released while there is none.
  Press(BattleKeyType::Attack);
  Pass(60);
  EXPECT_EQ(connection->uploads.size(), 1u);
  manager->SetReplicator(nullptr);
  Press(BattleKeyType::Move, 0, up);
  Pass(200);
  Reconnect();
  Confirm(5);
  EXPECT_THAT(std::exchange(got, {}), testing::UnorderedElementsAre("0:1", "1:2"));

  // While frames are caught up. What was tapped meanwhile is as it was.
  ++next_;
  Confirm(1);
  EXPECT_EQ(manager->GetState(), LockstepManager::State::ReplayCatchingUp);
  Press(BattleKeyType::Move);
  // Attack was down before and is down after, so there is nothing to tell. Only Move, released
  // before, has a new state.
  Press(BattleKeyType::Attack, 0, up);
  Press(BattleKeyType::Attack);
  Pass(10);
  // next_ has moved on by two since the gap, so the skipped frame is next_ - 2.
  connection->fetches.at(0).second(Json::Object({{"frames", Json::Array({EmptyFrame(next_ - 2)})}}));
  Confirm(5);
  EXPECT_THAT(got, ElementsAre("1:1"));
}

TEST_F(LostInputTest, AReleaseThatMissedFramesBringIsNotSentAgain) {
  for (const bool isReceived : {true, false}) {
    Start();
    next_ = 0;
    Confirm(2);
    Press(BattleKeyType::Attack);
    Pass(50);
    Confirm(2);
    got.clear();
    Press(BattleKeyType::Attack, 0, BattleKeyState::KeyUp);
    Pass(60);
    // This frame takes a number but is not pushed, so it can only come as an answer to a fetch.
    Json missed = EmptyFrame(next_++);
    if (isReceived) {
      const Json inputs = connection->uploads.at(0)["inputs"];
      missed["playerInputs"].Elements().Add(Json::Object({{"playerID", 1}, {"inputs", inputs}}));
    }
    Reconnect();
    Confirm(1);
    ASSERT_EQ(manager->GetState(), LockstepManager::State::ReplayCatchingUp);
    Pass(10);
    connection->fetches.at(0).second(Json::Object({{"frames", Json::Array({missed})}}));
    Confirm(5);
    // If the missed frame brings the release, sending it again would make a second one. If it
    // doesn't, the release was lost and has to go out once more.
    EXPECT_EQ(got.size(), isReceived ? 0 : 1);
    Complete();
    manager->RegisterFrameReceiver();
  }
}

// Frames from before the break may still wait when the new connection is there. They don't tell what the
// server has received since.
TEST_F(LostInputTest, AReleaseIsNotSentAgainBeforeFramesOfTheNewConnection) {
  Start();
  Confirm(2);
  Press(BattleKeyType::Attack);
  Pass(50);
  Confirm(2);
  got.clear();
  // With this margin the two frames pushed next are still waiting when the connection changes.
  battleValues.mframeCount = 2;
  for (int32_t i = 0; i < 2; ++i) connection->push(EmptyFrame(next_++));
  Press(BattleKeyType::Attack, 0, BattleKeyState::KeyUp);
  Pass(60);
  Json missed = EmptyFrame(next_++);
  const Json inputs = connection->uploads.at(0)["inputs"];
  missed["playerInputs"].Elements().Add(Json::Object({{"playerID", 1}, {"inputs", inputs}}));
  Reconnect();
  Pass(200);
  // Running the old frames must not lead to a repeat: they were made before the release could have
  // arrived.
  EXPECT_TRUE(connection->uploads.empty());
  battleValues.mframeCount = 0;
  Confirm(1);
  ASSERT_EQ(manager->GetState(), LockstepManager::State::ReplayCatchingUp);
  Pass(10);
  connection->fetches.at(0).second(Json::Object({{"frames", Json::Array({missed})}}));
  Confirm(5);
  // The missed frame shows that the server has had the release, so it isn't sent at all.
  EXPECT_THAT(got, testing::IsEmpty());
}

// The missed frames may hold any of the states that were sent before the break. The last release may also
// have gone out over a second connection, which broke, too.
TEST_F(LostInputTest, TheLastReleaseArrivesWhateverMissedFramesBring) {
  // Up, down and up are sent one after another, and the first 0 to 3 of them reach the server.
  // Only when all three did is nothing left to send. With one received, the server's state looks
  // like the newest, but it is the first release and not the last.
  for (const bool breaksTwice : {false, true}) {
    for (size_t received = 0; received <= 3; ++received) {
      SCOPED_TRACE(std::to_string(received) + (breaksTwice ? " received, two breaks" : " received"));
      Start();
      next_ = 0;
      Confirm(2);
      Press(BattleKeyType::Move);
      Pass(50);
      Confirm(2);
      got.clear();
      std::vector<Json> sent;
      for (const auto state : {BattleKeyState::KeyUp, BattleKeyState::KeyDown, BattleKeyState::KeyUp}) {
        // The last release then goes out over a connection of its own, which breaks as well.
        if (breaksTwice && sent.size() == 2) Reconnect();
        Press(BattleKeyType::Move, 0, state);
        Pass(60);
        sent.push_back(connection->uploads.back()["inputs"]);
      }
      Json frames = Json::Array();
      for (size_t i = 0; i < 3; ++i) {
        Json frame = EmptyFrame(next_++);
        // The first of the three missed frames carry what was received; the others are empty.
        if (i < received)
          frame["playerInputs"].Elements().Add(Json::Object({{"playerID", 1}, {"inputs", sent[i]}}));
        frames.Elements().Add(frame);
      }
      Reconnect();
      Confirm(1);
      ASSERT_EQ(manager->GetState(), LockstepManager::State::ReplayCatchingUp);
      Pass(10);
      connection->fetches.at(0).second(Json::Object({{"frames", frames}}));
      Confirm(5);
      EXPECT_THAT(got, testing::ElementsAreArray(std::vector<std::string>(received == 3 ? 0 : 1, "1:2")));
      Complete();
      manager->RegisterFrameReceiver();
    }
  }
}

TEST_F(LostInputTest, AnEqualOlderStateDoesNotConfirmAKey) {
  Start();
  Confirm(2);
  for (const auto state : {BattleKeyState::KeyUp, BattleKeyState::KeyDown, BattleKeyState::KeyUp}) {
    Press(BattleKeyType::Attack, 0, state);
    Pass(60);
  }
  ASSERT_EQ(connection->uploads.size(), 3u);
  const std::vector later(connection->uploads.begin() + 1, connection->uploads.end());
  // Leaves only the first release for the server to return. It equals the newest state, but the
  // press and the second release are still under way.
  connection->uploads.resize(1);
  Confirm(1);
  EXPECT_TRUE(manager->IsOnItsWay(BattleKeyType::Attack));
  connection->uploads = later;
  Confirm(1);
  // Now the newest state itself has come back.
  EXPECT_FALSE(manager->IsOnItsWay(BattleKeyType::Attack));
}

// A direction waits for the server's clock, while the connection breaks.
TEST_F(LostInputTest, ALostDirectionDoesNotReplaceANewerOne) {
  Start();
  Confirm(2);
  // The charge serves as a mark to tell the two directions apart.
  Press(BattleKeyType::ChangeDir, 1);
  Pass(50);
  ASSERT_EQ(connection->uploads.size(), 1u);
  Press(BattleKeyType::ChangeDir, 2);
  Reconnect();
  // Skips one frame, so the new connection begins with a gap. The frame pushed next doesn't count
  // up next_, which is done after the answer.
  ++next_;
  connection->push(EmptyFrame(next_));
  Pass(0);
  Pass(60);
  connection->fetches.at(0).second(Json::Object({{"frames", Json::Array({EmptyFrame(next_ - 1)})}}));
  ++next_;
  std::vector<int64_t> charges;
  for (int i = 0; i < 5; ++i) {
    // Collects the uploads before Confirm takes them away.
    for (const Json& upload : connection->uploads) {
      for (const Json& input : upload["inputs"].Elements())
        charges.push_back(input["storageValue"].ToInt64());
    }
    Confirm(1);
  }
  // The first direction was lost with its connection. Sent again, it would turn the player back to
  // where the stick no longer points.
  EXPECT_THAT(charges, ElementsAre(2));
}

// The key is then as it was before, but a release alone strikes. Releases without a press do nothing.
TEST_F(LostInputTest, ATapDuringAnOutageArrivesAfterwards) {
  Start();
  Confirm(2);
  Press(BattleKeyType::Attack, 0, BattleKeyState::KeyUp);
  Confirm(2);
  for (const bool isCutOff : {true, false}) {
    for (const auto first : {BattleKeyState::KeyDown, BattleKeyState::KeyUp}) {
      SCOPED_TRACE(engine::Format("{0} {1}", isCutOff, static_cast<int32_t>(first)));
      got.clear();
      if (isCutOff) {
        manager->SetReplicator(nullptr);
      } else {
        // The connection stays, but a skipped frame makes the manager catch up, during which
        // inputs wait likewise.
        ++next_;
        Confirm(1);
        ASSERT_EQ(manager->GetState(), LockstepManager::State::ReplayCatchingUp);
      }
      for (const auto state : {first, BattleKeyState::KeyUp}) {
        Press(BattleKeyType::Attack, 0, state);
        Pass(100);
      }
      if (isCutOff) {
        Reconnect();
      } else {
        const Json missed = Json::Array({EmptyFrame(next_ - 2)});
        connection->fetches.back().second(Json::Object({{"frames", missed}}));
      }
      Confirm(5);
      // Press and release end where they began, yet one input has to arrive, or the tap would be
      // lost. Two releases in a row bring nothing.
      EXPECT_EQ(got.size(), first == BattleKeyState::KeyDown ? 1 : 0);
    }
  }
}

// The stick was pushed before the missed frames came, and its press waited for the first tick.
TEST_F(LostInputTest, AReleaseWhileJoiningAgainOutlivesAnotherBreak) {
  Start();
  Press(BattleKeyType::Move);
  // The server is at frame 3 already, so frames 0 to 2 are missed.
  next_ = 3;
  Confirm(1);
  ASSERT_EQ(manager->GetState(), LockstepManager::State::ReplayCatchingUp);
  Press(BattleKeyType::Move, 0, BattleKeyState::KeyUp);
  Pass(10);
  connection->fetches.at(0).second(
      Json::Object({{"frames", Json::Array({EmptyFrame(0), EmptyFrame(1), EmptyFrame(2)})}}));
  Pass(60);
  ASSERT_EQ(manager->GetState(), LockstepManager::State::NormalPlay);
  // The release may have been sent after catching up, but that connection breaks before a frame
  // confirms it.
  manager->SetReplicator(nullptr);
  Pass(60);
  Reconnect();
  Confirm(5);
  // Move has to arrive as released and not as the press that waited. The keys that nobody touched
  // are reported with state 0.
  EXPECT_THAT(got, testing::UnorderedElementsAre("0:0", "1:2", "2:0", "3:0"));
}

// The program sends nothing during the pause, which may be long.
TEST_F(LostInputTest, AReleaseBeforeAPauseIsSentAlsoWhileMissedFramesRun) {
  Start();
  Confirm(2);
  Press(BattleKeyType::Move);
  Confirm(2);
  got.clear();
  ++next_;
  Confirm(1);
  ASSERT_EQ(manager->GetState(), LockstepManager::State::ReplayCatchingUp);
  Press(BattleKeyType::Move, 0, BattleKeyState::KeyUp);
  // Sends at once, even though the manager is still catching up and would otherwise keep the
  // release until it is done.
  manager->SendNow();
  EXPECT_EQ(connection->uploads.size(), 1u);
  Confirm(1);
  // Two frames were confirmed after the skipped one, which makes it next_ - 3.
  connection->fetches.at(0).second(Json::Object({{"frames", Json::Array({EmptyFrame(next_ - 3)})}}));
  Confirm(5);
  // Confirmed while catching up, the release isn't repeated afterwards.
  EXPECT_THAT(got, ElementsAre("1:2"));
}

// Its player held them when the program ended.
TEST_F(LostInputTest, ANewStartReleasesTheKeysThatMissedFramesPress) {
  // Whether or not the manager is told that it joins again, the missed frames have to lead to the
  // same result.
  for (const bool isTold : {true, false}) {
    battleValues.reConnectRoom = isTold;
    Start();
    next_ = 3;
    Confirm(1);
    ASSERT_EQ(manager->GetState(), LockstepManager::State::ReplayCatchingUp);
    Press(BattleKeyType::Skill);
    Pass(10);
    connection->fetches.back().second(
        Json::Object({{"frames", Json::Array({FrameJson(0, 1), EmptyFrame(1), EmptyFrame(2)})}}));
    Confirm(5);
    // The key pressed in the missed frames is let go, since nobody holds it now. Skill was pressed
    // after the new start and stays down. The others get state 0.
    EXPECT_THAT(std::exchange(got, {}), testing::UnorderedElementsAre("0:0", "1:2", "2:1", "3:0"));
    Complete();
    manager->RegisterFrameReceiver();
  }
}

TEST_F(LockstepTest, SteersAgainAfterAWrongClock) {
  Start();
  connection->push(EmptyFrame(0));
  Pass(1000);
  // An answer that took long puts the server's clock far ahead, the next one puts it right.
  connection->heartbeats.back().second(Json::Object({{"sendTime", 500'000}}), 20);
  Pass(10);
  connection->heartbeats.back().second(Json::Object({{"sendTime", 1020}}), 20);
  Press(BattleKeyType::ChangeDir);
  Pass(10);
  Press(BattleKeyType::ChangeDir, 1);
  Pass(49);
  ASSERT_FALSE(connection->uploads.empty());
  // 1020 ms are a little more than 20 ticks of 50 ms, so the coming frame is about 21.
  EXPECT_NEAR(connection->uploads.back()["frameID"].ToInt32(), 21, 1);
}

TEST_F(LockstepTest, HeartbeatsMeasureTheLatency) {
  Start();
  std::vector<int32_t> pings;
  for (const int32_t ms : {10, 20, 30, 40, 50, 60, 70, 100}) {
    const size_t sent = connection->heartbeats.size();
    Pass(1001);
    ASSERT_EQ(connection->heartbeats.size(), sent + 1);
    connection->heartbeats.back().second(Json::Object(), ms);
    pings.push_back(manager->GetPingTime());
  }
  // Averages of what has been measured so far, such as (10 + 20) / 2 = 15 and, after seven, 40.
  // The eighth begins a new average, so it stands alone as 100.
  EXPECT_THAT(pings, ElementsAre(10, 15, 20, 25, 30, 35, 40, 100));
  // The second heartbeat reports what the first one measured.
  EXPECT_EQ(connection->heartbeats[1].first.Write(), R"({"uid":77,"latencyMs":10})");
  const engine::LogCapture log;
  // Answers that can't be read count for nothing: with a 1 the average would have dropped to about
  // 50.
  connection->heartbeats.back().second(Json::Array(), 1);
  connection->heartbeats.back().second(Json::Object({{"sendTime", "soon"}}), 1);
  EXPECT_EQ(manager->GetPingTime(), 100);
  // The program was paused while these were under way.
  connection->heartbeats.back().second(Json::Object({{"sendTime", 0}}), 900'000);
  EXPECT_EQ(manager->GetPingTime(), 100);
}

TEST_F(LockstepTest, EventHandlersMayLeaveDuringAnEvent) {
  std::vector<std::string> calls;
  uint32_t second = 0;
  manager->RegisterInputNetEvent(7, [&](const Json& params, uint32_t player) {
    calls.push_back("a" + params.Write() + std::to_string(player));
    // The second handler leaves while the event is being handed out. It still hears this one, as
    // b5, but not the next. Nor does the error keep it from being called.
    manager->UnregisterInputNetEvent(7, second);
    throw std::runtime_error("broken");
  });
  second = manager->RegisterInputNetEvent(
      7, [&](const Json& params, uint32_t) { calls.push_back("b" + params["x"].ToText()); });
  const engine::LogCapture log;
  // Goes through the form that travels, a list of names and values; handlers get it back as the
  // object {"x":5}.
  const Json sent = LockstepInput{{}, {}, {}, {}, 7, Json::Object({{"x", 5}})}.ToJson();
  manager->InvokeInputNetEvent(7, sent["eventParams"], 3);
  manager->InvokeInputNetEvent(7, 1, 3);
  // Event 0 means no event and passes silently, whereas an unknown number is logged.
  manager->InvokeInputNetEvent(0, {}, 3);
  manager->InvokeInputNetEvent(8, {}, 3);
  EXPECT_THAT(calls, ElementsAre(R"(a{"x":5}3)", "b5", "a13"));
  EXPECT_TRUE(log.Contains("InvokeInputNetEvent eventID[8] does not have event bounded."));
}

// Handlers can't tell whether what they hear has travelled, and servers pass on nothing but texts.
TEST_F(LockstepTest, EventsLookTheSameOnlineAndOffline) {
  const Json sent[] = {
      Json::Object({{"dirX", -7071}, {"far", 0.1f}, {"near", 0.1}, {"on", true}, {"who", "5"}}),
      Json::Object({{"list", Json::Array({1, "2"})}, {"inner", Json::Object({{"x", 1}})}}),
      Json::Object(),
      {}};
  for (const Json& params : sent) {
    std::vector<std::string> heard;
    const uint32_t id = manager->RegisterInputNetEvent(7, [&](const Json& got, uint32_t) {
      heard.push_back(got.Write());
      for (const auto& [name, value] : got.Members()) {
        // Adds the kind of each value, so that a number which turned into a text shows even where
        // both are written alike.
        heard.back() += std::to_string(static_cast<int>(value.Kind()));
      }
    });
    // First offline, where the parameters never leave the program, then online for the same ones.
    battle.players = 1;
    Start();
    manager->AddInput(7, params);
    Pass(50);
    Complete();
    battle.players = 2;
    manager->RegisterFrameReceiver();
    Start();
    manager->AddInput(7, params);
    Pass(60);
    const Json input = connection->uploads.back()["inputs"][size_t{0}];
    if (const Json& travelling = input["eventParams"]; travelling.IsArray()) {
      // Turns each value into a text, as such servers do. The valueType beside it is what lets the
      // reader restore the number or the truth value.
      for (const Json& one : travelling.Elements().Items()) {
        const Json& value = one["value"];
        const bool isContainer = value.IsArray() || value.IsObject();
        one.Members().Set("value", isContainer ? value.Write() : value.ToText());
      }
    }
    const Json entry = Json::Object({{"playerID", 1}, {"inputs", Json::Array({input})}});
    connection->push(Json::Object({{"frameID", 0}, {"playerInputs", Json::Array({entry})}}));
    Pass(60);
    Complete();
    manager->RegisterFrameReceiver();
    manager->UnregisterInputNetEvent(7, id);
    ASSERT_EQ(heard.size(), 2u);
    EXPECT_EQ(heard[0], heard[1]);
  }
}

TEST_F(LockstepTest, AnEndingRoomLeavesTheNextItsFrames) {
  const uint32_t old = manager->RegisterFrameReceiver();
  const uint32_t now = manager->RegisterFrameReceiver();
  // The old room's id is no longer the current one, so unregistering it must leave the new
  // receiver in place.
  manager->UnregisterFrameReceiver(old);
  EXPECT_TRUE(connection->push);
  manager->UnregisterFrameReceiver(now);
  EXPECT_FALSE(connection->push);
}

// Scripts may keep the old connection until the next match has one.
TEST_F(LockstepTest, AMatchThatWasLeftPutsNoFramesIntoTheNext) {
  Start();
  Push(0, 3);
  Complete();
  manager->RegisterFrameReceiver();
  // Forty frames of the match that was left. In the next one they would look like frames far ahead
  // and make it catch up.
  Push(3, 40);
  // Setting a connection drops what came before, even if it is the same one.
  manager->SetReplicator(connection);
  EXPECT_EQ(manager->GetPingTime(), 0);
  Start();
  Push(0, 2);
  Pass(60);
  EXPECT_EQ(manager->frameID, 2);
  EXPECT_EQ(manager->GetState(), LockstepManager::State::NormalPlay);
}

TEST_F(LockstepTest, EveryBattleBeginsWithTheSameDraws) {
  battle.players = 1;
  Stepper& fighter = battle.Add(BattleList::Fighters, "fighter");
  std::vector<int64_t> values;
  // However often numbers were drawn before the start, the fighter's first draw has to be the
  // same.
  for (const int32_t draws : {0, 3}) {
    // A lobby and a loading room draw as often as they like.
    for (int32_t i = 0; i < draws; ++i) UtilEx::RandomValue();
    Start();
    fighter.value = 0;
    Pass(50);
    values.push_back(fighter.value);
    Complete();
  }
  EXPECT_EQ(values[0], values[1]);
}

// Changes are things that any client may cause but that happen once. Each has a kind, which picks
// the handler, and an id; the two make up its key. This handler for open writes down frame, sender
// and value, and refuses the id unasked by returning false.
class ChangesTest : public LockstepTest {
 protected:
  ChangesTest() {
    manager->changes.SetHandler("open", [this](ChangeID id, const Json& values, int32_t sender) {
      if (id.GetName() == "unasked") return false;
      applied.push_back(engine::Format("{0}:{1}:{2}", manager->frameID, sender, values["gate"].ToText()));
      return true;
    });
  }
  static Json Open(const char* gate) { return Json::Object({{"gate", gate}}); }
  std::vector<std::string> applied;
};

TEST_F(ChangesTest, OfflineTheyComeInTheNextTick) {
  battle.players = 1;
  Start();
  Pass(50);
  manager->changes.Send("open", "1", Open("a"));
  // The same key as the one before, so it is ignored whatever its value.
  manager->changes.Send("open", "1", Open("b"));
  manager->changes.Send("open", "2", Open("c"));
  EXPECT_THAT(applied, testing::IsEmpty());
  // Two seconds, long enough to show that nothing is sent or applied a second time.
  for (int i = 0; i < 40; ++i) Pass(50);
  EXPECT_THAT(applied, ElementsAre("1:1:a", "1:1:c"));
}

// Two players cause the same change with different values. The frames are the same for everyone,
// so the one that comes first in them counts, and the client's own is given up, though it was sent
// earlier.
TEST_F(ChangesTest, OnlineTheFirstToArriveCountsForAll) {
  const engine::LogCapture log;
  Start();
  manager->ExecuteOneDefaultFrame();
  const auto sent = [&] {
    Pass(60);
    return std::exchange(connection->uploads, {}).size();
  };
  const auto arrive = [&](int32_t frame, int32_t player, const Json& events) {
    const Json input = Json::Object({{"eventID", -1}, {"eventParams", events}});
    const Json entry = Json::Object({{"playerID", player}, {"inputs", Json::Array({input})}});
    connection->push(Json::Object({{"frameID", frame}, {"playerInputs", Json::Array({entry})}}));
    Pass(1);
  };
  manager->changes.Send("open", "1", Open("a"));
  Pass(60);
  ASSERT_EQ(connection->uploads.size(), 1u);
  // A copy, since Json values share their contents and this one is changed below.
  const Json own = connection->uploads[0]["inputs"][size_t{0}]["eventParams"].Clone();
  connection->uploads.clear();
  EXPECT_EQ(own.Write(), R"([{"name":"open:1","value":"{\"gate\":\"a\"}","valueType":"String"}])");
  // Lost on its way, it goes out again after a second.
  EXPECT_EQ(sent(), 0u);
  clock.Advance(std::chrono::seconds(1));
  EXPECT_EQ(sent(), 1u);

  // Of a player who has left; then the own one, and one that nobody can read.
  Json other = own.Clone();
  other[size_t{0}].Members().Set("value", R"({"gate":"b"})");
  arrive(1, 9, other);
  arrive(2, 1, own);
  // Neither a broken value nor an unknown kind stops the tick: the frame still runs and the number
  // reaches 4.
  arrive(3, 1, Json::Parse(R"([{"name":"open:x","value":"{"},{"name":"dance:1","value":"{}"}])"));
  EXPECT_THAT(applied, ElementsAre("1:9:b"));
  EXPECT_EQ(manager->frameID, 4);
  clock.Advance(std::chrono::seconds(1));
  // The key is used up by the other player's change, so the own one isn't repeated any more and
  // can't be sent anew.
  EXPECT_EQ(sent(), 0u);
  manager->changes.Send("open", "1", Open("a"));
  EXPECT_EQ(sent(), 0u);
}

// Forged ones come first, and must not keep the awaited ones from being heard.
TEST_F(ChangesTest, AKeyIsUsedUpByWhoTakesIt) {
  const engine::LogCapture log;
  Start();
  const auto apply = [&](const char* key, const char* values) {
    manager->changes.Apply(Json::Object({{key, values}}).Members(), 2);
  };
  // None of these three is applied: a value that can't be parsed, a kind without a handler, and an
  // id the handler refuses. So their keys stay free, and open:1 can be used right after.
  apply("open:1", "{");
  apply("shut:1", "{}");
  apply("open:unasked", "{}");
  apply("open:1", R"({"gate":"a"})");
  // The key is taken now, and the second value is ignored.
  apply("open:1", R"({"gate":"b"})");
  manager->changes.SetHandler("shut", [&](ChangeID, const Json&, int32_t) {
    applied.push_back("shut");
    // Ends the battle from inside its own change, which Apply has to survive.
    Complete();
    return true;
  });
  apply("shut:1", "{}");
  // Another battle has other keys.
  Start();
  apply("shut:1", "{}");
  EXPECT_THAT(applied, ElementsAre("0:2:a", "shut", "shut"));
}

// If numbers could be spelled in several ways, one change could come under several keys and be
// applied more than once. So there are no leading zeros, signs or blanks beyond need, and a comma
// follows each number.
TEST_F(ChangesTest, AKeyHasOneSpelling) {
  int32_t read = 0;
  manager->changes.SetHandler("two", [&](ChangeID id, const Json&, int32_t) {
    const auto [first, second] = id.ReadNumbers<2>();
    read = first + second;
    return true;
  });
  Start();
  const engine::LogCapture log;
  // The sums of the valid ones differ from 0, which is what tells them from a handler that never
  // got its numbers. 2147483647 is the largest that fits; one more is refused.
  const std::pair<const char*, bool> keys[] = {{"1,2,", true},    {"-10,0,", true}, {"2147483647,0,", true},
                                               {"01,2,", false},  {"+1,2,", false}, {" 1,2,", false},
                                               {"1,2 ,", false},  {"-0,2,", false}, {"1,2", false},
                                               {"1,2,3,", false}, {"1,2,x", false}, {"2147483648,0,", false}};
  for (const auto& [key, isRight] : keys) {
    read = 0;
    manager->changes.Apply(Json::Object({{std::string("two:") + key, "{}"}}).Members(), 2);
    EXPECT_EQ(read != 0, isRight) << key;
  }
}

TEST_F(ChangesTest, ASenderGetsALimitedNumberAppliedInATick) {
  Start();
  const auto apply = [&](int32_t sender, int32_t events) {
    for (int32_t event = 0; event < events; ++event) {
      const Json changes = Json::Object();
      for (int32_t i = 0; i < 40; ++i)
        changes.Members().Add(engine::Format("open:{0},{1},{2}", sender, event, i), "{}");
      manager->changes.Apply(changes.Members(), sender);
    }
    return std::exchange(applied, {}).size();
  };
  // 1200 changes are offered and 64 are applied: all 40 of the first event and 24 of the second.
  EXPECT_EQ(apply(2, 30), 64u);
  // Another sender has an allowance of its own.
  EXPECT_EQ(apply(3, 1), 40u);
  manager->changes.BeginTick();
  // The client sends all of them again. Those that were applied don't count.
  EXPECT_EQ(apply(2, 3), 56u);
}

TEST_F(ChangesTest, ManyGoOneEventAfterTheOther) {
  const engine::LogCapture log;
  battle.players = 1;
  Start();
  Pass(50);
  // A value this long can't travel, so it is refused with a line in the log instead of blocking
  // the ones after it.
  manager->changes.Send("open", "long", Open(std::string(1'000'000, 'x').c_str()));
  EXPECT_TRUE(log.Contains("too long"));
  for (int32_t i = 0; i < 500; ++i) {
    manager->changes.Send("open", std::to_string(i), Open(std::string(1000, 'x').c_str()));
  }
  for (int32_t i = 0; i < 30; ++i) Pass(50);
  // Half a million characters are spread over the ticks, and each of the 500 arrives.
  EXPECT_EQ(applied.size(), 500u);
}

// The server sends frame 0 only when all players are there, with everything that was sent before.
class WaitForPlayersTest : public LostInputTest {
 protected:
  WaitForPlayersTest() {
    manager->changes.SetHandler("wave", [this](ChangeID id, const Json&, int32_t) {
      got.push_back(
          engine::Format("wave {0}{1}", id.GetName(), manager->frameID == 0 ? " at the start" : ""));
      return true;
    });
  }
  void SendWave(int32_t number) {
    manager->changes.Send("wave", std::to_string(number), Json::Object({{"monsters", "3 wolves"}}));
  }
  // A thumb on the stick never lies quite still.
  void HoldStick(int32_t seconds) {
    for (int32_t i = 0; i < seconds * 20; ++i) {
      // The raw length goes round from 9000 to 9006, so each direction differs from the one before
      // and none can be skipped as being the same.
      const LVector3 direction(LFloat::FromRaw(9000 + i % 7), LFloat::zero, LFloat::zero);
      manager->AddInput(BattleKeyType::ChangeDir, BattleKeyState::KeyNone, direction, LFloat::zero);
      manager->AddInput(BattleKeyType::Attack, BattleKeyState::KeyDown, direction, LFloat::zero);
      Pass(50);
    }
  }
  // Size in bytes of what frame 0 contains.
  size_t GetFirstFrameSize() const {
    size_t size = 0;
    for (const Json& upload : connection->uploads) size += upload["inputs"].Write().size();
    return size;
  }
};

// Twenty minutes of waiting make 24000 directions, and if all were sent, frame 0 would be huge. It
// may take 0.05 seconds on a line of 120000 bits per second, which is 750 bytes.
TEST_F(WaitForPlayersTest, AMatchBeginsAtOnceHoweverLongTheWaitWas) {
  Start();
  SendWave(1);
  HoldStick(20 * 60);
  constexpr double kBytesPerSecond = 120'000 / 8;
  EXPECT_LT(static_cast<double>(GetFirstFrameSize()) / kBytesPerSecond, 0.05);
  Press(BattleKeyType::Attack, 0, BattleKeyState::KeyUp);
  Confirm(5);
  // Attack was held all the time but is up at the end, so only the release arrives.
  EXPECT_THAT(got, testing::UnorderedElementsAre("wave 1 at the start", "0:2", "3:0"));
}

// Keys are held back during the wait, but an event may depend on one, here a charge on the pressed
// Attack. So the press goes out ahead of the event, while the release, with no event after it,
// comes only when the match runs.
TEST_F(WaitForPlayersTest, AnEventTakesThePressedKeyAlong) {
  manager->RegisterInputNetEvent(10001, [this](const Json&, uint32_t) { got.push_back("charge"); });
  Start();
  Press(BattleKeyType::Attack);
  Pass(300);
  manager->AddInput(10001, Json::Object());
  Pass(300);
  Press(BattleKeyType::Attack, 0, BattleKeyState::KeyUp);
  Pass(300);
  Confirm(1);
  EXPECT_THAT(std::exchange(got, {}), ElementsAre("0:1", "charge"));
  Confirm(5);
  EXPECT_THAT(got, ElementsAre("0:2"));
}

TEST_F(WaitForPlayersTest, ManyEventsDoNotDelayTheFirstFrame) {
  int32_t heard = 0;
  manager->RegisterInputNetEvent(10001, [&](const Json&, uint32_t) { ++heard; });
  Start();
  for (int32_t i = 0; i < 20 * 60; ++i) {
    manager->AddInput(10001, Json::Object());
    Pass(1000);
  }
  SendWave(1);
  Pass(1000);
  // 1200 events were added, one a second. Most of them must not be sent while everyone waits.
  EXPECT_LT(GetFirstFrameSize(), 2000u);
  Confirm(1);
  const int32_t before = heard;
  Confirm(5);
  // The newest event was held back and follows after the first frame; none of the others does.
  EXPECT_EQ(heard, before + 1);
  EXPECT_THAT(got, ElementsAre("wave 1 at the start"));
}

// A scene's scripts begin the match again after each outage.
TEST_F(WaitForPlayersTest, NothingIsLostWithTheConnection) {
  manager->RegisterInputNetEvent(10001, [this](const Json&, uint32_t) { got.push_back("event"); });
  for (const bool beginsAgain : {false, true}) {
    SCOPED_TRACE(beginsAgain);
    // The wave and the key go out over a connection that breaks before any frame, so the server
    // has neither. The second wave and Skill come up while there is no connection at all.
    Start();
    next_ = 0;
    SendWave(1);
    Press(BattleKeyType::Move);
    Pass(300);
    manager->SetReplicator(nullptr);
    SendWave(2);
    Press(BattleKeyType::Skill);
    Pass(300);
    Reconnect();
    battleValues.reConnectRoom = beginsAgain;
    if (beginsAgain) Start();
    for (int32_t i = 0; i < 100; ++i) {
      Pass(50);
      // The server has no frames yet.
      for (const auto& [body, answer] : std::exchange(connection->fetches, {})) answer(Json::Object());
    }
    // Five seconds of waiting on the new connection cost one upload, although each fetch is
    // answered with nothing.
    EXPECT_EQ(connection->uploads.size(), 1u);
    manager->AddInput(10001, Json::Object());
    Pass(100);
    Confirm(1);
    // A superset, since something may also arrive twice in the first frame. After that nothing may
    // come any more.
    EXPECT_THAT(std::exchange(got, {}),
                testing::IsSupersetOf({"wave 1 at the start", "wave 2 at the start", "event", "1:1", "2:1"}));
    Confirm(5);
    EXPECT_THAT(std::exchange(got, {}), testing::IsEmpty());
    Complete();
    manager->RegisterFrameReceiver();
  }
}

// The server keeps what a player has sent who then leaves, or whose program ends, and joins again.
TEST_F(WaitForPlayersTest, AKeyPressedBeforeJoiningAgainIsReleased) {
  manager->RegisterInputNetEvent(10001, [](const Json&, uint32_t) {});
  for (const bool isUsedAgain : {false, true}) {
    Start();
    next_ = 0;
    Press(BattleKeyType::Attack);
    // The event takes the press to the server. The release after it is held back and ends with the
    // match.
    manager->AddInput(10001, Json::Object());
    Pass(60);
    Press(BattleKeyType::Attack, 0, BattleKeyState::KeyUp);
    Pass(60);
    Complete();
    manager->RegisterFrameReceiver();
    Start();
    if (isUsedAgain) Press(BattleKeyType::Attack, 1);
    Confirm(1);
    EXPECT_THAT(std::exchange(got, {}), ElementsAre("0:1"));
    Confirm(5);
    // Frame 0 presses a key that nobody holds in the new start, so it has to be reported as state
    // 0, unless the player has pressed it again meanwhile.
    EXPECT_THAT(std::exchange(got, {}), testing::Contains(isUsedAgain ? "0:1" : "0:0"));
    Complete();
    manager->RegisterFrameReceiver();
  }
}

// As a player does who taps for long and then buys two things.
TEST_F(WaitForPlayersTest, ManyEventsOfOneKindDoNotReplaceOthers) {
  manager->RegisterInputNetEvent(10001, [](const Json&, uint32_t) {});
  manager->RegisterInputNetEvent(
      7, [this](const Json& params, uint32_t) { got.push_back(params["what"].ToText()); });
  Start();
  for (int32_t i = 0; i < 100; ++i) {
    manager->AddInput(10001, Json::Object());
    Pass(60);
  }
  for (const char* const what : {"sword", "bow"}) {
    manager->AddInput(7, Json::Object({{"what", what}}));
    Pass(60);
  }
  Confirm(5);
  EXPECT_THAT(got, ElementsAre("sword", "bow"));
}

TEST_F(WaitForPlayersTest, TheNextMatchOverTheSameConnectionWaitsLikewise) {
  for (int32_t match = 0; match < 2; ++match) {
    Start();
    next_ = 0;
    SendWave(1);
    HoldStick(10);
    // Only the wave has gone out; the stick and the key wait for the first frame. The second match
    // must not inherit a running clock from the first, or it would send them at once.
    EXPECT_EQ(connection->uploads.size(), 1u);
    Confirm(5);
    EXPECT_THAT(std::exchange(got, {}), testing::UnorderedElementsAre("wave 1 at the start", "0:1", "3:0"));
    Complete();
    manager->RegisterFrameReceiver();
  }
}

// A frame holds a limited number of changes for each player.
TEST_F(WaitForPlayersTest, ChangesBeyondTheFirstFramesLimitFollowLater) {
  Start();
  for (int32_t i = 0; i < 100; ++i) {
    SendWave(i);
    Pass(50);
  }
  Confirm(1);
  // All hundred are in the first frame, but a sender may have only 64 applied in a tick. The other
  // 36 come in the frames after it.
  EXPECT_EQ(std::ranges::count_if(got, [](const auto& text) { return text.ends_with("start"); }), 64);
  Confirm(5);
  EXPECT_EQ(std::ranges::count_if(got, [](const auto& text) { return text.starts_with("wave"); }), 100);
}

TEST_F(LockstepTest, AStageMayEndInsideATick) {
  using FramePool = Vantorel::ObjectPool<LockstepFrame>;
  manager->dumpObjs = true;
  Stepper& fighter = battle.Add(BattleList::Fighters, "fighter");
  fighter.step = [&](Stepper&) {
    // Frames 0 to 4 are applied, and the stage ends while the fifth tick is still stepping its
    // fighters.
    if (manager->frameID == 4) Complete();
  };
  battle.Add(BattleList::Fighters, "late");
  Start();
  for (int32_t i = 0; i < 500; ++i) connection->push(FrameJson(i, 1));
  // A copy, because ending the stage takes the receiver away from the connection.
  const auto late = connection->push;
  Pass(60);
  EXPECT_EQ(manager->frameID, 0);
  EXPECT_EQ(LockstepManager::Time(), LFloat::zero);
  EXPECT_EQ(battle.applied.size(), 5u);
  // The last fighter's draw after the end is not the next battle's.
  EXPECT_EQ(UtilEx::intSeed, 1u);
  // The frames that were never played have gone back to the pool as well.
  EXPECT_GE(FramePool::size(), 500u);
  // The dump of the four whole ticks is kept.
  EXPECT_THAT(engine::ReadFile(folders.persistentData / "lockstep_objs_1.txt"), HasSubstr("- frame 3:\n"));
  // A push that was under way doesn't reach the next battle.
  late(FrameJson(0, 9));
  Start();
  Pass(60);
  EXPECT_EQ(manager->frameID, 0);
}

TEST_F(LockstepTest, ReconnectingFetchesWhatWasMissed) {
  battleValues.reConnectRoom = true;
  Start();
  // Frame 140 arrives first, so 0 to 139 have to be fetched, in parts of at most 100.
  Push(140, 1);
  const auto answer = [&](int32_t from, int32_t count) {
    Json frames = Json::Array();
    for (int32_t i = 0; i < count; ++i) frames.Elements().Add(FrameJson(from + i, from + i));
    connection->fetches.back().second(Json::Object({{"frames", frames}}));
  };
  Pass(1);
  ASSERT_EQ(connection->fetches.size(), 1u);
  EXPECT_EQ(connection->fetches[0].first.Write(), R"({"clientGuid":77,"frameID":0,"length":100})");
  EXPECT_EQ(battleValues.stopFrameID, 140);
  answer(0, 100);
  Press(BattleKeyType::Attack);
  Pass(1);
  // While catching up, one pass runs 60 ticks at most, so the program stays responsive: 60, 120
  // and then the last 20.
  EXPECT_EQ(manager->frameID, 60);
  // The rest is on its way while these run.
  EXPECT_EQ(connection->fetches.at(1).first.Write(), R"({"clientGuid":77,"frameID":100,"length":40})");
  answer(100, 40);
  // Keys pressed meanwhile are kept until the client is up to date.
  EXPECT_TRUE(connection->uploads.empty());
  Pass(1);
  EXPECT_EQ(manager->frameID, 120);
  Pass(1);
  EXPECT_EQ(manager->frameID, 140);
  EXPECT_EQ(manager->GetState(), LockstepManager::State::NormalPlay);
  Pass(1);
  // Frame 140 has waited since the beginning and is played as a normal one.
  EXPECT_EQ(manager->frameID, 141);
  EXPECT_EQ(battleValues.state, 1);
}

// A hundred frames may take long on a slow line, or be more than one message holds.
TEST_F(LockstepTest, WhoGetsNoAnswerAsksForLess) {
  battleValues.reConnectRoom = true;
  Start();
  Push(140, 1);
  const auto pass = [&](int32_t seconds, bool answersHeartbeats) {
    for (int32_t i = 0; i < seconds; ++i) {
      Pass(1001);
      if (answersHeartbeats) connection->heartbeats.back().second(Json::Object({{"sendTime", 0}}), 5);
    }
    return connection->fetches.back().first["length"].ToInt32();
  };
  // Nothing else comes through either: the answer is still on its way.
  EXPECT_EQ(pass(60, false), 100);
  EXPECT_EQ(connection->fetches.size(), 1u);
  // Heartbeats are answered now, so the line works and the silence means that this answer won't
  // come. Seven seconds are enough to ask again.
  EXPECT_EQ(pass(7, true), 50);
  EXPECT_EQ(pass(7, true), 25);
  connection->fetches.back().second(Json::Object({{"code", 500}}));
  Pass(1);
  ASSERT_EQ(connection->fetches.size(), 4u);
  EXPECT_EQ(connection->fetches.back().first["length"].ToInt32(), 12);
  // The server may have nothing new yet. With a schema, an empty list doesn't travel.
  int32_t next = 140;
  for (const Json& answer : {Json::Object({{"frames", Json::Array()}}), Json::Object()}) {
    const engine::LogCapture log;
    const size_t asked = connection->fetches.size();
    // An answer without frames is no failure: the length stays 12, and nothing is logged.
    connection->fetches.back().second(answer);
    Push(++next, 1);
    Pass(1);
    ASSERT_EQ(connection->fetches.size(), asked + 1);
    EXPECT_EQ(connection->fetches.back().first["length"].ToInt32(), 12);
    EXPECT_TRUE(log.Lines().empty());
  }
  // A late answer begins with the frame that is needed, and counts as any other.
  Json frames = Json::Array();
  for (int32_t i = 0; i < 10; ++i) frames.Elements().Add(FrameJson(i, i));
  // It answers the very first request. Its ten frames are run, and the next request begins at 10.
  connection->fetches[0].second(Json::Object({{"frames", frames}}));
  Pass(60);
  EXPECT_EQ(manager->frameID, 10);
  EXPECT_EQ(connection->fetches.back().first.Write(), R"({"clientGuid":77,"frameID":10,"length":24})");
}

TEST_F(LockstepTest, FramesThatTheServerDoesNotHaveYetAreRequestedOnceAHeartbeat) {
  battleValues.reConnectRoom = true;
  Start();
  Pass(60);
  connection->fetches.at(0).second(Json::Object({{"frames", Json::Array({EmptyFrame(0)})}}));
  connection->fetches.clear();
  const auto pass = [&] {
    for (int32_t i = 0; i < 10; ++i) {
      Pass(90);
      // Each request is answered at once with nothing. Asking again right away would repeat this
      // in every pass.
      if (!connection->fetches.empty()) connection->fetches.back().second(Json::Object());
    }
    return connection->fetches.size();
  };
  EXPECT_EQ(pass(), 1u);
  Pass(200);
  connection->heartbeats.back().second(Json::Object({{"sendTime", 0}}), 5);
  // The requests are not cleared in between, so this is one more than before.
  EXPECT_EQ(pass(), 2u);
  Push(1, 1);
  Pass(60);
  EXPECT_EQ(manager->GetState(), LockstepManager::State::NormalPlay);
}

// A scene's scripts begin the match again after each outage.
TEST_F(LockstepTest, WhoComesBackBeginsNothingAnew) {
  int32_t bots = 0;
  const core::Callback<> start = [&] { ++bots; };
  core::Messenger::AddListener(MessengerEvents::ON_STARTROBOTAI, start);
  for (const int32_t players : {2, 1}) {
    battle.players = players;
    manager->RegisterFrameReceiver();
    Start();
    if (players > 1) Push(0, 5);
    for (int32_t i = 0; i < 5; ++i) Pass(60);
    ASSERT_EQ(manager->frameID, 5);
    // Values that no start would choose, so a start that resets the battle would show.
    battleValues.globalObjID = 9;
    UtilEx::intSeed = 77;
    manager->SetReplicator(connection);
    battleValues.reConnectRoom = true;
    // Others may have left meanwhile.
    battle.players = 1;
    Start();
    EXPECT_EQ(bots, 1);
    EXPECT_EQ(manager->frameID, 5);
    EXPECT_EQ(UtilEx::intSeed, 77u);
    EXPECT_EQ(battleValues.globalObjID, 9);
    EXPECT_EQ(manager->IsOnline(), players > 1);
    EXPECT_EQ(manager->FollowsFrames(), players > 1);
    Complete();
    EXPECT_FALSE(manager->HasStarted());
    bots = 0;
  }
}

// What scripts drew for the battle since its start counts, as it does for those who were not cut off.
TEST_F(LockstepTest, AnOutageBeforeTheFirstTickLosesNoDraws) {
  Start();
  UtilEx::intSeed = 77;
  battleValues.reConnectRoom = true;
  Start();
  EXPECT_EQ(UtilEx::intSeed, 77u);
  // The battle has begun even though no tick has run: the second start only catches up and doesn't
  // seed again.
  EXPECT_EQ(manager->GetState(), LockstepManager::State::ReplayCatchingUp);
}

TEST_F(LockstepTest, AFrameFarAheadIsNone) {
  const engine::LogCapture log;
  Start();
  Push(0, 3);
  // Taken seriously, this number would open a gap of two billion frames and end the normal play.
  connection->push(EmptyFrame(2'000'000'000));
  Push(3, 2);
  Pass(60);
  EXPECT_EQ(manager->frameID, 5);
}

TEST_F(LockstepTest, ShowsScriptsItsState) {
  // Reads the property as scripts do, by its name, while LockstepManager::Time() is what the
  // simulation sees.
  const auto get = [&](const char* name) {
    return engine::TypeOf<LockstepManager>().FindProperty(name)->get.Call(manager.Get(), {});
  };
  const auto pause = [&](bool on) {
    const engine::Value value = engine::Value::Of(on);
    engine::TypeOf<LockstepManager>().FindProperty("IsPaused")->set.Call(manager.Get(), {&value, 1});
    return get("IsPaused").ToBool();
  };
  Pass(2000);
  EXPECT_EQ(get("Time").As<LFloat>(), LFloat::two);
  EXPECT_EQ(LockstepManager::Time(), LFloat::two);
  // Without a stage there is nothing to pause, so the property stays false.
  EXPECT_FALSE(pause(true));
  Start();
  EXPECT_EQ(get("Time").As<LFloat>(), LFloat::zero);
  EXPECT_FALSE(pause(false));
  EXPECT_TRUE(pause(true));
  EXPECT_TRUE(pause(true));
  EXPECT_TRUE(pause(false));
  EXPECT_FALSE(pause(false));
  // What is simulated in the lobby begins anew after a battle, too.
  Complete();
  EXPECT_EQ(LockstepManager::Time(), LFloat::zero);
  Pass(1000);
  EXPECT_EQ(LockstepManager::Time(), LFloat::one);
  // Outside a battle the property goes on from the 2 seconds before it, whereas the simulation's
  // clock began at 0 again.
  EXPECT_EQ(get("Time").As<LFloat>(), LFloat::three);
}

// The clock of the simulation starts at 0 on every client, whatever ran before.
TEST_F(LockstepTest, TimersSetBeforeTheStageCountFromItsStart) {
  battle.players = 1;
  Start();
  for (int i = 0; i < 40; ++i) Pass(50);
  int32_t at = -1;
  // 1000 raw is 0.1 seconds, two ticks. It is set when the clock stands at 2 seconds, and still
  // has to be due at frame 2 of the next stage, not 40 ticks later.
  core::TimeInfoManager::StartLTimer(int64_t{1000}, int64_t{0}, [&] { at = manager->frameID; });
  Complete();
  Start();
  for (int i = 0; i < 10; ++i) Pass(50);
  EXPECT_EQ(at, 2);
}

}  // namespace
}  // namespace battle
