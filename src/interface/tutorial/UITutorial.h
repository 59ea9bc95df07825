// Functions for the scripts of the tutorial: a mask over everything but one control, a pointing finger,
// effects, and scrolling to an item. The message "TutorialEvent" tells the scripts what the player does.
#pragma once

#include "battle/fighters/FightableCharacter.h"
#include "interface/toolkit/UIUtils.h"
#include "interface/tutorial/TutorialEventTrigger.h"
#include "interface/tutorial/TutorialMask.h"

namespace interface {

class UITutorial final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<UITutorial>& type);

  float fxDepth = 10;  // z coordinate of effects; read only when this component is created

  // Hides everything that the tutorial shows.
  void Reset();
  // `root` is the name of an interface, `pos` the path of an object in it. `eventID` is sent to scripts when
  // `condition` is met there.
  void AddEvent(const std::string& root, const std::string& pos, const std::string& condition,
                const std::string& eventID);
  void RemoveEvent(const std::string& root, const std::string& pos, const std::string& condition);
  // Sends `tutoEventID` to scripts when the character first enters one of the states, and never again.
  // `stateNames` are separated by ';'.
  void ListenCharacterStateEventOnce(const std::string& characterName, const std::string& stateNames,
                                     const std::string& tutoEventID);
  void EnableUI(const std::string& pathRoot, const std::string& path, const std::string& posRoot,
                const std::string& pos, bool reposition, bool disableWithPos);
  void DisableUI(const std::string& root, const std::string& path, bool reposition);
  void FocusItemOfScrollView(const std::string& root, const std::string& path);
  void SetScrollViewDrag(const std::string& root, const std::string& path, float dragX, float dragY);
  void PlayUIFX(const std::string& fxName, const std::string& pos);
  void StopUIFX(const std::string& fxName, const std::string& pos);
  void ShowMask(engine::Transform* target, engine::Transform* maskTarget, const std::string& finger,
                const std::string& eventCondition, const std::string& eventID, const std::string& maskEventID,
                bool disableWithTarget, bool pause, bool fullScreenClick, bool pointMaskTarget, int32_t mt,
                engine::Transform* tipTarget);
  // Closes the mask. Also removes the events that `ShowMask` has added.
  void CloseMask();

  void OnCreated() override;
  void OnFrame() override { FollowTargets(); }
  void OnDestroyed() override;

 private:
  // Name of an effect, and path of the widget over which it plays.
  using FXKey = std::pair<std::string, std::string>;
  struct RunningFX {
    // Number of the latest request to play this effect. Effects of earlier requests are stopped when they are
    // loaded.
    int64_t serial = 0;
    battle::PlayedFX played;
  };
  struct StateWatch {
    engine::Ref<battle::FightableCharacter> character;
    engine::Delegate<void(const std::string&)> handler;
  };
  struct Pointing {
    engine::Ref<engine::SceneObject> finger;
    engine::Ref<engine::Transform> target;
    bool isShown = false;
  };
  // Hides the mask's fingers with their targets, and shows them again with these.
  void FollowTargets();
  void PointAt(const std::string& finger, engine::Transform& at);
  void Arm(engine::SceneObject& target, TutorialEventTrigger::Condition condition,
           const std::string& eventID);
  void EndWatch(int64_t serial);

  Plane fxPlane_;
  std::map<FXKey, RunningFX> fxMap_;
  engine::Ref<engine::Transform> tutoRoot_;
  engine::Ref<TutorialMask> mask_;
  std::vector<std::function<void()>> onMaskClosed_;
  std::vector<Pointing> pointings_;
  std::map<int64_t, StateWatch> watches_;
  int64_t lastSerial_ = 0;
};

}  // namespace interface
