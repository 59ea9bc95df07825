/*
 * Runs battles with dumping turned on and compares the text files that the manager leaves in the
 * persistent data folder. A battle is started, gets its frames from the connection or a recording,
 * is advanced with Pass and usually ended with Complete, after which Dump reads the result.
 * Objects and manager live on after a battle, so a second run within a test first resets the
 * values that the first one changed. Other cases cover a recording that is short, broken or
 * absent.
 */
#include <random>

#include "lockstep/states/AIBehaviors.h"
#include "tests/lockstep/TestBattle.h"

namespace battle {
namespace {

using testing::HasSubstr;
using testing::Not;

class ReplayTest : public LockstepTest {
 protected:
  void AddObjects() {
    battle.Add(BattleList::Fighters, "hero");
    battle.Add(BattleList::Fighters, "rival");
    battle.Add(BattleList::Foods, "apple");
  }
  std::string Dump(const char* name = "lockstep_objs_1.txt") {
    return engine::ReadFile(folders.persistentData / name);
  }
};

TEST_F(ReplayTest, ARecordedBattleReplaysToTheSameDump) {
  manager->dumpObjs = manager->dumpRndDetails = manager->saveInputsToLog = true;
  AddObjects();
  // Events make the players' fates differ by frame.
  manager->RegisterInputNetEvent(6, [&](const Json& params, uint32_t player) {
    battle.objects[BattleList::Fighters][player]->value += params["by"].ToInt64();
  });
  // The seed is fixed and the standard defines what mt19937 yields, so each run of the test gets
  // the same frames and passes.
  std::mt19937 random(5);
  battleValues.mframeCount = 1;
  connection->push(FrameJson(0, 3));  // before the stage starts
  Start();
  for (int32_t i = 1; i < 300; ++i) {
    Json frame = FrameJson(i, static_cast<int32_t>(random() % 1000));
    if (random() % 4 == 0) {
      const Json params = Json::Object({{"by", i}});
      InputsOf(frame).Add(LockstepInput{{}, {}, {}, {}, 6, params}.ToJson());
    }
    connection->push(frame);
    Pass(static_cast<int32_t>(random() % 100));
  }
  Pass(60);
  Pass(60);
  Complete();
  // Read now, because the replay writes its dump under the same name.
  const std::string recorded = Dump();
  EXPECT_THAT(recorded, HasSubstr("- frame 299:\n"));
  EXPECT_THAT(Dump("lockstep_rands_1.txt"), HasSubstr("\n299:\n"));

  // Both runs use the same objects; without this the replay would start from the final values of
  // the recorded battle.
  for (const auto& [list, objects] : battle.objects) {
    for (const auto& object : objects) object->value = 0;
  }
  manager->isReplay = true;
  Start();
  // A replay leaves the connection without a receiver. The key pressed next must not show in its
  // dump either.
  EXPECT_FALSE(connection->push);
  Press(BattleKeyType::Attack);
  // The recording ran in passes of 0 to 99, these are all 50, so the dumps match just if the
  // grouping of frames into passes has no effect.
  for (int i = 0; i < 100; ++i) Pass(50);
  Complete();
  EXPECT_TRUE(Dump() == recorded);
}

// Draws a random number of the simulation when it starts, and another one when it is destroyed.
class Spark : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<Spark>& type) { type.Name("Test.Spark").Base<Component>(); }
  void OnStarted() override { fighter->value += UtilEx::RandomValue().RawValue(); }
  // Adding at the start and multiplying at the end don't commute, so a draw or a call in another
  // order gives another value.
  void OnDestroyed() override { fighter->value *= UtilEx::RandomValue().RawValue(); }
  engine::Ref<Stepper> fighter;
};

TEST_F(ReplayTest, WhatATickMakesOrEndsDoesNotDependOnTheFrameRate) {
  engine::Registry::Add<Spark>();
  engine::Ref<engine::SceneObject> spark;
  Stepper& fighter = battle.Add(BattleList::Fighters, "hero");
  fighter.step = [&](Stepper& self) {
    if (spark) world.Destroy(*spark);
    spark = &world.CreateObject("spark");
    spark->AddComponent<Spark>().fighter = &self;
  };
  std::vector<std::string> dumps;
  // Twelve frames both times: with 1 they run in twelve passes of 50, with 6 in two passes of 300.
  // A spark has to start and end between the same two ticks, even if no pass ends there.
  for (const int32_t ticks : {1, 6}) {
    manager->dumpObjs = true;
    manager->RegisterFrameReceiver();
    fighter.value = 0;
    Start();
    for (int32_t i = 0; i < 12; i += ticks) {
      Push(i, ticks);
      Pass(50 * ticks);
    }
    EXPECT_EQ(manager->frameID, 12);
    Complete();
    // Otherwise the last spark would reach into the second run, and its end would change the
    // fighter's value there.
    world.DestroyNow(*spark);
    dumps.push_back(Dump());
  }
  EXPECT_EQ(dumps[0], dumps[1]);
}

