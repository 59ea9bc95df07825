// The match being played. Scripts set it up, start it and end it; the lockstep loop steps it in each tick.
#pragma once

#include "battle/actors/WeaponManager.h"
#include "battle/data/SpawnInfo.h"
#include "battle/fighters/ports/Battlefield.h"
#include "battle/room/BaseRoom.h"
#include "battle/room/CutsceneManager.h"
#include "battle/room/RoomCommands.h"
#include "battle/room/RoomLoading.h"
#include "battle/room/RoomPauses.h"
#include "battle/room/RoomPlayers.h"
#include "battle/room/RoomSpawner.h"
#include "battle/room/SecretBudget.h"
#include "battle/room/SwitchedColliders.h"
#include "battle/room/ports/Shows.h"
#include "battle/room/ports/StageServices.h"
#include "navigation/MoveLine.h"

namespace battle {

class MonsterSource;

struct RoomData {
  std::string battleConfig;  // name of the child of `battleConfigRoot` to play
  DifficultyBonusInfo difficultyBonus;
  void From(const TableRow& row);
};

// A message from one client's scripts to those of all clients.
struct CustomRoomMessage {
  static void Describe(engine::TypeBuilder<CustomRoomMessage>& type);
  int32_t sender = 0;  // player id
  std::string type;
  std::string message;
  void From(const TableRow& row);
};

class Room final : public BaseRoom, public RoomSpawner {
 public:
  using Completed = std::function<void()>;
  static constexpr const char* WeaponBoxUrl = "WeaponBox";  // template name of all weapon boxes

  static void Describe(engine::TypeBuilder<Room>& type);
  using BaseRoom::current;

  // Set by designers, or found by their names.
  engine::Ref<engine::Transform> battleConfigRoot;  // holds the battle configurations; at most one is active
  engine::Ref<engine::Transform> sceneWinCameraRoot;
  engine::Ref<engine::SceneObject> indicatorPrefab;

  // Shared, as scripts may keep the record after the room has ended.
  const std::shared_ptr<StatusData> statusRecord = std::make_shared<StatusData>();
  StatusData& status = *statusRecord;
  RoomData roomData;
  std::function<void(const std::string& dialogueID)> onDialogueFinished;
  int32_t totalBossValue = 0;
  RefList<AIMoveTargetBase> aiMoveTargets;

  // ---- The match, in the order in which scripts call
  void InitRoom(const engine::ScriptTable& roomDataRaw);
  void SetStatusRawData(const engine::ScriptTable& rawData);
  void Preload(Completed completed);
  void FirstLoadBegin(const Completed& completed);
  void Begin();
  void Finish();
  void Fail();
  void Pause() { pauses_.Pause(); }
  void Resume() { pauses_.Resume(); }
  // Pauses the match until the returned handle is released.
  std::shared_ptr<void> HoldPlay() { return pauses_.Hold(); }
  // Whether other players take part. The match then goes on during a pause, which stops only this device's
  // controls.
  static bool IsOnline();
  // True until the lockstep loop of the match starts. Until then clients load at different speeds.
  static bool IsLoading();
  // True while the script call that has begun the match runs, unless the match has ticked before. Later calls
  // before the first tick may differ between devices.
  bool IsBeginning() const;
  bool IsOver() const override { return phase_ == Phase::Over; }
  // Logs a warning when scripts call `member` outside a tick of a running online match: other clients don't
  // make the same change. Each member is logged only once.
  static void WarnOutsideTick(std::string_view owner, std::string_view member);
  // Like WarnOutsideTick, but also warns inside a tick. For changes to this device's own player, who is a
  // different player on each client.
  static void WarnOnline(std::string_view owner, std::string_view member);
  void PauseForCutscene(bool pause) { pauses_.PauseForCutscene(pause); }

  // ---- Loading
  void OnReceiveRoomPreloadData(const engine::ScriptTable& data) { loading_.OnReceiveRoomPreloadData(data); }
  void CacheCharacterToPreload(Character& character) {
    if (!loadingCompleted_) loading_.CacheCharacterToPreload(character);
  }
  // Gives the AI template `robotAIRes` to all bots that are copied from the template `original` as long as
  // this room is the current one.
  void UseRobotAI(Player& original, const std::string& robotAIRes) {
    loading_.UseRobotAI(original, robotAIRes);
  }

