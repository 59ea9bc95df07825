// A point of the stage that asks the server what to spawn there, once or repeatedly.
#pragma once

#include "battle/fighters/ports/PartRef.h"
#include "battle/room/ports/StageParts.h"
#include "battle/stage/RoomCommandData.h"
#include "engine/SceneObject.h"
#include "engine/base/Delegate.h"

namespace battle {

class MonsterSpawner;
class RoomCommandHandler;

// Carries out one answer of the server, for instance by spawning monsters.
class IRoomCommandImplementer {
 public:
  virtual ~IRoomCommandImplementer() = default;
  virtual void Execute(const RoomCommandData& cmdData, RoomCommandHandler& handler) = 0;
  virtual void Stop() = 0;
  virtual bool IsFinished() const = 0;
  virtual void Destroy() = 0;
};

class RoomCommandHandler final : public CommandPoint {
 public:
  enum class RepeatMode : int32_t {
    NoRepeat,
    RepeatOnFinish,
    RepeatOnCooldown,
    RepeatOnFinishAndCooldown,
    RepeatOnFinishOrCooldown
  };
  // When the cooldown begins: when the server's answer arrives, or when everything that it spawned is gone.
  enum class CooldownMode : int32_t { CooldownOnStart, CooldownOnFinish };
  using Implementer = PartRef<IRoomCommandImplementer>;

  static void Describe(engine::TypeBuilder<RoomCommandHandler>& type);
  RoomCommandHandler() { canBeMapIndicated = true; }

  RepeatMode repeatMode = RepeatMode::NoRepeat;
  CooldownMode cooldownMode = CooldownMode::CooldownOnStart;
  LFloat repeatCooldownTime = LFloat::FromRaw(100000);  // seconds

  // Sent for each answer of the server. The argument is empty if the answer starts nothing.
  engine::Event<const Implementer&> onImplementerCreated;
  engine::Event<> onFinished;
  // The spawner of each of the server's answers so far: never set for an answer without monsters, and null
  // once all its monsters are dead.
  const std::vector<engine::Ref<MonsterSpawner>>& GetWaves() const { return waves_; }

  // Whether a stage behaviour or an answer of the server has ever started the point.
  bool isActivated() const { return phase_ != Phase::Idle; }
  // Has the point ask the server in its next tick. Does nothing while it is active already.
  void Reactivate();
  void Stop();
  // Drops the reference to a finished implementer, such as a monster spawner, as other handlers may reuse it.
  void Forget(const Implementer& ended);

  bool IsAvaiable() const override { return IsActiveInMatch(GetSceneObject()) && !isFinished(); }
  bool isFinished() const override { return phase_ == Phase::Finished; }
  int32_t GetRequestCount() const override { return requestCount_; }
  void AskAgain() override;
  void OnFixedUpdate() override;
  bool OnReceiveRoomCommandData(const engine::ScriptTable& data, std::optional<int32_t> unaskedBy) override;

  void OnCreated() override;

 private:
  enum class Phase : uint8_t {
    Idle,
    Due,      // asks the server in the next tick
    Asking,   // waits for the answer
    Running,  // has an answer, and may ask again
    Finished
  };

  bool IsImplementerDone() const { return !implementer_ || implementer_.Get()->IsFinished(); }
  bool IsCooldownOver() const;
  bool CanRepeat() const;
  void StartCooldown();
  void BeginRequest();
  void Ask();
  void Finish();

  Phase phase_ = Phase::Idle;
  bool isAsked_ = false;  // this client has sent the request
  int32_t requestCount_ = 0;
  bool isInCooldown_ = false;
  LFloat remainCooldownTime_;
  RoomCommandData cmdData_;
  Implementer implementer_;
  std::vector<engine::Ref<MonsterSpawner>> waves_;
};

}  // namespace battle
