#include "battle/room/Room.h"

#include "battle/actors/CharacterCustomization.h"
#include "battle/actors/PlayerResourceCache.h"
#include "battle/actors/ports/MonsterSource.h"
#include "battle/combat/AttackBoxPool.h"
#include "battle/data/ChargeEvents.h"
#include "battle/data/GameLayer.h"
#include "battle/data/MonsterDataManager.h"
#include "battle/data/SkillDataManager.h"
#include "battle/fighters/FactionManager.h"
#include "battle/fighters/ports/LocalControls.h"
#include "battle/fighters/ports/MainCamera.h"
#include "battle/room/HiddenObjects.h"
#include "battle/room/RoomEvents.h"
#include "battle/room/ports/LocalClient.h"
#include "collision/2d/VTCreateCollider2D.h"
#include "collision/DesignedPose.h"
#include "collision/TickPoses.h"
#include "collision/VTPhysicsManager.h"
#include "core/SceneOperations.h"
#include "core/ScriptChanges.h"
#include "engine/As.h"
#include "engine/Guard.h"
#include "engine/Instantiate.h"
#include "engine/ObjectPool.h"
#include "engine/World.h"
#include "engine/base/Log.h"
#include "engine/lua/LuaState.h"
#include "engine/scene/animation/PoseBlend.h"
#include "engine/scene/rendering/Graphics.h"
#include "lockstep/loop/LockstepManager.h"
#include "lockstep/loop/StepGuard.h"
#include "lockstep/states/CustomizedCamera.h"
#include "lockstep/states/Effects.h"