  // ---- The scene
  // Adds the colliders below this room to the collision world. Those of avatars in the interface and of a
  // room that is just ending stay out.
  void InitColliders();
  engine::Transform& GetSceneRoot() const { return GetTransform(); }
  engine::SceneObject& AddRoomObject(std::string name);
  // The room itself without a name. Adds an object if none has that name.
  engine::Transform& GetSceneParent(std::string_view name);
  void AttachToScene(engine::SceneObject& object, std::string_view parentName = {}) override;
  // Returns the first object of that name, even if it is inactive. Searches first what belongs to the stage,
  // then fighters, then configurations that are off, and only then what pages, effects and scripts have
  // added: that may exist on this device alone.
  engine::SceneObject* FindSceneObject(std::string_view name) const;
  void FindSceneObjects(std::span<const std::string> objectNames, std::vector<engine::SceneObject*>& objects,
                        bool activeOnly) const override;
  void InitSceneCamera();
  engine::SceneObject* GetCameraObject() const;

  // ---- Events during the match
  void OnStageTimeChanged(float stageTime);
  void OnStageEnded() { status.isBattleEnded = true; }
  void OnBattleResult();
  void SetTotalBossValue(int32_t value) { totalBossValue += value; }
  navigation::MoveLine* GetMoveLine(int32_t lineID) const;
  engine::Transform* GetIndicationPoint();
  void PlayWinCamera(const Completed& completed);
  void PlayCutscene();
  void WaitCutscene(Completed completed);
  void EnableCutsceneRoot(bool enabled);

  // ---- Players
  void PlacePlayer(Player& player) { players_.PlacePlayer(player); }
  void RelivePlayer(int32_t playerID) { players_.RelivePlayer(playerID); }
  void ReliveAllPlayers() { players_.ReliveAllPlayers(); }
  void SavePlayerState(int32_t playerID) { players_.SavePlayerState(playerID); }
  void ResetPlayerState(int32_t playerID) { players_.ResetPlayerState(playerID); }
  SecretBudget secrets;

  // ---- Messages
  bool RequestRoomCommand(const CommandPoint& point) { return commands_.RequestRoomCommand(point); }
  void OnReceiveRoomCommand(const engine::ScriptTable& data) { commands_.OnReceiveRoomCommand(data); }
  void SendCustomRoomMessage(const std::string& type, const std::string& message);
  void OnReceiveCustomRoomMessage(const engine::ScriptTable& data) { TellMessage(TableRow(data)); }

  // Functions that apply changes sent by parts of the stage, by the kind of change. The stage layer fills the
  // map. They are called in the same tick on all clients, see lockstep/loop/Changes.h.
  static inline std::map<std::string, bool (*)(ChangeID id, const engine::Json& values, int32_t sender)>
      stageChanges;
  void SendStageChange(const std::string& kind, const std::string& id, engine::Json values) {
    changes_.Send(kind, id, std::move(values));
  }
  // Sends a change of this device's own player to all clients. Each call counts as a new change, even if its
  // values are the same as before.
  void SendOwnChange(const std::string& kind, engine::Json values);
  // Returns the number for the next change that the scene object named `part` sends. The count goes by name,
  // so an object that replaces another one continues its count.
  int32_t CountChange(const std::string& part) { return ++changeCounts_[part]; }
  // Returns the index of `part` among all components `T` of the room, or -1. It identifies the component on
  // all clients, as names may repeat.
  template <class T>
  int32_t NumberOf(const T& part) const {
    const auto all = GetSceneObject().GetComponentsInChildren<T>(true);
    const auto found = std::ranges::find(all, &part);
    return found == all.end() ? -1 : static_cast<int32_t>(found - all.begin());
  }

  // Call it in a tick. Switches the objects' colliders in the simulation, too.
  static void EnableObjects(const RefList<engine::SceneObject>& objects, bool enabled);

  // Reports to all clients that this one has finished showing what `node` displays. `run` counts how often
  // the node has begun. Only the first client's report counts.
  void TellShown(const RoomNode& node, int32_t run);

