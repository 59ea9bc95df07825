// Dialogues and tips, which the scripts show in ways of their own, and the texts of speech bubbles, which
// they keep here.
#pragma once

#include "battle/data/TableRow.h"
#include "engine/TypeBuilder.h"

namespace battle {

// What a bubble says: all texts in order, or one of them.
struct Dialogue3DData {
  static void Describe(engine::TypeBuilder<Dialogue3DData>& type);
  void From(const TableRow& row);
  std::string dialogueID;
  bool randomly = false;
  std::vector<std::string> allTexts;
  bool valid() const { return !allTexts.empty(); }
  // What it says this time. A choice takes one draw of the battle's.
  std::vector<std::string> texts() const;
};

class DialogueManager {
 public:
  static void Describe(engine::TypeBuilder<DialogueManager>& type);

  using Action = engine::Delegate<void()>;
  using DialogueDelegate = engine::Delegate<bool(std::string dialogueID)>;
  // True when it was shown; then the action runs once it closes.
  using DialogueDelegateWithCallback = engine::Delegate<bool(std::string dialogueID, Action cb)>;

  // The scripts' functions.
  static inline DialogueDelegateWithCallback showDialogueAction;
  static inline DialogueDelegate closeDialogueAction;
  static inline DialogueDelegate isDialogueTriggeredAction;
  static inline DialogueDelegate recordTriggeredDialogueAction;
  static inline DialogueDelegateWithCallback showTipAction;
  static inline DialogueDelegate closeTipAction;
  static inline DialogueDelegate isTipTriggeredAction;
  static inline DialogueDelegate recordTriggeredTipAction;

  // `onClosed` runs exactly once: at once when nothing is shown. With `record` it counts as triggered from
  // now on.
  static void ShowDialogue(const std::string& dialogueID, bool record, const Action& onClosed);
  static void CloseDialogue(const std::string& dialogueID);
  static bool IsDialogueTriggered(const std::string& dialogueID);
  static void ShowTip(const std::string& tipID, bool record, const Action& onClosed);
  static void CloseTip(const std::string& tipID);
  static bool IsTipTriggered(const std::string& tipID);
  static void OnTipFinished(const std::string& /*tipID*/) {}

  // Adds the bubbles of a script table.
  static void InitDialogue3D(const engine::ScriptTable& table);
  // Null when there is none.
  static const Dialogue3DData* GetDialogue3DData(const std::string& dialogueID);

  // As when the scripts end.
  static void Clear();
};

}  // namespace battle
