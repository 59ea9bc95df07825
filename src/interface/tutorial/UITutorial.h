// What the scripts of a tutorial ask of the interface: a mask over everything but one control, with a
// pointing finger; effects; lists scrolled to an item; and word of what the player does, by the event
// "TutorialEvent".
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

  float fxDepth = 10;  // of the plane on which effects stand; read when the component is created

  // Hides all that belongs to the tutorial.
  void Reset();
  // Objects are named by their interface and the path below it.
  void AddEvent(Name root, Name pos, Name condition, Name eventID);
  void RemoveEvent(Name root, Name pos, Name condition);
  // The first time that the character enters one of the states, which stand apart by ';'.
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
  // Undoes what all openings since the last closing armed.
  void CloseMask();

  void OnCreated() override;
  void OnDestroyed() override;

 private:
  // By name and interface path.
  using FXKey = std::pair<std::string, std::string>;
  struct RunningFX {
    int64_t serial = 0;  // of the play; an older one that arrives late is stopped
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