  // ---- Functions of `Battlefield`; RoomRegistry and RoomSpawner implement most others
  bool IsInBattleRoom() const override { return true; }
  // Always true online, as clients finish loading at different times and must not decide by it.
  bool isLoadingCompleted() const override;
  bool isBattleEnded() const override { return status.isBattleEnded; }
  bool isMinimapEnabled() const override { return status.isMinimapEnabled; }
  bool isFullMapBattle() const override { return status.isFullMapBattle; }
  LFloat stageTime() const override { return status.stageTime; }
  void ChangeWeapon(int32_t playerID) override { WeaponManager::ChangeWeapon(playerID); }
  void SetSecretData(Player& player) override { secrets.SetSecretData(player); }
  int32_t GenerateNextMonsterPlayerID() override { return ++nextMonsterPlayerID_; }
  int32_t GenerateNextFuryIncReqID() override { return ++nextFuryIncReqID_; }
  int32_t GenerateNextHitsIncReqID() override { return ++nextHitsIncReqID_; }
  bool IsTestScene() const override;
  void AddCharacter(Character& character) override;

  // ---- The tick
  bool ApplyInputs(int32_t playerID, std::span<const LockstepInput> inputs) override;
  void OnFixedUpdate() override;

  void OnCreated() override;
  void OnStarted() override;
  void OnDestroyed() override;

 private:
  void CreatePools();
  void ListenAll();
  void Subscribe();
  void LeaveStage();
  void OnStageOver();
  void EndShows();
  bool IsPastLoading() const;
  void PutInOrder();
  void HandleChanges();
  void EnableConfiguration(std::string_view name);
  static void SwitchOn(engine::SceneObject& configuration);
  void BuildRoomData();
  void FindCutscene();

  void OnLoadingTasksAllDone();
  void OnStartDialogue(std::string dialogueID);
  void OnFinishDialogue(std::string dialogueID);
  void OnPlayerDead(Player* player);
  void OnPlayerRelive(int32_t playerID);
  void OnStartRobotAI();
  void OnMonsterDead(MonsterSource* source, FightableCharacter* attacker,
                     std::shared_ptr<const MonsterSpawnInfo> info);
  void OnChargeBegin(const engine::Json& params, uint32_t playerID);
  void OnChargeDirection(const engine::Json& params, uint32_t playerID);

  void TellMessage(const TableRow& row);
  bool OnNodeShown(ChangeID id);
  bool OnMessage(ChangeID id, const engine::Json& values, int32_t sender);

  RefList<RoomNode> roomBehaviors_;  // nodes of the active battle configuration, then global ones
  RefList<RoomNode> globalRoomBehaviors_;
  RefList<navigation::MoveLine> moveLines_;
  engine::Ref<CommandImplementers> implementers_;
  engine::Ref<engine::SceneObject> curStageCfg_;
  engine::Ref<engine::SceneObject> cutsceneRoot_;
  engine::Ref<engine::CutscenePlayer> cutscene_;

  RoomChanges changes_;
  RoomCommands commands_{changes_};
  int32_t ownChangeCount_ = 0;
  std::map<std::string, int32_t> changeCounts_;
  std::optional<int64_t> toldStageTime_;   // last value sent by `OnStageTimeChanged`
  std::map<int64_t, int32_t> stageTimes_;  // how often each stage time was sent to all clients
  CustomRoomMessage customRoomMessage_;

  RoomLoading loading_{*this};
  bool loadingCompleted_ = false;
  RoomPlayers players_{*this, status};
  std::shared_ptr<void> startLock_;  // the pause from set-up to `Begin`
  RoomPauses pauses_{*this, status, changes_};
  SwitchedColliders switched_;

  // never goes back: a room plays one match
  enum class Phase { Loading, Begun, Over } phase_ = Phase::Loading;
  int64_t begunIn_ = -1;  // `LuaState::latestCall` when the match began
  uint32_t frameReceiverID_ = 0;
  uint32_t chargeBeginID_ = 0;
  uint32_t chargeDirectionID_ = 0;
  int32_t nextFuryIncReqID_ = 0;
  int32_t nextHitsIncReqID_ = 0;
  int32_t nextMonsterPlayerID_ = 1000;
};

}  // namespace battle
