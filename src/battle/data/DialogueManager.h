// Shows dialogues and tips by functions that scripts install here. Also keeps the texts of speech bubbles,
// which scripts provide.
#pragma once

#include "battle/data/TableRow.h"
#include "engine/TypeBuilder.h"

namespace battle {

// The texts of a speech bubble: all in order or, with `randomly`, one of them.
struct Dialogue3DData {
  static void Describe(engine::TypeBuilder<Dialogue3DData>& type);
  void From(const TableRow& row);
  std::string dialogueID;
  bool randomly = false;
  std::vector<std::string> allTexts;
  bool valid() const { return !allTexts.empty(); }
  // The texts to show now. With `randomly` this takes one draw from the battle's random numbers.
  std::vector<std::string> texts() const;
};

class DialogueManager {
 public:
  static void Describe(engine::TypeBuilder<DialogueManager>& type);

  using Action = engine::Delegate<void()>;
  using DialogueDelegate = engine::Delegate<bool(std::string dialogueID)>;
  // Returns true when the dialogue or tip was shown, and then runs `cb` once it is closed.
  using DialogueDelegateWithCallback = engine::Delegate<bool(std::string dialogueID, Action cb)>;

  // Functions that scripts install.
  static inline DialogueDelegateWithCallback showDialogueAction;
  static inline DialogueDelegate closeDialogueAction;
  static inline DialogueDelegate isDialogueTriggeredAction;
  static inline DialogueDelegate recordTriggeredDialogueAction;
  static inline DialogueDelegateWithCallback showTipAction;
  static inline DialogueDelegate closeTipAction;
  static inline DialogueDelegate isTipTriggeredAction;
  static inline DialogueDelegate recordTriggeredTipAction;

  // `onClosed` runs exactly once, and at once when nothing is shown. With `record` the dialogue or tip counts
  // as triggered from now on.
  static void ShowDialogue(const std::string& dialogueID, bool record, const Action& onClosed);
  static void CloseDialogue(const std::string& dialogueID);
  static bool IsDialogueTriggered(const std::string& dialogueID);
  static void ShowTip(const std::string& tipID, bool record, const Action& onClosed);
  static void CloseTip(const std::string& tipID);
  static bool IsTipTriggered(const std::string& tipID);
  static void OnTipFinished(const std::string& /*tipID*/) {}

  // Adds the bubbles of a script table.
  static void InitDialogue3D(const engine::ScriptTable& table);
  // Null for an unknown id.
  static const Dialogue3DData* GetDialogue3DData(const std::string& dialogueID);

  // Empties functions and texts, which scripts then have to set again.
  static void Clear();
};

}  // namespace battle
