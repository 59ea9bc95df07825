// Calculates where the camera stands relative to its target, and its angles. It always looks in the same
// direction; only its distance changes. `GameMainCamera` moves the camera there.
#pragma once

#include <optional>

#include "battle/data/CameraTypes.h"
#include "battle/fighters/Player.h"

namespace battle {

class CameraPositioner final : public engine::Component {
 public:
  enum class State : int32_t { Normal, Battle };
  enum class Action : int32_t { None, ManRot, RunRot, RunRotOppo, BatCam, Restore, Evolution, StageEnd };

  // Camera values that designers set for a state of the battle or a place in a stage. They are only stored:
  // the camera doesn't use them.
  using StateData = CameraStateData;
  using EndCallback = engine::Delegate<void()>;

  static void Describe(engine::TypeBuilder<CameraPositioner>& type);

  engine::Vector3 positionOffset;
  bool forceDirty = false;  // calculates the camera's position in every frame, even if nothing has changed
  engine::Vector3 originEuler{45, 0, 0};
  // Distances ("dis") are multiplied by the followed player's `scaleFactorForCameraDis`, or by
  // `defaultFactor` if that is 0. Speeds are in units per second, timers in seconds.
  float initDis = 10;
  bool enableBattleDis = true;
  float disInBattle = 40;
  float speedWithBattle = 10;
  float resetTimerInBattle = 3;
  bool enableStageEndDis = true;
  float disOnStageEnd = 40;
  float moveSpeedOnStageEnd = 10;
  bool enableFactorDis = true;
  float defaultFactor = 1;
  bool enableEvolutionDis = true;
  float disOnEvolution = 20;
  float speedWithEvolution = 30;
  float resetTimerOnEvolution = 1;
  StateData stateNormal;
  StateData stateBattle;

  // The camera's position relative to its target, and its angles in the world.
  engine::Vector3 localPosition() const { return localPosition_; }
  engine::Vector3 localEulerAngles() const { return curRot_; }
  engine::Quaternion localRotation() const { return localRotation_; }
  float GetDistance() const { return curDis_; }

  void SetTarget(engine::Transform* target);
  void SetScaleFactor(bool isInit);
  void Reset();
  // Moves the camera to another distance. If `speed` is 0, the speed of the last such move is kept.
  void ScaleCameraView(float dis, float speed);
  void ResetCameraView();
  void StartBattleCamera(const BattleCameraArgs& args);
  // Moves the camera to the distance for the end of a stage, where it stays. `ended` is called when the
  // camera arrives. If the camera can't move, `ended` is called at once.
  void StartStageEndCamera(EndCallback ended);
  void StartEvolutionCamera();
  void CalcFinal(std::optional<float> forcedCurDis = {});

  // Returns the state that `SwitchState` has set. `StartCustomState` doesn't change it.
  State GetState() const { return curState_; }
  void SwitchState(State newState) { curState_ = newState; }
  void StartCustomState(const StateData& data) { stateCustom_ = data; }
  void StopCustomState() { stateCustom_.reset(); }
  void StopCurrentAction() { curAction_ = Action::None; }

  void OnLateFrame() override;
  void OnDisabled() override { TellStageEnd(); }

 private:
  void Begin(Action action, float distance, float speed, float hold);
  void Glide(float delta);
  void TellStageEnd();

  engine::Ref<Player> targetPlayer_;
  float nowFactor_ = 1;
  bool wasReset_ = false;
  bool isStageEnd_ = false;
  bool isInBattle_ = false;
  Action curAction_ = Action::None;
  float curDis_ = 0;
  float cameraTargetDis_ = 0;
  float smoothSpeed_ = 0;
  float resetTimer_ = 0;
  EndCallback onStageEndActionEnd_;

  bool dirty_ = false;
  engine::Vector3 localPosition_;
  engine::Quaternion localRotation_;
  engine::Vector3 curRot_;

  State curState_ = State::Normal;
  std::optional<StateData> stateCustom_;
};

}  // namespace battle