namespace battle {

using core::Messenger;
using engine::Log;
using Lockstep::Collision::DesignedPose;

namespace {

// Calls `step` for each part that exists. An exception ends only that call.
template <class T, class Step>
void ForEachPart(const RefList<T>& parts, Step&& step) {
  // Iterate by index: a step may set up the room again and replace the list.
  for (size_t i = 0; i < parts.size(); ++i) {
    const engine::Ref<T> part = parts[i];
    if (part) GuardStep(*part, [&] { step(*part); });
  }
}

// Online, all devices do alike only what scripts do in a tick, or in the call that begins the match.
void OnPlacedByScript(const engine::Transform& object, const engine::ScriptedPose& pose) {
  if (!Room::IsOnline() || LockstepManager::Instance->IsInTick() ||
      (Room::current && Room::current->IsBeginning()))
    Lockstep::Collision::TickPoses::Follow(object, pose);
}

// Ticks must not read where animations move the parts of fighters and effects.
void OnFirstAnimated(const engine::Transform& object) {
  if (Room::current && object.IsChildOf(Room::current->GetTransform()))
    DesignedPose::KeepUnmoved(object.GetSceneObject());
}

}  // namespace

void CustomRoomMessage::Describe(engine::TypeBuilder<CustomRoomMessage>& type) {
  using Self = CustomRoomMessage;
  type.Properties<&Self::sender, &Self::type, &Self::message>();
}

void Room::Describe(engine::TypeBuilder<Room>& type) {
  engine::Registry::Add<DesignedPose>();
  type.Base<BaseRoom>().Fields<&Room::battleConfigRoot, &Room::sceneWinCameraRoot, &Room::indicatorPrefab>();
}

void RoomData::From(const TableRow& row) {
  using Self = RoomData;
  row.Read<&Self::battleConfig>(*this);
  if (row.Has("difficultyBonus")) difficultyBonus.From(row.Sub("difficultyBonus"));
}

void CustomRoomMessage::From(const TableRow& row) {
  using Self = CustomRoomMessage;
  *this = {};
  row.Read<&Self::sender, &Self::type, &Self::message>(*this);
}

// ---- Creation and end

void Room::OnCreated() {
  // An older room may still run a cutscene or a failed battle: end both.
  if (current) {
    Log::Error("Duplicated room component! [{0}], [{1}]", current->GetSceneObject().GetName(),
               GetSceneObject().GetName());
    CutsceneManager::Instance->Stop();
    current->LeaveStage();
  }
  current = this;
  Battlefield::current = this;
  Battle::current = this;
  AddRoomObject(RICHAI_TARGET_GROUP);
  AddRoomObject(SCENE_MUSIC);
  // Log listeners' errors and go on: a failing display must not stop a fighter's set-up.
  Messenger::onError = &LogStepError;
  core::onScriptChange = &WarnOutsideTick;
  engine::onPlacedByScript = &OnPlacedByScript;
  engine::onFirstAnimated = &OnFirstAnimated;
  UtilEx::ResetSeed();
  const auto child = [&](const char* name) { return GetTransform().Find(name); };
  implementers_ = StageServices::current->AddImplementers(GetSceneObject());
  if (!battleConfigRoot) battleConfigRoot = child("BattleConfigs");
  if (!battleConfigRoot) Log::Error("Cannot find battle config root (BattleConfigs)!");
  // Keep all configurations inactive until `roomData` names the one to play.
  EnableConfiguration({});
  if (!sceneWinCameraRoot) sceneWinCameraRoot = child("WinCameraRoot");
  if (const engine::Transform* const global = child("GlobalBehaviors")) {
    StageShow::CreateHidden(global->GetSceneObject());
    globalRoomBehaviors_ = Collect<RoomNode>(global->GetSceneObject());
    std::erase_if(globalRoomBehaviors_, [](const auto& node) { return !IsActiveInMatch(node); });
  }
  CreatePools();
  ListenAll();
  HandleChanges();
  PlayerResourceCache::ClearInvalidCaches();
}

void Room::CreatePools() {
  for (const char* const key :
       {PoolKey::MONSTER, PoolKey::PUPPET, PoolKey::FX, PoolKey::REWARD, PoolKey::GUARDIANPET,
        PoolKey::EFFECTPREFAB, PoolKey::FOOD, PoolKey::CREATURE, PoolKey::PROJECTILE, PoolKey::WEAPON,
        PoolKey::WEAPONBOX, PoolKey::AttackBox}) {
    engine::ObjectPool& pool = engine::ObjectPool::Create(key, &GetTransform());
    if (key == PoolKey::AttackBox) AttackBoxPool::Init(pool);
  }
}

void Room::ListenAll() {
  Listen(MessengerEvents::LOADING_TASKS_ALL_DONE, &Room::OnLoadingTasksAllDone);
  Listen(MessengerEvents::ON_START_DIALOGUE, &Room::OnStartDialogue);
  Listen(MessengerEvents::ON_FINISH_DIALOGUE, &Room::OnFinishDialogue);
  Listen(MessengerEvents::ON_PLAYER_DEAD, &Room::OnPlayerDead);
  Listen(MessengerEvents::ON_PLAYER_RELIVE, &Room::OnPlayerRelive);
  Listen(MessengerEvents::ON_STARTROBOTAI, &Room::OnStartRobotAI);
  Listen(MessengerEvents::ON_MONSTER_DEAD, &Room::OnMonsterDead);
  for (const auto& end : MessengerEvents::STAGE_ENDS) Listen(end, &Room::OnStageOver);
  Subscribe();
}

void Room::Subscribe() {
  LockstepManager* const loop = LockstepManager::Instance.Get();
  if (!loop) return;
  frameReceiverID_ = loop->RegisterFrameReceiver();
  loop->UnregisterInputNetEvent(kChargeBegin, chargeBeginID_);
  loop->UnregisterInputNetEvent(kChargeDirection, chargeDirectionID_);
  chargeBeginID_ = loop->RegisterInputNetEvent(kChargeBegin, {this, &Room::OnChargeBegin});
  chargeDirectionID_ = loop->RegisterInputNetEvent(kChargeDirection, {this, &Room::OnChargeDirection});
}

void Room::OnStarted() {
  const auto roots = GetSceneObject().GetScene()->GetRoots();
  for (engine::Transform* const root : std::vector(roots.begin(), roots.end())) {
    if (root != &GetTransform()) root->SetParent(&GetTransform());
  }
  DesignedPose::Keep(GetSceneObject());
  LocalClient::current->EnableGUIAudioListener(false);
}

void Room::OnDestroyed() {
  if (LockstepManager* const loop = LockstepManager::Instance.Get()) {
    loop->UnregisterFrameReceiver(frameReceiverID_);
    loop->UnregisterInputNetEvent(kChargeBegin, chargeBeginID_);
    loop->UnregisterInputNetEvent(kChargeDirection, chargeDirectionID_);
  }
  // If another room has taken over, the shared state below belongs to that room.
  if (current != this) return;
  Battlefield::current = nullptr;
  Battle::current = nullptr;
  CutsceneManager::Instance->Stop();
  current = nullptr;
  if (!LockstepManager::Instance || !LockstepManager::Instance->IsInTick()) Messenger::onError = nullptr;
  LeaveStage();
  if (MainCamera::current) MainCamera::current->SetGameMainCamera(nullptr, nullptr, nullptr);
  LocalClient::current->EnableGUIAudioListener(true);
  AttackBoxPool::Uninit();
}

// Clears the state that rooms share. Sends ON_EXIT_STAGE even when the battle never began, as its listeners
// were set up before.
void Room::LeaveStage() {
  if (phase_ != Phase::Over) Messenger::Broadcast(MessengerEvents::ON_EXIT_STAGE);
  GameplayObject::ClearWorldMarks();
  SkillDataManager::ClearPlayerSkillCache();
  loading_.ResetRobotAIs();
  if (collision::VTPhysicsManager::instance) collision::VTPhysicsManager::instance->Clear();
}

// ---- The configuration

void Room::InitRoom(const engine::ScriptTable& roomDataRaw) {
  if (IsPastLoading()) return;
  // Scripts may call this in the frame that loads the scene. `Settle` first runs OnStarted, which moves the
  // scene's objects below the room.
  engine::Service<engine::World>().Settle();
  if (roomDataRaw) roomData.From(TableRow(roomDataRaw));
  if (!startLock_) startLock_ = HoldPlay();
  BuildRoomData();
}

void Room::EnableConfiguration(std::string_view name) {
  curStageCfg_ = nullptr;
  if (!battleConfigRoot) return;
  RefList<engine::SceneObject> wanted;
  for (const engine::Transform* const child : battleConfigRoot->GetChildren()) {
    engine::SceneObject& configuration = child->GetSceneObject();
    if (!name.empty() && configuration.GetName() == name) {
      wanted.emplace_back(&configuration);
    } else if (configuration.IsActiveSelf()) {
      configuration.SetActive(false);
      // The configuration may be switched on again.
      DesignedPose::Restore(configuration);
    }
  }
  for (const auto& configuration : wanted) {
    if (!configuration->IsActiveSelf()) SwitchOn(*configuration);
  }
  if (!wanted.empty()) curStageCfg_ = wanted.back();
}

// Keeps the designed poses only here: while a configuration is on, animations move it on each device
// differently.
void Room::SwitchOn(engine::SceneObject& configuration) {
  // Before the parts start, which take their places from these poses: scripts may have changed the
  // configuration since the scene was loaded.
  DesignedPose::Keep(configuration);
  configuration.SetActive(true);
  // Let the components start before the room collects them: they may add more nodes, points or places.
  engine::Service<engine::World>().Settle();
  StageShow::CreateHidden(configuration);
  DesignedPose::Keep(configuration);
}

void Room::BuildRoomData() {
  roomBehaviors_.clear();
  players_.SetPlacers({});
  commands_.SetPoints({});
  aiMoveTargets.clear();
  if (!battleConfigRoot) return;
  EnableConfiguration(roomData.battleConfig);
  if (!curStageCfg_) {
    if (!roomData.battleConfig.empty()) Log::Error("Cannot find battle config [{0}]", roomData.battleConfig);
    return;
  }
  FindCutscene();
  roomBehaviors_ = Collect<RoomNode>(*curStageCfg_);
  roomBehaviors_.insert(roomBehaviors_.end(), globalRoomBehaviors_.begin(), globalRoomBehaviors_.end());
  const auto placers = Collect<RoomPlayerPlacer>(*curStageCfg_);
  if (std::ranges::none_of(placers, &IsActiveInMatch<RoomPlayerPlacer>)) {
    Log::Error("Cannot find room player placer for battle config [{0}]", roomData.battleConfig);
  }
  players_.SetPlacers(placers);
  commands_.SetPoints(Collect<CommandPoint>(*curStageCfg_));
  aiMoveTargets = Collect<AIMoveTargetBase>(*curStageCfg_);
  moveLines_ = Collect<navigation::MoveLine>(*curStageCfg_);
  for (collision::VTCreateCollider2D* const collider :
       GetSceneObject().GetComponentsInChildren<collision::VTCreateCollider2D>()) {
    if (CanTakePart(collider->GetSceneObject())) collider->DoInit();
  }
}

void Room::EnableObjects(const RefList<engine::SceneObject>& objects, bool enabled) {
  for (const auto& object : objects) {
    if (!object) continue;
    ShowOnThisDevice(*object);
    object->SetActive(enabled);
    if (enabled) StageShow::CreateHidden(*object);
  }
  if (!current || current->phase_ == Phase::Loading) return;
  for (const auto& object : objects) {
    if (object) current->switched_.Follow(*object);
  }
}

// ---- The scene

engine::SceneObject& Room::AddRoomObject(std::string name) {
  return engine::Service<engine::World>().CreateObject(std::move(name), &GetTransform());
}

engine::Transform& Room::GetSceneParent(std::string_view name) {
  engine::SceneObject* const parent = name.empty() ? &GetSceneObject() : FindSceneObject(name);
  return (parent ? *parent : AddRoomObject(std::string(name))).GetTransform();
}

void Room::AttachToScene(engine::SceneObject& object, std::string_view parentName) {
  object.GetTransform().SetParent(&GetSceneParent(parentName));
}

engine::SceneObject* Room::FindSceneObject(std::string_view name) const {
  if (name.empty()) return nullptr;
  engine::SceneObject* inOffConfiguration = nullptr;
  engine::SceneObject* other = nullptr;
  // Returns the first object that belongs to the stage and to no configuration that is off.
  const auto find = [&](const auto& self, engine::Transform& at, bool isOff) -> engine::SceneObject* {
    engine::SceneObject& object = at.GetSceneObject();
    // Returned fighters keep their names.
    if (object.GetName() == name && !engine::ObjectPool::IsUnused(object)) {
      const bool isOfStage = DesignedPose::BelongsToStage(object);
      if (isOfStage && !isOff) return &object;
      engine::SceneObject*& first = isOfStage ? inOffConfiguration : other;
      if (!first) first = &object;
    }
    for (engine::Transform* const child : at.GetChildren()) {
      const bool isOffBelow = isOff || (battleConfigRoot == &at && !child->GetSceneObject().IsActiveSelf());
      if (engine::SceneObject* const found = self(self, *child, isOffBelow)) return found;
    }
    return nullptr;
  };
  if (engine::SceneObject* const found = find(find, GetTransform(), false)) return found;
  // By the names with which fighters joined: a page may have renamed one of them.
  if (const Character* const fighter = GetCharacter(std::string(name))) return &fighter->GetSceneObject();
  return inOffConfiguration ? inOffConfiguration : other;
}

void Room::FindSceneObjects(std::span<const std::string> objectNames,
                            std::vector<engine::SceneObject*>& objects, bool) const {
  for (const std::string& name : objectNames) {
    if (engine::SceneObject* const found = FindSceneObject(name)) objects.push_back(found);
  }
}

engine::SceneObject* Room::GetCameraObject() const {
  const engine::Transform* camera = GetTransform().Find(SCENE_CAMERA);
  if (!camera && curStageCfg_) camera = curStageCfg_->GetTransform().Find(SCENE_CAMERA);
  return camera ? &camera->GetSceneObject() : nullptr;
}

void Room::InitSceneCamera() {
  if (!MainCamera::current) return;
  MainCamera::current->SetGameMainCamera(&GetSceneObject(), GetCameraObject(),
                                         GetTransform().Find(SCENE_CAMERA_TARGET));
}

void Room::FindCutscene() {
  const auto* root = curStageCfg_->GetComponentInChildren<CutsceneRoot>(true);
  if (!root) root = CutsceneRoot::Mark(*curStageCfg_);
  cutsceneRoot_ = root ? &root->GetSceneObject() : nullptr;
  cutscene_ = root ? root->cutscene : nullptr;
  EnableCutsceneRoot(false);
}

// ---- The match

void Room::SetStatusRawData(const engine::ScriptTable& rawData) {
  const StatusData before = status;
  status.Initalize(rawData);
  toldStageTime_.reset();
  const LockstepManager* const loop = LockstepManager::Instance.Get();
  if (!IsOnline() || !loop->HasTicked() || loop->IsInTick()) return;
  // After a reconnect `rawData` holds the present state, while this client still replays older ticks: keep
  // the values that the frames set.
  status.stageTime = before.stageTime;
  status.isBattleEnded = before.isBattleEnded;
  status.isFullMapBattle = before.isFullMapBattle;
  status.freePicking = before.freePicking;
}

void Room::OnStageOver() {
  // Stop cameras and looping sounds here: no further tick ends the states that started them.
  CustomizedCamera::HideAll();
  if (SoundPlayer::current) SoundPlayer::current->StopLoops();
  if (phase_ != Phase::Begun) return;
  phase_ = Phase::Over;
  EndShows();
}

// Ends cutscenes and entrances, which would hide the victory and the result.
void Room::EndShows() {
  engine::Guard("A cutscene", [] { CutsceneManager::Instance->Stop(); });
  for (EntranceCamera* const camera : GetSceneObject().GetComponentsInChildren<EntranceCamera>(true)) {
    camera->EndAll();
  }
  for (const auto& fighter : RefList<FightableCharacter>(GetFightableCharacters())) {
    if (auto* const player = engine::As<Player>(fighter.Get())) player->stealth.EndCloak();
  }
}

// True once the match has begun or ended. After a reconnect, scripts set up and load the room again; `Room`
// ignores these calls then.
bool Room::IsPastLoading() const {
  return phase_ != Phase::Loading || (LockstepManager::Instance && LockstepManager::Instance->HasTicked());
}

void Room::Preload(Completed completed) {
  loading_.Preload(commands_.GetCommandIDs(), std::move(completed));
}

void Room::InitColliders() {
  collision::VTPhysicsManager::New().Init([this](const VTColliderProxy& collider) {
    const engine::SceneObject& object = collider.GetSceneObject();
    return object.GetComponentInParent<Room>(true) == this && CanTakePart(object);
  });
}

// Sorts fighters, stage machines (gates, boxes, triggers) and colliders the same way on all clients.
void Room::PutInOrder() {
  Sort(GetSceneObject().GetComponentsInChildren<StageMachine>(true));
  collision::VTPhysicsManager::New().SortColliders();
}

void Room::FirstLoadBegin(const Completed& completed) {
  if (IsPastLoading()) {
    if (completed) completed();
    return;
  }
  RoomLoading::CompleteLoads();
  ResetNames();
  // Restart the random numbers: each client has drawn a different amount of them while loading.
  UtilEx::ResetSeed();
  // Begin all nodes before the first step: a node may act in it and start any other.
  ForEachPart(roomBehaviors_, [](RoomNode& node) { node.BeginRaw(); });
  ForEachPart(roomBehaviors_, [](RoomNode& node) { node.OnFixedUpdate(); });
  ForEachPart(commands_.GetPoints(), [](CommandPoint& point) { point.OnFixedUpdate(); });
  InitColliders();
  PutInOrder();
  if (LockstepManager::Instance) LockstepManager::Instance->running = true;
  InitSceneCamera();
  engine::Guard(*this, [] {
    if (engine::Graphics::current) engine::Graphics::current->Prepare();
  });
  if (completed) completed();
}

void Room::Begin() {
  // After the battle's end a reconnect has nothing to join.
  if (phase_ == Phase::Over) {
    battleValues.reConnectRoom = false;
    return;
  }
  Subscribe();
  const LockstepManager* const loop = LockstepManager::Instance.Get();
  if (!IsPastLoading()) {
    RoomLoading::CompleteLoads();
    PutInOrder();
  }
  if (phase_ == Phase::Loading) begunIn_ = engine::LuaState::latestCall;
  phase_ = Phase::Begun;
  // `status` holds the match's present state, but a client that joins late replays it from the first frame.
  if (battleValues.reConnectRoom && loop && !loop->HasTicked()) {
    status.stageTime = LFloat::zero;
    status.isBattleEnded = false;
  }
  if (std::exchange(startLock_, nullptr) && LocalControls::current) {
    // Release the controls from a lock that scripts set before the match.
    LocalControls::current->Lock(false);
  }
  commands_.OnStageStart();
  // The effect depends on this device's own faction, which is known only now.
  for (const auto& fighter : RefList<FightableCharacter>(GetFightableCharacters())) {
    if (fighter) fighter->CreateFactionEffect();
  }
  Messenger::Broadcast(MessengerEvents::ON_STAGE_START);
  changes_.OnStageStart();
}

// A match ends once, whatever its nodes and scripts still ask for.
void Room::Finish() {
  if (IsOver()) return;
  // Before the message, as scripts may answer it with a cutscene.
  OnStageOver();
  Messenger::Broadcast(MessengerEvents::ON_STAGE_COMPLETE);
}

void Room::Fail() {
  if (!IsOver()) Messenger::Broadcast(MessengerEvents::ON_STAGE_FAIL);
}

bool Room::IsOnline() {
  return LockstepManager::Instance && LockstepManager::Instance->IsOnline();
}

bool Room::IsLoading() {
  return LockstepManager::Instance && !LockstepManager::Instance->HasStarted();
}

bool Room::IsBeginning() const {
  return begunIn_ == engine::LuaState::latestCall && !LockstepManager::Instance->HasTicked();
}

bool Room::isLoadingCompleted() const {
  if (IsOnline()) return true;
  return LocalClient::current ? LocalClient::current->IsLoadingCompleted() : loadingCompleted_;
}

void Room::WarnOutsideTick(std::string_view owner, std::string_view member) {
  if (LockstepManager::Instance && !LockstepManager::Instance->IsInTick()) WarnOnline(owner, member);
}

void Room::WarnOnline(std::string_view owner, std::string_view member) {
  static std::set<std::string> told;
  const LockstepManager* const loop = LockstepManager::Instance.Get();
  if (!loop || !loop->HasTicked() || !loop->IsOnline() || loop->IsCutOff()) return;
  if (!current || current->IsOver()) return;
  if (!told.insert(engine::Format("{0}.{1}", owner, member)).second) return;
  Log::Warning("{0}.{1} changes a running match {2}: other clients won't", owner, member,
               loop->IsInTick() ? "for this device's own player" : "outside of its ticks");
}

void Room::OnStartDialogue(std::string) {
  if (current == this) pauses_.OnStartDialogue();
}

void Room::OnFinishDialogue(std::string dialogueID) {
  if (current != this) return;
  pauses_.OnFinishDialogue();
  if (onDialogueFinished) onDialogueFinished(dialogueID);
}

// ---- Each tick

bool Room::ApplyInputs(int32_t playerID, std::span<const LockstepInput> inputs) {
  Player* const player = GetPlayer(playerID);
  if (player) player->GetInputManager().ApplyInputs(inputs, playerID);
  return player != nullptr;
}

void Room::OnFixedUpdate() {
  const auto stepAll = [](const auto& parts) {
    ForEachPart(parts, [](auto& part) { part.OnFixedUpdate(); });
  };
  pauses_.OnFixedUpdate();
  UpdatePlayerLocks();
  StepProjectiles();
  switched_.FollowLate();
  commands_.OnFixedUpdate();
  if (implementers_) implementers_->DoUpdate();
  // Global nodes are in both lists and so step twice a tick; stages are balanced for that.
  stepAll(roomBehaviors_);
  stepAll(globalRoomBehaviors_);
  stepAll(commands_.GetPoints());
  StepStageObjects();
  CaptureCenter::FreeHidden();
  for (const auto& place : aiMoveTargets) {
    if (place) place->LookWhoIsThere();
  }
}

void StageMachine::OnEnabled() {
  if (Room::current) Room::current->AddStageObject(BattleObjectRef(*this));
}

// ---- Events during the match

void Room::OnStageTimeChanged(float stageTime) {
  const int64_t time = LFloat(stageTime).RawValue();
  if (std::exchange(toldStageTime_, time) == time) return;
  // Number the changes to the same time: when the clock was set back, reaching that time again is a new
  // change.
  changes_.Send("stageTime", engine::Format("{0},{1},", time, ++stageTimes_[time]), engine::Json::Object());
}

void Room::OnBattleResult() {
  for (const auto& fighter : RefList<FightableCharacter>(GetFightableCharacters())) {
    if (!fighter) continue;
    fighter->RemoveAllStatusEffects();
    fighter->ClearProjectiles();
  }
}

void Room::OnMonsterDead(MonsterSource*, FightableCharacter*, std::shared_ptr<const MonsterSpawnInfo> info) {
  if (current != this) return;
  const MonsterData* const data =
      info ? MonsterDataManager::GetMonsterData(info->monsterID, info->level) : nullptr;
  if (data) totalBossValue += data->bossValue;
}

navigation::MoveLine* Room::GetMoveLine(int32_t lineID) const {
  for (const auto& line : moveLines_) {
    if (IsActiveInMatch(line) && line->moveLineID == lineID) return line.Get();
  }
  return nullptr;
}

engine::Transform* Room::GetIndicationPoint() {
  Player* const self = GetSelfPlayer();
  if (!self) return nullptr;
  const FightableCharacter* const opponent = FactionManager::Instance->FindOpponent(
      self, {}, std::numeric_limits<float>::max(), CharacterFindMode::Closest);
  if (opponent) return &opponent->GetTransform();
  const CommandPoint* nearest = nullptr;
  float least = 0;
  for (const auto& point : commands_.GetPoints()) {
    if (!IsActiveInMatch(point) || point->isFinished() || !point->canBeMapIndicated) continue;
    const float distance =
        (point->GetTransform().GetPosition() - self->GetTransform().GetPosition()).SquaredLength();
    if (nearest && distance >= least) continue;
    nearest = point.Get();
    least = distance;
  }
  return nearest ? &nearest->GetTransform() : nullptr;
}

void Room::OnLoadingTasksAllDone() {
  if (current != this) return;
  loadingCompleted_ = true;
  InitSceneCamera();
  if (!indicatorPrefab) return;
  engine::SceneObject& indicator = engine::Instantiate(*indicatorPrefab);
  AttachToScene(indicator);
  if (auto* const view = indicator.GetComponentInChildren<MapPointer>(true)) {
    view->Setup(GetSelfPlayer());
  } else {
    Log::Error("{0} is needed for indicator object.", "MapIndicator");
  }
}

// ---- Cutscenes

void Room::PlayWinCamera(const Completed& completed) {
  const engine::Ref<Room> self(this);
  const auto done = [self, completed] {
    if (self) self->status.isWinCameraCompleted = true;
    if (completed) completed();
  };
  WinCamera* camera = curStageCfg_ ? curStageCfg_->GetComponentInChildren<WinCamera>(true) : nullptr;
  if (!camera && sceneWinCameraRoot) {
    camera = sceneWinCameraRoot->GetSceneObject().GetComponentInChildren<WinCamera>(true);
  }
  if (!camera) return done();
  Messenger::Broadcast(MessengerEvents::ON_PLAY_WIN_CAMERA, camera);
  camera->Play(done);
}

void Room::PlayCutscene() {
  if (!cutscene_) return;
  EnableCutsceneRoot(true);
  pauses_.CountCutscene();
  CutsceneManager::Instance->Play(cutscene_.Get());
}

void Room::WaitCutscene(Completed completed) {
  CutsceneManager::Instance->WaitPlayingCutscene(std::move(completed));
}

void Room::EnableCutsceneRoot(bool enabled) {
  if (cutsceneRoot_) cutsceneRoot_->SetActive(enabled);
}

// ---- Players

bool Room::IsTestScene() const {
  return LocalClient::current->IsTestScene();
}

void Room::AddCharacter(Character& character) {
  // Ticks ask every character for its simulated pose.
  if (!character.transform3D()) {
    return Log::Error("[{0}] can't join the room before it was active", character.GetSceneObject().GetName());
  }
  if (!Register(character)) return;
  CacheCharacterToPreload(character);
  auto* const player = engine::As<Player>(&character);
  if (player && !player->playerData.isMonster && !player->playerData.isLocalRobot) PlacePlayer(*player);
  // A rider is back. Scripts may have called `MountDead` before, when it reached the mount alone.
  auto* const model = character.IsCarried() ? character.GetComponent<CharacterCustomization>() : nullptr;
  if (model) model->MountDead();
}

void Room::OnPlayerDead(Player* player) {
  if (current == this && player) players_.OnPlayerDead(*player);
}

void Room::OnPlayerRelive(int32_t playerID) {
  if (current == this) players_.OnPlayerRelive(playerID);
}

// Starts the bots in the room's order, which is the same on every client.
void Room::OnStartRobotAI() {
  if (current != this) return;
  pauses_.OnStageStart();
  for (const auto& player : RefList<Player>(GetRealPlayers())) {
    if (player) player->StartRobotAI();
  }
}

void Room::OnChargeBegin(const engine::Json&, uint32_t playerID) {
  players_.BeginCharge(static_cast<int32_t>(playerID));
}

void Room::OnChargeDirection(const engine::Json& params, uint32_t playerID) {
  players_.TurnCharge(static_cast<int32_t>(playerID), params);
}

// ---- Changes sent through RoomChanges, which all clients apply in the same tick

void Room::HandleChanges() {
  const auto inRoom = [self = engine::Ref<Room>(this)](auto apply) {
    return [self, apply](ChangeID id, const engine::Json& values, int32_t sender) {
      return self && apply(*self, id, values, sender);
    };
  };
  changes_.SetHandler("stageTime", inRoom([](Room& room, ChangeID id, const engine::Json&, int32_t) {
                        room.status.stageTime = LFloat::FromRaw(id.ReadNumbers<2>()[0]);
                        return true;
                      }));
  changes_.SetHandler("command",
                      inRoom([](Room& room, ChangeID id, const engine::Json& values, int32_t sender) {
                        return room.commands_.AnswerCommand(id, values, sender);
                      }));
  changes_.SetHandler("cutscene", inRoom([](Room& room, ChangeID id, const engine::Json&, int32_t) {
                        return room.pauses_.OnCutscene(id);
                      }));
  changes_.SetHandler("node", inRoom([](Room& room, ChangeID id, const engine::Json&, int32_t) {
                        return room.OnNodeShown(id);
                      }));
  changes_.SetHandler("message", inRoom([](Room& room, ChangeID id, const engine::Json& values,
                                           int32_t sender) { return room.OnMessage(id, values, sender); }));
  for (const auto& [kind, apply] : stageChanges) {
    changes_.SetHandler(kind, inRoom([apply = apply](Room&, ChangeID id, const engine::Json& values,
                                                     int32_t sender) { return apply(id, values, sender); }));
  }
}

void Room::TellShown(const RoomNode& node, int32_t run) {
  const auto found =
      std::ranges::find_if(roomBehaviors_, [&](const auto& own) { return own.Get() == &node; });
  if (found == roomBehaviors_.end()) return;
  changes_.Send("node", engine::Format("{0},{1},", found - roomBehaviors_.begin(), run),
                engine::Json::Object());
}

bool Room::OnNodeShown(ChangeID id) {
  const auto [number, run] = id.ReadNumbers<2>();
  const auto index = static_cast<size_t>(number);
  const engine::Ref<RoomNode> node = index < roomBehaviors_.size() ? roomBehaviors_[index] : nullptr;
  return node && node->OnShown(run);
}

void Room::SendOwnChange(const std::string& kind, engine::Json values) {
  // The frame keeps the id unique: a restarted client counts `ownChangeCount_` from 1 again.
  const int32_t frame = LockstepManager::Instance ? LockstepManager::Instance->frameID : 0;
  changes_.Send(kind, engine::Format("{0},{1},{2},", battleValues.selfPlayerID, frame, ++ownChangeCount_),
                std::move(values));
}

void Room::SendCustomRoomMessage(const std::string& type, const std::string& message) {
  SendOwnChange("message", engine::Json::Object({{"type", type}, {"message", message}}));
}

bool Room::OnMessage(ChangeID id, const engine::Json& values, int32_t sender) {
  // Rejects a forged sender id.
  if (id.ReadNumbers<3>()[0] != sender) return false;
  customRoomMessage_ = {sender, values["type"].ToText(), values["message"].ToText()};
  core::Messenger::Broadcast(MessengerEvents::ON_RECEIVE_CUSTOM_ROOM_MESSAGE, customRoomMessage_);
  return true;
}

void Room::TellMessage(const TableRow& row) {
  customRoomMessage_.From(row);
  if (!GetPlayer(customRoomMessage_.sender)) {
    return Log::Error("Room message [{0}] of [{1}], who is no player here", customRoomMessage_.type,
                      customRoomMessage_.sender);
  }
  core::Messenger::Broadcast(MessengerEvents::ON_RECEIVE_CUSTOM_ROOM_MESSAGE, customRoomMessage_);
}

}  // namespace battle
