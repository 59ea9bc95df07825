/*
 * Passes requests for dialogues and tips on to functions installed by scripts, and keeps a table
 * of speech bubble texts. Dialogues and tips share the helpers Ask and Show and differ only in the
 * functions they hand over. Bubbles take another path: InitDialogue3D fills the table,
 * GetDialogue3DData finds a row, and the row's texts() picks what to display. All of this state is
 * static, so it lasts until Clear.
 */
#include "battle/data/DialogueManager.h"

#include "battle/data/DataTable.h"
#include "core/UtilExRandom.h"
#include "engine/Guard.h"
#include "engine/Random.h"
#include "engine/Service.h"
#include "lockstep/loop/LockstepManager.h"
#include "script_slots/LuaFunctionHelper.h"

namespace battle {
namespace {

constexpr const char* TEXT_ROOT = "text";

// The key is a view into the row's own dialogueID, so that string must not change while the row is
// in the table.
DataTable<std::string_view, Dialogue3DData> dialogue3DMap(
    "dialogue 3D", [](const Dialogue3DData& row) { return std::string_view(row.dialogueID); },
    "Duplicated dialogue 3D data [{0}]");

// A function that isn't installed counts as the answer false.
bool Ask(const DialogueManager::DialogueDelegate& script, const std::string& id) {
  return script && script(id);
}

void Show(const DialogueManager::DialogueDelegateWithCallback& show,
          const DialogueManager::DialogueDelegate& remember, const std::string& id, bool record,
          const DialogueManager::Action& onClosed) {
  const std::string what = "The dialogue or tip " + id;
  // Set inside the function given to the helper and read after it, as the script's answer also
  // decides whether to record.
  bool isShown = false;
  script_slots::LuaFunctionHelper::Show(
      what, [&](const auto& close) { return isShown = show && show(id, close); }, onClosed);
  // Something that wasn't shown is not recorded, so it doesn't count as triggered and can still
  // come up later.
  if (isShown && record) engine::Guard(what, [&] { Ask(remember, id); });
}

}  // namespace

void Dialogue3DData::From(const TableRow& row) {
  using Self = Dialogue3DData;
  row.Read<&Self::dialogueID, &Self::randomly>(*this);
  // Reads text1, text2 and so on up to the first empty one. If text3 is empty, the result is two
  // texts, even if text4 has one.
  for (int32_t number = 1;; ++number) {
    std::string text;
    row.Read(engine::Format("{0}{1}", TEXT_ROOT, number), text);
    if (text.empty()) return;
    allTexts.push_back(std::move(text));
  }
}

std::vector<std::string> Dialogue3DData::texts() const {
  // Without this test for an empty list, `last` would be -1 and there would be no text to pick.
  if (!randomly || !valid()) return allTexts;
  const int32_t last = static_cast<int32_t>(allTexts.size()) - 1;
  // Scripts may read this at any time, but only ticks may draw from the match's random numbers.
  const LockstepManager* const loop = LockstepManager::Instance.Get();
  // `last` is the highest index: three texts give a draw from 0 to 2. Inside a tick the draw
  // advances the match's random numbers, so calling this a different number of times on one client
  // would change its later draws.
  const int32_t choice = loop && loop->IsInTick() ? UtilEx::RandomRange(0, last)
                                                  : engine::Service<engine::Random>().Between(0, last);
  return {allTexts[static_cast<size_t>(choice)]};
}

void DialogueManager::ShowDialogue(const std::string& dialogueID, bool record, const Action& onClosed) {
  Show(showDialogueAction, recordTriggeredDialogueAction, dialogueID, record, onClosed);
}
void DialogueManager::CloseDialogue(const std::string& dialogueID) {
  Ask(closeDialogueAction, dialogueID);
}
bool DialogueManager::IsDialogueTriggered(const std::string& dialogueID) {
  return Ask(isDialogueTriggeredAction, dialogueID);
}

void DialogueManager::ShowTip(const std::string& tipID, bool record, const Action& onClosed) {
  Show(showTipAction, recordTriggeredTipAction, tipID, record, onClosed);
}
void DialogueManager::CloseTip(const std::string& tipID) {
  Ask(closeTipAction, tipID);
}
bool DialogueManager::IsTipTriggered(const std::string& tipID) {
  return Ask(isTipTriggeredAction, tipID);
}

// Adds to the rows already there. For an id that is already in the table, the old row stays and an
// error is logged.
void DialogueManager::InitDialogue3D(const engine::ScriptTable& table) {
  dialogue3DMap.Fill(table);
}

const Dialogue3DData* DialogueManager::GetDialogue3DData(const std::string& dialogueID) {
  return dialogue3DMap.Find(dialogueID);
}

// Destroys the rows, so pointers from GetDialogue3DData must not be used afterwards.
void DialogueManager::Clear() {
  showDialogueAction = showTipAction = nullptr;
  closeDialogueAction = isDialogueTriggeredAction = recordTriggeredDialogueAction = nullptr;
  closeTipAction = isTipTriggeredAction = recordTriggeredTipAction = nullptr;
  dialogue3DMap.Clear();
}

}  // namespace battle