TEST_F(ReplayTest, DumpsEveryObjectAndDrawsNothing) {
  battle.players = 1;
  AddObjects();
  manager->dumpObjs = true;
  Start();
  Pass(50);
  // The text is held back until SaveLogFile writes it.
  EXPECT_EQ(Dump(), "");
  EXPECT_EQ(UtilEx::rndCalls, 3);
  manager->SaveLogFile();
  const auto value = [&](BattleList list, size_t i) { return battle.objects[list][i]->value; };
  std::string world;
  collision::VTPhysicsManager::instance->DumpBuffer(world);
  // PeekRandomValue is called after the dump was written, so it equals the dumped rnd just if
  // dumping drew no number. Lists without objects still get their heading.
  EXPECT_EQ(Dump(), engine::Format("- frame 0:\nrnd={0},cnt=3\nplayer: \nhero:{1} \nrival:{2} \nmonster: \n"
                                   "all foods: \napple:{3} \nprojectile: \nVTPhysicsManager: \n{4}\n",
                                   UtilEx::PeekRandomValue(), value(BattleList::Fighters, 0),
                                   value(BattleList::Fighters, 1), value(BattleList::Foods, 0), world));
}

TEST_F(ReplayTest, DumpsTheTicksBeforeTheFirstDrawToo) {
  battle.players = 1;
  manager->dumpObjs = manager->dumpRndDetails = true;
  int32_t ticks = 0;
  battle.room = [&] {
    if (++ticks == 3) UtilEx::RandomValue();
  };
  // This draw comes before the battle and must not appear under frame 0. The room draws in the
  // third tick, so the headings of frames 0 and 1 stay empty.
  UtilEx::RandomValue();  // in the lobby
  Start();
  for (int32_t i = 0; i < 4; ++i) Pass(50);
  Complete();
  EXPECT_THAT(Dump("lockstep_rands_1.txt"), testing::StartsWith("0:\n1:\n"));
  EXPECT_THAT(Dump(), HasSubstr("- frame 0:\n"));
}

TEST_F(ReplayTest, DumpsTheStatesOfFighters) {
  battle.players = 1;
  engine::Registry::Add<AIBehaviors>();
  battle.Add(BattleList::Fighters, "hero").GetSceneObject().AddComponent<AIBehaviors>();
  battle.Add(BattleList::Foods, "apple").GetSceneObject().AddComponent<AIBehaviors>();
  manager->dumpObjs = true;
  // Who reads the text before the dump takes nothing from it.
  std::string read;
  const auto watch = [&](int32_t) { read = manager->GetBattleText(); };
  LockstepManager::onTick.Add(watch);
  Start();
  Pass(50);
  Complete();
  EXPECT_THAT(Dump(), testing::ContainsRegex("hero:-?[0-9]+ AIB:0 \n"));
  EXPECT_THAT(Dump(), HasSubstr(read));
  // onTick is static and watch refers to locals of this test, so it must not stay registered.
  LockstepManager::onTick.Clear();
  EXPECT_THAT(Dump(), testing::ContainsRegex("apple:-?[0-9]+ \n"));
}

// It broke off, or the match takes longer with other content.
TEST_F(ReplayTest, AMatchEndsWhenItsRecordingDoes) {
  engine::WriteFile(folders.persistentData / "lockstep_replay.txt",
                    EmptyFrame(0).Write() + "\n" + EmptyFrame(1).Write() + "\n");
  manager->isReplay = true;
  int32_t ends = 0;
  const core::Callback<> end = [&] { ++ends; };
  core::Messenger::AddListener(MessengerEvents::ON_STAGE_COMPLETE, end);
  for (const int32_t players : {1, 2}) {
    const engine::LogCapture log;
    battle.players = players;
    int32_t ticks = 0;
    battle.room = [&] { ++ticks; };
    Start();
    // Nine passes would be enough for more than the two recorded frames, yet just two ticks run
    // and the stage completes once.
    for (int32_t i = 0; i < 9; ++i) Pass(60);
    EXPECT_EQ(ticks, 2);
    EXPECT_EQ(std::exchange(ends, 0), 1);
    EXPECT_FALSE(manager->HasStarted());
    EXPECT_TRUE(log.Contains("The recorded battle has no frame 2"));
  }
}

TEST_F(ReplayTest, GoesOnWithoutAUsableFile) {
  const engine::LogCapture log;
  manager->isReplay = true;
  Start();
  Pass(60);
  EXPECT_TRUE(log.Contains("Cannot replay"));
  EXPECT_EQ(manager->frameID, 0);
  // Frame 0 can be read but the second line is cut off after ten characters. The battle doesn't
  // even run frame 0.
  engine::WriteFile(folders.persistentData / "lockstep_replay.txt",
                    EmptyFrame(0).Write() + "\n" + EmptyFrame(1).Write().substr(0, 10));
  Start();
  Pass(60);
  EXPECT_EQ(manager->frameID, 0);

  // The files can't be made.
  Complete();
  std::filesystem::remove_all(folders.persistentData);
  manager->isReplay = false;
  // Both outputs are wanted while their folder is gone; the three frames must run all the same.
  manager->dumpObjs = manager->saveInputsToLog = true;
  manager->RegisterFrameReceiver();
  Start();
  Push(0, 3);
  Pass(60);
  EXPECT_EQ(manager->frameID, 3);
}

}  // namespace
}  // namespace battle
