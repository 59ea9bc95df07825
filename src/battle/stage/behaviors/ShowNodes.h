// Stage nodes that show cameras, dialogues and tips. Clients finish showing them at different times: the
// first one to finish ends the node for all.
#pragma once

#include "battle/data/CameraTypes.h"
#include "battle/room/ports/Shows.h"
#include "battle/stage/behaviors/RoomBehavior.h"

namespace battle {

class Room;

// Base of nodes that show something `delay` seconds after their activation.
class DelayedShow : public RoomBehaviorRepeatable {
 public:
  static void Describe(engine::TypeBuilder<DelayedShow>& type);
  float delay = 0;  // seconds

 protected:
  bool IsShow() const override { return true; }
  DelayedShow() = default;
  void OnActivatedInternal() override;
  void OnFinishedInternal() override { StopRoutine(kRoutine); }
  // Call `ended` when the display is over: it ends the node on all clients.
  virtual void Show(std::function<void()> ended) = 0;

 private:
  static constexpr const char* kRoutine = "Show";
  engine::Routine ShowLater(std::function<void()> ended);
};

// Shows a tip until it is closed.
class RoomShowTipBehavoir final : public DelayedShow {
 public:
  static void Describe(engine::TypeBuilder<RoomShowTipBehavoir>& type);
  std::string tipID;

 protected:
  // Keeps a pending tip: it is shown even after the node's end, unless both were missed.
  void OnFinishedInternal() override;
  void Show(std::function<void()> ended) override;
};

// Shows the tip text `locID` for `duration` seconds.
class RoomShowGameTipBehavoir final : public DelayedShow {
 public:
  static void Describe(engine::TypeBuilder<RoomShowGameTipBehavoir>& type);
  std::string locID;
  float duration = 1;

 protected:
  void Show(std::function<void()> ended) override;
  void OnFinishedInternal() override;
};

// Announces a monster for some seconds.
class RoomShowMonsterTipBehavior final : public DelayedShow {
 public:
  static void Describe(engine::TypeBuilder<RoomShowMonsterTipBehavior>& type);
  int32_t monsterID = 0;
  float duration = 1;

 protected:
  void Show(std::function<void()> ended) override;
  void OnFinishedInternal() override;
};

// Closes the tip that is shown.
class RoomCloseGameTipBehavoir final : public DelayedShow {
 public:
  static void Describe(engine::TypeBuilder<RoomCloseGameTipBehavoir>& type) { type.Base<DelayedShow>(); }
  // Closes this client's tip when another client has closed its own.
  bool OnShown(int32_t run) override;

 protected:
  void OnActivatedInternal() override;
  void Show(std::function<void()> ended) override;

 private:
  bool isOpen_ = false;  // whether this device's tip may still be open
};

// Shows the player's task, perhaps after a delay. The node itself ends at once.
class RoomShowTaskAimBehavoir final : public RoomBehaviorRepeatable {
 public:
  static void Describe(engine::TypeBuilder<RoomShowTaskAimBehavoir>& type);
  std::string locID;
  float duration = 1;
  float delay = 0;

 protected:
  void OnActivatedInternal() override;

 private:
  void ShowLater();
};

// Shows a dialogue until it is over.
class RoomDialogueBehavior final : public RoomBehavior {
 public:
  static void Describe(engine::TypeBuilder<RoomDialogueBehavior>& type);
  std::string dialogueID;

 protected:
  bool IsShow() const override { return true; }
  void OnActivatedInternal() override;
  void OnFinishedInternal() override;
};

// Sends an event to the tutorial.
class RoomTutorialEventBehavior final : public RoomBehavior {
 public:
  static void Describe(engine::TypeBuilder<RoomTutorialEventBehavior>& type);
  std::string eventID;

 protected:
  void OnActivatedInternal() override;
};

// Moves the camera to a target for a while, and may pause the game meanwhile.
class RoomMoveCameraBehavior final : public RoomBehaviorRepeatable {
 public:
  static void Describe(engine::TypeBuilder<RoomMoveCameraBehavior>& type);
  engine::Ref<engine::Transform> target;
  float moveToTime = 1;
  float moveBackTime = 1;
  float keepTime = 2;
  bool keepOffset = true;
  bool pauseGameOnRunning = true;
  void OnDestroyed() override;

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
  std::shared_ptr<void> pause_;
};

// Gives `cameraState` to the main camera, which only stores it, and takes it back at the end if
// `restoreOnEnd` is set.
class RoomCameraStateBehavoir final : public RoomBehaviorRepeatable {
 public:
  static void Describe(engine::TypeBuilder<RoomCameraStateBehavoir>& type);
  bool restoreOnEnd = false;
  CameraStateData cameraState;

 protected:
  void OnActivatedInternal() override;
  void OnFinishedInternal() override;
};

// Shows how a monster enters, with a camera of its own.
class RoomPlayMonsterEnterCameraBehavoir final : public RoomBehavior {
 public:
  static void Describe(engine::TypeBuilder<RoomPlayMonsterEnterCameraBehavoir>& type);
  std::string cameraAnimName;
  engine::Ref<EntranceCamera> roomCamera;  // if unset, the first one on this object or its children
  void OnDestroyed() override;

 protected:
  bool IsShow() const override { return true; }
  void OnActivatedInternal() override;
  void OnFinishedInternal() override;

 private:
  void Unlock();
  engine::Ref<Room> lockedRoom_;
  engine::Ref<EntranceCamera> camera_;  // shows the entrance since the node's activation
  int32_t entrance_ = 0;                // the number that `camera_` gave it
};

}  // namespace battle
