// Texts that the sample shows without touches: it presses its buttons by itself.
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <boost/asio.hpp>
#include <set>

#include "VTPackSystem/ResourceManager.h"
#include "battle/room/Room.h"
#include "battle/room/ports/Shows.h"
#include "battle/stage/Gate.h"
#include "core/GameQuality.h"
#include "core/Messenger.h"
#include "core/MessengerEvents.h"
#include "engine/Input.h"
#include "engine/scene/rendering/Shader.h"
#include "launcher/identity/GameSettings.h"
#include "lockstep/loop/LockstepManager.h"
#include "tests/app/SampleProgram.h"

namespace app {
namespace {

// Must match the "fps=20" that `SampleProgram::Run` passes, since the tests turn seconds into
// frames with it.
constexpr int32_t kFramesInASecond = 20;

// Calls `check` and collects those of these texts that were on the screen.
std::set<std::string> CollectTexts(const SampleProgram& sample, std::vector<std::string> settings,
                                   const std::vector<std::string>& texts,
                                   const std::function<void(int32_t frame)>& check = {},
                                   int32_t seconds = 20) {
  std::set<std::string> seen;
  int32_t frame = 0;
  settings.push_back("screen=1");
  sample.Run(settings, seconds * kFramesInASecond, [&] {
    // Runs before the texts are looked up, so a text that `check` brings up can count in the same
    // frame.
    if (check) check(frame);
    ++frame;
    for (const std::string& text : texts) {
      if (SampleProgram::Shows(text)) seen.insert(text);
    }
  });
  return seen;
}

// A press at frame 0 may open a question and the press at frame 8 answers it, so a question stands
// for 8 frames at most. A longer stretch would mean that the second press had not closed it.
TEST(SampleScreenTest, TheBackKeyAsksBeforeItLeaves) {
  const SampleProgram sample;
  const std::vector<std::string> questions = {"Quit the game?", "Leave the match?"};
  int32_t longest = 0, shown = 0;
  const std::set<std::string> seen = CollectTexts(sample, {}, questions, [&](int32_t frame) {
    // Every second press answers the question of the one before.
    engine::Service<engine::Input>().ReportKey(engine::Key::Back, frame % 8 == 0);
    // Counts the frames in a row with a question on the screen and falls back to 0 as soon as
    // there is none.
    shown = std::ranges::any_of(questions, &SampleProgram::Shows) ? shown + 1 : 0;
    longest = std::max(longest, shown);
  });
  // A set is sorted, so "Leave" comes before "Quit" whichever was asked first.
  EXPECT_THAT(seen, testing::ElementsAreArray({"Leave the match?", "Quit the game?"}));
  EXPECT_LE(longest, 8);
}

TEST(SampleScreenTest, AHintWaitsUntilTheOneBeforeHasBeenRead) {
  const SampleProgram sample;
  const std::string welcome = R"(DialogueManager.ShowDialogue("welcome", true, nil))";
  // Asks for the second hint right after the first. If it replaced the first instead of waiting,
  // the welcome text would be missing from the result.
  sample.Change("lua/Dialogues.lua", welcome,
                welcome + R"( DialogueManager.ShowDialogue("gate", false, nil))");
  // The fixed length overrides the short match that `Run` asks for, which would end before both
  // hints had been read.
  sample.Change("lua/Match.lua", R"(Setting("length", 400))", "800");
  const std::vector<std::string> hints = {"Beware of the wolves. One of them lies on a bow.",
                                          "The gate is open! The old wolf in there guards a treasure."};
  EXPECT_THAT(CollectTexts(sample, {}, hints, {}, 40), testing::UnorderedElementsAreArray(hints));
}

TEST(SampleScreenTest, TheHolderOfTheHillIsNotShownOnceTheHillIsEmpty) {
  const SampleProgram sample;
  const std::string holder = "[FF4D38]The others[-] hold the hill";
  int32_t shown = 0, left = 0;
  // Until the text has appeared once, each frame reports team 2 as the holder. Once it is there, 0
  // reports an empty hill, and the text must be gone right after the broadcast, without another
  // frame.
  CollectTexts(sample, {}, {}, [&](int32_t) {
    if (SampleProgram::Shows(holder)) {
      ++shown;
      core::Messenger::Broadcast(MessengerEvents::ON_PLAYER_CAPTURE_CENTER, 0, false);
      left += SampleProgram::Shows(holder);
    } else if (shown == 0) {
      core::Messenger::Broadcast(MessengerEvents::ON_PLAYER_CAPTURE_CENTER, 2, false);
    }
  });
  // Without this the test would also pass if the text had never appeared.
  EXPECT_GT(shown, 0);
  EXPECT_EQ(left, 0);
}

TEST(SampleScreenTest, NobodyWaitsForOthersWhileTheServerIsSilent) {
  const SampleProgram sample;
  boost::asio::io_context io;
  using boost::asio::ip::tcp;
  // Port 0 picks a free one. The system completes connections to a listening socket by itself, but
  // nothing here accepts or answers them, so the client is connected to silence.
  const tcp::acceptor silent(io, tcp::endpoint(boost::asio::ip::address_v4::loopback(), 0));
  const std::string address = "server=127.0.0.1:" + std::to_string(silent.local_endpoint().port());
  const std::set<std::string> seen =
      CollectTexts(sample, {address}, {"Connecting", "Waiting for the others"});
  EXPECT_THAT(seen, testing::ElementsAre("Connecting"));
}

TEST(SampleScreenTest, AMatchThatTheStageFailsIsLost) {
  const SampleProgram sample;
  // The stage reports a failure at the point where it would have reported the victory, so the rest
  // of the match runs as usual.
  sample.Change("lua/Meadow.lua", R"(MessengerLuaHelper.Broadcast("OnMeadowWon"))", "RoomStatic.Fail()");
  EXPECT_THAT(CollectTexts(sample, {"battle=duel"}, {"You have lost", "You have won!", "A draw"}),
              testing::ElementsAre("You have lost"));
}

TEST(SampleScreenTest, TheGateClosesWhenAMatchWithoutAServerBegins) {
  const SampleProgram sample;
  bool isClosed = false;
  sample.Run({"battle=duel"}, 5 * kFramesInASecond, [&] {
    const battle::Room* const room = battle::Room::current.Get();
    const auto* const gate =
        room ? room->GetSceneObject().GetComponentInChildren<battle::Gate>(true) : nullptr;
    // Once true it stays true, so a gate that opens again later doesn't matter.
    isClosed = isClosed || (gate && gate->IsInCloseStates());
  });
  EXPECT_TRUE(isClosed);
}

// The first client on which an entrance is over ends it for all players.
TEST(SampleScreenTest, TheOldWolfsEntranceIsNoShorterWithoutAScreen) {
  const SampleProgram sample;
  sample.Change("lua/Match.lua", R"(Setting("length", 400))", "100");
  bool hasBegun = false, isOver = false;
  int32_t frames = 0;
  sample.Run({"battle=duel"}, 20 * kFramesInASecond, [&] {
    const battle::Room* const room = battle::Room::current.Get();
    if (!hasBegun && room && battle::LockstepManager::Instance->frameID > kFramesInASecond) {
      hasBegun = true;
      const engine::Transform* const place =
          room->GetTransform().Find("BattleConfigs/Meadow/Entrance/WolfFlight");
      place->GetSceneObject().GetComponent<battle::EntranceCamera>()->Play("OldWolf", [&] { isOver = true; });
    }
    // Adds 1 for a frame between the start and the callback, otherwise 0.
    frames += hasBegun && !isOver;
  });
  EXPECT_TRUE(isOver);
  EXPECT_GE(frames, 2 * kFramesInASecond - 2);
}

TEST(SampleScreenTest, StoredSettingsCountFromTheStart) {
  const SampleProgram sample;
  using launcher::GameSettings;
  // Stored before the program starts, in the same object that `Run` hands to it as its
  // preferences.
  sample.preferences.SetInt(GameSettings::QUALITY_KEY, core::GameQuality::Low);
  int32_t detail = 0;
  // Overwritten in each frame, so the value after the last one counts.
  sample.Run({}, kFramesInASecond, [&] { detail = engine::Shader::Find("Scene/Water")->maximumLOD; });
  EXPECT_EQ(detail, 100);
}

TEST(SampleScreenTest, TheLobbyKeepsNothingOfTheLastBattle) {
  const SampleProgram sample;
  size_t before = 0, most = 0, after = 0;
  int32_t frames = 0;  // since the battle's scene was cleared
  // The frames fall into three phases: before the "fight" scene `before` follows the number of
  // loaded assets, during it `most` keeps the highest, and after it the second frame gives `after`
  // and ends the program.
  sample.Run({"screen=1", "matches=2"}, 30 * kFramesInASecond, [&] {
    // The first frames may come before there is a resource manager to ask.
    if (!VTPackSystem::ResourceManager::isValid()) return;
    const size_t assets =
        VTPackSystem::ResourceManager::Instance->GetLoader().GetAssets().GetContent().Size();
    if (engine::Service<engine::World>().FindScene("fight")) {
      most = std::max(most, assets);
    } else if (most == 0) {
      before = assets;
    } else if (++frames == 2) {
      after = assets;
      engine::Service<engine::Application>().Quit();
    }
  });
  // Shows that the program came back from the battle. Otherwise `after` would still be 0 and the
  // last check would pass for nothing.
  EXPECT_EQ(frames, 2);
  // The battle must load clearly more than the lobby, or there would be nothing to release.
  EXPECT_GT(most, 2 * before);
  EXPECT_LE(after, before);
}

TEST(SampleScreenTest, TextsOfTheLauncherHaveNoQuotationMarks) {
  EXPECT_EQ(engine::ReadFile("sample/Resources/Loc/en/launcher.txt").find('"'), std::string::npos);
}

}  // namespace
}  // namespace app
