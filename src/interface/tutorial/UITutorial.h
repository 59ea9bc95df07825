// The interface's functions for tutorial scripts: a mask over everything but one control, a pointing finger,
// effects, scrolling to an item, and reports of the player's actions by the message "TutorialEvent".
#pragma once

#include "battle/fighters/FightableCharacter.h"
#include "interface/toolkit/UIUtils.h"
#include "interface/tutorial/TutorialEventTrigger.h"
#include "interface/tutorial/TutorialMask.h"

namespace interface {

class UITutorial final : public engine::Component {
 public:
  using Name = const std::string&;
  static void Describe(engine::TypeBuilder<UITutorial>& type);

  float fxDepth = 10;  // depth of the plane for effects; read at creation

  // Hides all objects of the tutorial.
  void Reset();
  // `root` and `pos` name an interface and a path below it.
  void AddEvent(Name root, Name pos, Name condition, Name eventID);
  void RemoveEvent(Name root, Name pos, Name condition);
  // Sends `tutoEventID` once, when the character first enters one of the states, which are separated by ';'.
  void ListenCharacterStateEventOnce(Name characterName, Name stateNames, Name tutoEventID);
  void EnableUI(Name pathRoot, Name path, Name posRoot, Name pos, bool reposition, bool disableWithPos);
  void DisableUI(Name root, Name path, bool reposition);
  void FocusItemOfScrollView(Name root, Name path);
  void SetScrollViewDrag(Name root, Name path, float dragX, float dragY);
  void PlayUIFX(Name fxName, Name pos);
  void StopUIFX(Name fxName, Name pos);
  void ShowMask(engine::Transform* target, engine::Transform* maskTarget, Name finger, Name eventCondition,
                Name eventID, Name maskEventID, bool disableWithTarget, bool pause, bool fullScreenClick,
                bool pointMaskTarget, int32_t mt, engine::Transform* tipTarget);
  // Also removes the events that `ShowMask` has added since the last closing.
  void CloseMask();

  void OnCreated() override;
  void OnDestroyed() override;

 private:
  // Name of the effect and path of the widget.
  using FXKey = std::pair<std::string, std::string>;
  struct RunningFX {
    int64_t serial = 0;  // number of the play; an older one that loads late is stopped
    battle::PlayedFX played;
  };
  struct StateWatch {
    engine::Ref<battle::FightableCharacter> character;
    engine::Delegate<void(const std::string&)> handler;
  };
  void PointAt(Name finger, engine::Transform& at);
  void Arm(engine::SceneObject& target, TutorialEventTrigger::Condition condition, Name eventID);
  void EndWatch(int64_t serial);

  Plane fxPlane_;
  std::map<FXKey, RunningFX> fxMap_;
  engine::Ref<engine::Transform> tutoRoot_;
  engine::Ref<TutorialMask> mask_;
  std::vector<std::function<void()>> onMaskClosed_;
  std::map<int64_t, StateWatch> watches_;
  int64_t lastSerial_ = 0;
};

}  // namespace interface
