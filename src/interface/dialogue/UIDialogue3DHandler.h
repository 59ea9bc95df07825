// Speech bubbles of a battle, one over each character's head. Belongs on the same object as `BattleUI`.
#pragma once

#include <map>

#include "battle/fighters/Character.h"
#include "interface/dialogue/Dialogue3DHandler.h"
#include "interface/followers/UIFollowTarget.h"

namespace interface {

class UIDialogue3DHandler final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<UIDialogue3DHandler>& type);

  // Also adds bubbles for characters that exist already. If `newTemplate` is null, there are no bubbles.
  void Init(const engine::SceneObject* newTemplate);
  void Uninit();

  void OnDestroyed() override { Uninit(); }

 private:
  struct Dialogue3DInfo {
    // The speaker; replaced when another character gets the same network id.
    engine::Ref<battle::Character> character;
    engine::Ref<engine::SceneObject> instance;
    engine::Ref<UIFollowTarget> followTarget;
    engine::Ref<Dialogue3DHandler> handler;
  };
  using Character = battle::Character;

  void OnInitCharacter(Character* character, engine::Transform* pivot);
  void OnOpen(const battle::OpenDialogueEventArgs& args);
  void OnClose(Character* character);
  void OnDestroyCharacter(Character* character);
  Dialogue3DInfo MakeBubble() const;
  // Returns the character's speech bubble. Null if there is none, or if another character now has the same
  // network id.
  Dialogue3DInfo* Find(const Character* character);

  engine::Ref<engine::SceneObject> bubbleTemplate_;
  std::map<int32_t, Dialogue3DInfo> container_;  // speech bubbles by network id
  bool listens_ = false;
};

}  // namespace interface
