// Nodes that show something: cameras, dialogues, tips. It ends at another moment on each client; the first
// one to tell ends the node for all.
#pragma once

#include "battle/data/CameraTypes.h"
#include "battle/room/ports/Shows.h"
#include "battle/stage/behaviors/RoomBehavior.h"

namespace battle {

// Shown some time after the activation.
class DelayedShow : public RoomBehaviorRepeatable {
 public:
  static void Describe(engine::TypeBuilder<DelayedShow>& type);
  float delay = 0;  // seconds

 protected:
  bool IsShow() const override { return true; }
  DelayedShow() = default;
  void OnActivatedInternal() override;
  void OnFinishedInternal() override { StopRoutine(kRoutine); }
  // `ended` ends the run that asked, on all clients.
  virtual void Show(std::function<void()> ended) = 0;

 private:
  static constexpr const char* kRoutine = "Show";
  engine::Routine ShowLater(std::function<void()> ended);
};

class RoomShowTipBehavoir final : public DelayedShow {
 public:
  static void Describe(engine::TypeBuilder<RoomShowTipBehavoir>& type);
  std::string tipID;

 protected:
  // A tip that is still to come is shown after the node's end, too.
  void OnFinishedInternal() override {}
  void Show(std::function<void()> ended) override;
};

class RoomShowGameTipBehavoir final : public DelayedShow {
 public:
  static void Describe(engine::TypeBuilder<RoomShowGameTipBehavoir>& type);
  std::string locID;
  float duration = 1;

 protected:
  void Show(std::function<void()> ended) override;
  void OnFinishedInternal() override;
};

class RoomShowMonsterTipBehavior final : public DelayedShow {
 public:
  static void Describe(engine::TypeBuilder<RoomShowMonsterTipBehavior>& type);
  int32_t monsterID = 0;
  float duration = 1;

 protected:
  void Show(std::function<void()> ended) override;
  void OnFinishedInternal() override;
};

class RoomCloseGameTipBehavoir final : public DelayedShow {
 public:
  static void Describe(engine::TypeBuilder<RoomCloseGameTipBehavoir>& type) { type.Base<DelayedShow>(); }
  // Others were faster; the tip closes here, too.
  bool OnShown(int32_t run) override;

 protected:
  void OnActivatedInternal() override;
  void Show(std::function<void()> ended) override;

 private:
  bool isOpen_ = false;  // on this device, for all that the node knows
};

// Over at once; a delayed one is shown all the same.
class RoomShowTaskAimBehavoir final : public RoomBehaviorRepeatable {
 public:
  static void Describe(engine::TypeBuilder<RoomShowTaskAimBehavoir>& type);
  std::string locID;
  float duration = 1;
  float delay = 0;

 protected:
  void OnActivatedInternal() override;

 private:
  engine::Routine ShowLater();
};

class RoomDialogueBehavior final : public RoomBehavior {
 public:
  static void Describe(engine::TypeBuilder<RoomDialogueBehavior>& type);
  std::string dialogueID;

 protected:
  bool IsShow() const override { return true; }
  void OnActivatedInternal() override;
};

class RoomTutorialEventBehavior final : public RoomBehavior {
 public:
  static void Describe(engine::TypeBuilder<RoomTutorialEventBehavior>& type);
  std::string eventID;

 protected:
  void OnActivatedInternal() override;
};

// Looks at something for a while. Everybody may have to stand still meanwhile.
class RoomMoveCameraBehavior final : public RoomBehaviorRepeatable {
 public:
  static void Describe(engine::TypeBuilder<RoomMoveCameraBehavior>& type);
  engine::Ref<engine::Transform> target;
  float moveToTime = 1;
  float moveBackTime = 1;
  float keepTime = 2;
  bool keepOffset = true;
  bool pauseGameOnRunning = true;

 protected:
  bool IsShow() const override { return true; }
  void OnTriggeredInternal() override;
  void OnActivatedInternal() override;
  void OnFinishedInternal() override;

 private:
  static constexpr const char* kRoutine = "MoveCamera";
  engine::Routine MoveCamera();
  void MoveBack();
  bool isAway_ = false;
  bool paused_ = false;
};

class RoomCameraStateBehavoir final : public RoomBehaviorRepeatable {
 public:
  static void Describe(engine::TypeBuilder<RoomCameraStateBehavoir>& type);
  bool restoreOnEnd = false;
  CameraStateData cameraState;

 protected:
  void OnActivatedInternal() override;
  void OnFinishedInternal() override;
};

class RoomPlayMonsterEnterCameraBehavoir final : public RoomBehavior {
 public:
  static void Describe(engine::TypeBuilder<RoomPlayMonsterEnterCameraBehavoir>& type);
  std::string cameraAnimName;
  engine::Ref<EntranceCamera> roomCamera;  // else the first one below

 protected:
  bool IsShow() const override { return true; }
  void OnActivatedInternal() override;
  void OnFinishedInternal() override;

 private:
  bool locked_ = false;
};

}  // namespace battle
