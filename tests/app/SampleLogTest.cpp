// Copies of the sample with some more lines in their scripts, which log what happens.
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/base/Log.h"
#include "tests/app/SampleProgram.h"

namespace app {
namespace {

using testing::ElementsAre;

// Runs the sample and returns what scripts log after "test: ", and all warnings and errors from the first
// such line on. In earlier ones tables complain if another test in this process has filled them, too.
std::vector<std::string> CollectNotes(const SampleProgram& sample, const std::vector<std::string>& settings,
                                      int32_t seconds) {
  constexpr std::string_view kMark = "test: ";
  const engine::LogCapture log;
  // The program runs 20 frames a second, so 40 seconds are at most 800 frames.
  sample.Run(settings, seconds * 20);
  std::vector<std::string> notes;
  for (const auto& [level, text] : log.Lines()) {
    const size_t at = text.find(kMark);
    if (at != text.npos) {
      notes.push_back(text.substr(at + kMark.size()));
    } else if (level != engine::LogLevel::Info && !notes.empty()) {
      // Warnings and errors join the notes, so a test that lists its notes exactly also fails on a
      // complaint after the first mark.
      notes.push_back(text);
    }
  }
  return notes;
}

// Runs `script` when the match begins, and notes the ends of the dialogues "first", "second", "third" and
// "story".
std::vector<std::string> ShowDialogues(const std::string& script) {
  const SampleProgram sample;
  // A fixed number replaces the whole call, so the "length=40" that `SampleProgram::Run` passes no
  // longer shortens the match before the dialogues are over.
  sample.Change("lua/Match.lua", R"(Setting("length", 400))", "600");
  sample.Change("lua/Dialogues.lua", "story = {{",
                R"(first = {{"", "1"}}, second = {{"", "2"}}, third = {{"", "3"}}, story = {{)");
  sample.Change("lua/Match.lua", "Dialogues.Welcome()", R"(
    MessengerLuaHelper.AddListener("OnFinishDialogue", 1, function(_, name)
      if name ~= "gate" then print("test: " .. name) end -- the stage shows this one
    end, Match)
    local function Show(name, closed) DialogueManager.ShowDialogue(name, false, closed) end
    local function TellLock() print("test: " .. (PlayerController.Instance.locked and "locked" or "free")) end
  )" + script);
  return CollectNotes(sample, {"screen=1"}, 40);
}

// Three dialogues are asked for at once, so two of them have to wait. Their ends must still be
// reported one by one, in the order of the calls.
TEST(SampleLogTest, TheStageHearsOfEachDialoguesEnd) {
  EXPECT_THAT(ShowDialogues(R"(Show("first") Show("second") Show("third"))"),
              ElementsAre("first", "second", "third"));
}

// "story" is open when "first" is closed from the queue. That reports the end of "first", but the
// player must stay locked until "story" ends as well. Its closing callback then finds him free.
TEST(SampleLogTest, AHintThatIsClosedUnseenEndsNoPause) {
  EXPECT_THAT(
      ShowDialogues(
          R"(Show("story", TellLock) Show("first") DialogueManager.CloseDialogue("first") TellLock())"),
      ElementsAre("first", "locked", "story", "free"));
}

TEST(SampleLogTest, TimersAndHandlersEndWithTheirMatch) {
  for (const std::string battle : {"duel", "bots"}) {
    const SampleProgram sample;
    sample.Change("lua/Match.lua", R"(Setting("length", 400))", "200");
    sample.Change("lua/Match.lua", R"(Setting("length", 6000))", "200");
    // A timer started from within another timer must end with the match too, so the script adds
    // one that is still waiting when the match is left.
    sample.Change("lua/Meadow.lua", "  ReviveDeadPlayers()\n", R"(  ReviveDeadPlayers()
      After(0, 0, function() After(10000, 10000, function() end) end))");
    // `Watch` remembers the number of the match in which a timer or handler was made and compares
    // it when the call runs. If one from match 1 ran during match 2, it would print "match 2 runs
    // a timer of match 1". The script's own timers use the original `timers` and so aren't
    // watched.
    sample.Change("lua/GameMain.lua", "require \"Json\"\n", R"(require "Json"
      local timers, match = TimeInfoManager, 0
      local function Watch(what, call)
        local own = match
        return function(...)
          if own ~= match then print("test: match " .. match .. " runs a " .. what .. " of match " .. own) end
          call(...)
        end
      end
      TimeInfoManager = setmetatable({StartLTimer = function(delay, period, call)
        return timers.StartLTimer(delay, period, Watch("timer", call))
      end}, {__index = timers})
      -- Leaves the first match early.
      function BeginMatch()
        match = match + 1
        print("test: match " .. match)
        local Inputs = require "Inputs"
        for _ = 1, 2 do Inputs.On(110, Watch("handler", function() end)) end
        timers.StartLTimer(20000, 0, function() Inputs.Send(110) end)
        if match == 1 then timers.StartLTimer(50000, 0, function() require("Match").Leave() end) end
      end
    )");
    // Here the counter goes up at the start of a match, before what follows can start timers of
    // its own.
    sample.Change("lua/Match.lua", "    ListenToBackKey()\n    if players > 0",
                  "    BeginMatch()\n    if players > 0");
    // The two notes come from `BeginMatch` itself. A leftover timer or handler would add a third,
    // and so would a warning.
    EXPECT_THAT(CollectNotes(sample, {"battle=" + battle, "matches=2"}, 40),
                ElementsAre("match 1", "match 2"));
  }
}

TEST(SampleLogTest, PagesCanShowEachCharacter) {
  const SampleProgram sample;
  // The mark is printed before the avatars are made, because `CollectNotes` drops warnings that
  // come before the first mark.
  sample.Change("lua/Lobby.lua", "    local chosen\n", R"(    local chosen
    print("test: page")
    for _, name in ipairs {"Hero", "Wolf", "OldWolf", "Cub", "Shadow"} do
      CharacterHelper.CreateUIAvatar(page, name, 0, function() end)
    end
  )");
  // A character that can't be shown would log a complaint after "page" and so lengthen the list.
  EXPECT_THAT(CollectNotes(sample, {"screen=1"}, 4), ElementsAre("page"));
}

}  // namespace
}  // namespace app
