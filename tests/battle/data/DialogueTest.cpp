/*
 * Checks that a dialogue or tip runs its closing callback once, however the hook that shows it
 * behaves, and that bubble texts are read from a table. The hooks are static members of
 * DialogueManager, so each one installed stays in force for the calls after it.
 */
#include "battle/data/DialogueManager.h"

#include "core/UtilExRandom.h"
#include "tests/battle/data/TablesTest.h"

namespace battle {
namespace {

using testing::ElementsAre;

class DialogueTest : public TablesTest {
 protected:
  // Hooks set by a test refer to its local variables, so they are cleared before the next test
  // runs.
  ~DialogueTest() override { DialogueManager::Clear(); }
};

TEST_F(DialogueTest, WhoeverWaitsForItsEndIsToldOnce) {
  int32_t closed = 0;
  const DialogueManager::Action close = [&] { ++closed; };
  DialogueManager::ShowDialogue("Intro", true, close);
  EXPECT_EQ(closed, 1) << "nobody shows dialogues";

  std::string seen;
  DialogueManager::recordTriggeredDialogueAction = [&](std::string id) { return seen = id, true; };
  // Calls back and then returns false. The false must not cause a second call, and the dialogue is
  // not recorded as triggered.
  DialogueManager::showDialogueAction = [](std::string, DialogueManager::Action cb) { return cb(), false; };
  DialogueManager::ShowDialogue("Intro", true, close);
  EXPECT_EQ(closed, 2) << "told by the script, which then says that it showed nothing";
  EXPECT_EQ(seen, "");

  DialogueManager::Action end;
  DialogueManager::showDialogueAction = [&](std::string, DialogueManager::Action cb) {
    return end = cb, true;
  };
  DialogueManager::ShowDialogue("Intro", true, close);
  EXPECT_EQ(seen, "Intro");
  EXPECT_EQ(closed, 2);
  // The hook kept its callback, which may be run twice; the count goes from 2 to 3 and no further.
  end();
  end();
  EXPECT_EQ(closed, 3);

  DialogueManager::showTipAction = [](std::string, DialogueManager::Action) -> bool {
    // A hook that throws must still let the waiting caller go on, with the error logged.
    throw std::runtime_error("no page");
  };
  DialogueManager::ShowTip("Jump", true, close);
  EXPECT_EQ(closed, 4);
  EXPECT_TRUE(log.Contains("no page"));
}

TEST_F(DialogueTest, ABubbleSaysItsTextsOrOneOfThem) {
  DialogueManager::InitDialogue3D(
      Table("{{dialogueID = 'all', text1 = 'a', text2 = 'b', text4 = 'd'},"
            " {dialogueID = 'one', randomly = true, text1 = 'a', text2 = 'b', text3 = 'c'},"
            " {dialogueID = 'one', text1 = 'z'}}"));
  EXPECT_TRUE(log.Contains("Duplicated dialogue 3D data [one]"));
  UtilEx::ResetSeed();
  EXPECT_THAT(DialogueManager::GetDialogue3DData("all")->texts(), ElementsAre("a", "b"));
  EXPECT_EQ(UtilEx::rndCalls, 0);
  EXPECT_EQ(DialogueManager::GetDialogue3DData("one")->texts().size(), 1u);
}

}  // namespace
}  // namespace battle
