// What comes into a running battle from outside: answers, messages, puppets, drops and rewards.
#include "VTPackSystem/ResourceManager.h"
#include "battle/actors/Puppet.h"
#include "battle/data/DropInfo.h"
#include "battle/data/GameLayer.h"
#include "battle/data/ItemDataManagers.h"
#include "battle/data/PuppetCheckCondition.h"
#include "battle/data/PuppetInfo.h"
#include "battle/data/PuppetRequestData.h"
#include "battle/fighters/CharacterQueries.h"
#include "battle/fighters/FactionManager.h"
#include "battle/room/Room.h"
#include "battle/room/RoomEvents.h"
#include "core/ScriptTableAccess.h"
#include "core/UtilExRandom.h"
#include "engine/As.h"
#include "engine/ObjectPool.h"
#include "engine/base/Log.h"
#include "lockstep/loop/LockstepManager.h"
#include "math/LMathExtension.h"
#include "script_slots/LuaFunctionHelper.h"

namespace battle {

using engine::Log;
using engine::ObjectPool;
using engine::SceneObject;
using Lockstep::Math::LMathExtension;
using VTPackSystem::ResourceManager;
using VTPackSystem::ResourceType;

// Clears the old values first, as `TellMessage` reads each message into the same object.
void CustomRoomMessage::From(const TableRow& row) {
  *this = {};
  row.Read("sender", sender);
  row.Read("type", type);
  row.Read("message", message);
}

// ---- Changes

void Room::HandleChanges() {
  // Wraps a handler so that it holds the room only by reference. After the room's end the wrapper
  // returns false, which refuses the change instead of touching a dead room.
  const auto inRoom = [self = engine::Ref<Room>(this)](auto apply) {
    return [self, apply](ChangeID id, const engine::Json& values, int32_t sender) {
      return self && apply(*self, id, values, sender);
    };
  };
  changes_.SetHandler("stageTime", inRoom([](Room& room, ChangeID id, const engine::Json&, int32_t) {
                        // The time travels as the raw number of the `LFloat`, so no client has to
                        // round it.
                        room.status.stageTime = LFloat::FromRaw(id.TakeNumber());
                        return true;
                      }));
  changes_.SetHandler("command", inRoom([](Room& room, ChangeID id, const engine::Json& values, int32_t) {
                        return room.AnswerCommand(id, values);
                      }));
  changes_.SetHandler("cutscene", inRoom([](Room& room, ChangeID id, const engine::Json&, int32_t) {
                        return room.OnCutscene(id);
                      }));
  changes_.SetHandler("node", inRoom([](Room& room, ChangeID id, const engine::Json&, int32_t) {
                        return room.OnNodeShown(id);
                      }));
  changes_.SetHandler("message", inRoom([](Room& room, ChangeID id, const engine::Json& values,
                                           int32_t sender) { return room.OnMessage(id, values, sender); }));
  for (const auto& [kind, apply] : stageChanges) {
    // The handler is copied into the wrapper. It doesn't use the room, but is still refused after
    // the room's end.
    changes_.SetHandler(kind, inRoom([apply = apply](Room&, ChangeID id, const engine::Json& values,
                                                     int32_t sender) { return apply(id, values, sender); }));
  }
}

// Sends a node as its index in `roomBehaviors_`, so that list must have the same order on all
// clients. The third node in run 1 goes out as "2,1,". Nodes outside the list are not sent.
void Room::TellShown(const RoomNode& node, int32_t run) {
  const auto found =
      std::ranges::find_if(roomBehaviors_, [&](const auto& own) { return own.Get() == &node; });
  if (found == roomBehaviors_.end()) return;
  changes_.Send("node", engine::Format("{0},{1},", found - roomBehaviors_.begin(), run),
                engine::Json::Object());
}

bool Room::OnNodeShown(ChangeID id) {
  // A negative number turns into a huge `size_t` and fails the bounds check. Numbers are taken
  // from the ID one by one, so the index must be read before the run, in the order in which
  // `TellShown` wrote them.
  const auto index = static_cast<size_t>(id.TakeNumber());
  const engine::Ref<RoomNode> node = index < roomBehaviors_.size() ? roomBehaviors_[index] : nullptr;
  return node && node->OnShown(id.TakeNumber());
}

void Room::SendOwnChange(const std::string& kind, engine::Json values) {
  // A client that was started anew counts from 1 again.
  const int32_t frame = LockstepManager::Instance ? LockstepManager::Instance->frameID : 0;
  // The frame keeps IDs apart when the counter starts over: player 3 may send "3,120,1," and,
  // after a restart, "3,900,1,". The player comes first because `OnMessage` compares that number
  // with the sender.
  changes_.Send(kind, engine::Format("{0},{1},{2},", battleValues.selfPlayerID, frame, ++ownChanges_),
                std::move(values));
}

void Room::SendCustomRoomMessage(const std::string& type, const std::string& message) {
  SendOwnChange("message", engine::Json::Object({{"type", type}, {"message", message}}));
}

bool Room::OnMessage(ChangeID id, const engine::Json& values, int32_t sender) {
  // Nobody speaks for somebody else.
  if (id.TakeNumber() != sender) return false;
  customRoomMessage_ = {sender, values["type"].ToText(), values["message"].ToText()};
  core::Messenger::Broadcast(MessengerEvents::ON_RECEIVE_CUSTOM_ROOM_MESSAGE, customRoomMessage_);
  return true;
}

void Room::TellMessage(const TableRow& row) {
  customRoomMessage_.From(row);
  // A message on this path has no change ID to compare with its sender, so the sender must at
  // least be a player of this room.
  if (!GetPlayer(customRoomMessage_.sender)) {
    return Log::Error("Room message [{0}] of [{1}], who is no player here", customRoomMessage_.type,
                      customRoomMessage_.sender);
  }
  core::Messenger::Broadcast(MessengerEvents::ON_RECEIVE_CUSTOM_ROOM_MESSAGE, customRoomMessage_);
}

// ---- Commands

bool Room::RequestRoomCommand(const CommandPoint& point) {
  const LockstepManager* const loop = LockstepManager::Instance.Get();
  // A client that only follows frames asks nothing itself. The commands reach it as changes in
  // those frames.
  if (loop && loop->FollowsFrames()) return false;
  if (!LuaFunctionHelper::StrictlyMonitorNetRequest) {
    // Logs the missing function only the first time, as every further request would fail in the
    // same way.
    if (!std::exchange(requestFailed_, true)) {
      Log::Error("Scripts can't ask for commands: LuaFunctionHelper.StrictlyMonitorNetRequest is not set");
    }
    return false;
  }
  // Noted before the call, so that an answer arriving during it already finds its number.
  commandRequests_[point.handlerID].open.push_back(point.GetRequestCount());
  LuaFunctionHelper::StrictlyMonitorNetRequest("room.roomHandler.requestRoomCommand", point.handlerID,
                                               point.commandID);
  return true;
}

// Gives an answer from the scripts the number of the request it belongs to, and sends it as a
// change. The point gets it only in `AnswerCommand`, when that change is applied. With 3 and 4
// open, the first answer goes out as 3 and the second as 4.
void Room::OnReceiveRoomCommand(const engine::ScriptTable& data) {
  std::string handlerID;
  TableRow(data).Read("handlerID", handlerID);
  const std::optional<std::string> answer = CommonExtern::ToJson(data);
  if (!answer) return Log::Error("Scripts can't put the answer for [{0}] into text", handlerID);
  // Each client asks for each request of the point; they are answered in their order.
  CommandRequests& requests = commandRequests_[handlerID];
  int32_t number = 0;
  if (!requests.open.empty()) {
    number = requests.open.front();
    requests.open.erase(requests.open.begin());
  } else if (requests.givenUp > 0) {
    // This answers a request that `RepeatLostRequests` has given up, and is dropped. The check
    // comes after the open requests, so it applies only when none is open.
    --requests.givenUp;
    return;
  } else {
    // Answers that nobody asked for count down from -1: -1, -2 and so on. They can't collide with
    // numbers of real requests, and they pass the check against the request count in
    // `AnswerCommand`.
    number = -++requests.unasked;
  }
  // The name comes last and has no comma after it: `AnswerCommand` takes the number, and what
  // remains is the name. The answer travels as text inside the JSON and is turned back into a
  // table there.
  changes_.Send("command", engine::Format("{0},{1}", number, handlerID),
                engine::Json::Object({{"answer", *answer}}));
}

bool Room::AnswerCommand(ChangeID id, const engine::Json& values) {
  // Must be taken before `GetName` is used below, as the number stands in front of the name.
  const int32_t request = id.TakeNumber();
  // One that was never switched on has no name yet.
  const auto point = std::ranges::find_if(roomCommandHandlers_, [&](const auto& one) {
    return one && !one->handlerID.empty() && one->handlerID == id.GetName();
  });
  if (point == roomCommandHandlers_.end()) {
    Log::Error("Cannot find room command handler with handlerID: {0}", id.GetName());
    return false;
  }
  // No answer comes before its question.
  if (request > (*point)->GetRequestCount()) return false;
  const engine::ScriptTable answer = CommonExtern::ToLuaTable(values["answer"].ToText());
  // Text that can't be turned back into a table refuses the change before the point sees it.
  if (!answer) return false;
  (*point)->OnReceiveRoomCommandData(answer);
  return true;
}

// What an earlier connection was asked is not answered any more.
void Room::RepeatLostRequests() {
  const LockstepManager* const loop = LockstepManager::Instance.Get();
  // Acts once per new connection, as the count is stored right after this check.
  if (!loop || loop->FollowsFrames() || connectionCount_ == loop->GetConnectionCount()) return;
  connectionCount_ = loop->GetConnectionCount();
  for (auto& [name, requests] : commandRequests_) {
    // Open requests become a mere number of answers to drop: with 2 and 3 open, `givenUp` grows by
    // 2. The list must be empty before the points ask again below, or new answers would get old
    // numbers.
    requests.givenUp += static_cast<int32_t>(requests.open.size());
    requests.open.clear();
  }
  for (const auto& point : roomCommandHandlers_) {
    if (point) point->AskAgain();
  }
}

// ---- Puppets

engine::Json Room::RequestPuppet(const PuppetInfo& info, int32_t requestID, FightableCharacter& owner,
                                 const engine::Delegate<int32_t()>& getTargetID,
                                 const CalculateTransform& calculateTransform, int32_t ownerBuffLevel) {
  // Only fills in the request and counts it. The caller gets the JSON and has to send it.
  PuppetRequestData request;
  request.puppetRequestID = requestID;
  request.ownerNetworkID = owner.networkID();
  request.puppetID = info.puppetID;
  request.ownerBuffLevel = ownerBuffLevel;
  request.dieWithOwner = info.dieWithOwner;
  request.isGhost = info.isGhost;
  if (info.getAttackDetailFromOwner) {
    // A puppet that summons another passes on the attack state it was given itself, instead of its
    // own current state.
    const auto* const summoned = engine::As<Puppet>(&owner);
    request.attackDetailState = summoned ? summoned->attackDetailState : owner.GetCurrentStateName();
  }
  if (getTargetID) request.targetNetworkID = getTargetID();
  if (calculateTransform) {
    std::vector<engine::Vector3> transform = calculateTransform();
    // The function may return fewer or more than two vectors. Missing ones are filled with default
    // values and extra ones are cut off, so both reads below are valid.
    transform.resize(2);
    request.pos = transform[0];
    request.dir = transform[1];
  }
  // Several puppets may share a request ID, and this counts how many are still to come.
  // `OnReceivePuppetRequest` counts down again.
  ++puppetsMap_[requestID];
  return request.ToJson();
}

void Room::OnReceivePuppetRequest(const engine::ScriptTable& table) {
  PuppetRequestData request;
  request.From(TableRow(table));
  // Held as a reference because the requester is used again after the puppet's setup, which may
  // have ended it.
  const engine::Ref<FightableCharacter> requester =
      engine::As<FightableCharacter>(GetCharacterByNetworkID(request.ownerNetworkID));
  const PuppetData* const data = PuppetDataManager::GetPuppetData(request.puppetID);
  if (!requester || !data || !ResourceManager::isValid()) return;
  const SceneObject* const original =
      ResourceManager::Instance().GetPreloaded(data->prefab, ResourceType::Character);
  ObjectPool* const pool = ObjectPool::Find(PoolKey::PUPPET);
  if (!original || !pool) return;
  SceneObject* const object = pool->Spawn(original, request.pos, engine::Quaternion());
  if (!object) return;
  // `SetUpPuppet` relies on this component without checking, so a copy that lacks it goes back to
  // the pool here.
  if (!object->GetComponent<Puppet>()) {
    Log::Error("Component [{0}] is required for [{1}]", "Puppet", object->GetName());
    pool->Despawn(*object);
    return;
  }
  SetUpPuppet(*object, request, *data, *requester);
  const auto waiting = puppetsMap_.find(request.puppetRequestID);
  // If 3 puppets were requested under ID 7, the first two leave the count at 2 and 1, and only the
  // third goes on to the callback. An ID that isn't waiting here triggers none.
  if (waiting == puppetsMap_.end() || --waiting->second > 0) return;
  // Erased before the callback, so a request made inside it under the same ID starts a new count
  // that stays.
  puppetsMap_.erase(waiting);
  if (requester) requester->onReceivePuppetGenerated();
}

void Room::SetUpPuppet(SceneObject& object, const PuppetRequestData& request, const PuppetData& data,
                       FightableCharacter& requester) {
  Puppet& puppet = *object.GetComponent<Puppet>();
  if (puppet.moveAgent()) {
    // Spawning got only the floating-point position. Here the move agent gets place and direction
    // as fixed-point vectors.
    puppet.moveAgent()->TeleportSimple(LMathExtension::ToLVector3(request.pos));
    puppet.moveAgent()->LookTo(LMathExtension::ToLVector3(request.dir));
  }
  puppet.networkID(request.puppetNetworkID);
  NameSpawned(object);
  // A puppet summoned by another fighter's follower belongs to that fighter. The requester itself
  // is the owner only if it has no superior that can fight.
  auto* const superior = engine::As<FightableCharacter>(requester.GetSuperior());
  puppet.Setup(&data, superior ? superior : &requester, request.dieWithOwner, request.attackDetailState);
  puppet.InitController();
  auto* const target = engine::As<FightableCharacter>(GetCharacterByNetworkID(request.targetNetworkID));
  // The target may have gone since the request. The puppet then starts without a locked opponent.
  if (target) puppet.lockedOpponent(target);
}

// Appends to `puppets` without clearing it, so the caller decides what the list holds beforehand.
void Room::FindPuppets(const PuppetCheckCondition& condition, FightableCharacter& self,
                       std::vector<FightableCharacter*>& puppets) const {
  using Side = PuppetCheckCondition::PuppetFactionType;
  const auto fits = [&](const Puppet& puppet) {
    switch (condition.faction) {
      case Side::Any:
        return true;
      case Side::Friend:
        return FactionManager::IsFriendlyFaction(&self, &puppet);
      case Side::Opponent:
        return FactionManager::IsAgainstFaction(self, puppet);
      case Side::Myself:
        return puppet.owner() == &self;
    }
    // Reached only by a value outside the four cases, which fits no puppet.
    return false;
  };
  for (const auto& fighter : GetFightableCharacters()) {
    auto* const puppet = engine::As<Puppet>(fighter.Get());
    // Even one that no attack finds.
    if (!UtilEx::IsValid(puppet) || !puppet->IsVisible() || !puppet->interactive()) continue;
    // An empty ID list doesn't exclude anything: it admits puppets of every ID.
    const bool isListed =
        condition.puppetIDs.empty() ||
        std::ranges::find(condition.puppetIDs, puppet->puppetID) != condition.puppetIDs.end();
    const float distance = (puppet->SimulatedPosition() - self.SimulatedPosition()).SquaredLength();
    // Compares squares, which needs no root. With radius 5, an offset of (3, 0, 4) gives 9 + 16 =
    // 25 and still counts, as the limit is included.
    if (isListed && fits(*puppet) && distance <= condition.checkRadius * condition.checkRadius) {
      puppets.push_back(puppet);
    }
  }
}

bool Room::CheckPuppets(const PuppetCheckCondition& condition, FightableCharacter& self) const {
  std::vector<FightableCharacter*> found;
  FindPuppets(condition, self, found);
  if (found.empty()) return false;
  // Without `Any`, the number of puppets found must equal the number of IDs listed: for two IDs,
  // one or three hits fail. An empty ID list can't match then, as at least one puppet has been
  // found here.
  return condition.checkType == PuppetCheckCondition::CheckOption::Any ||
         found.size() == condition.puppetIDs.size();
}

void Room::DestroyAllPuppet() {
  const ObjectPool* const pool = ObjectPool::Find(PoolKey::PUPPET);
  if (!pool || !puppetPoolRoot_) return;
  const auto found = puppetPoolRoot_->GetComponentsInChildren<Puppet>(true);
  // Goes through a copy made of references, as ending one puppet may remove it or others while the
  // loop runs.
  for (const auto& puppet : Refs<Puppet>(found.begin(), found.end())) {
    // The root also holds copies that lie unused in the pool. Only spawned ones may end.
    if (puppet && pool->IsSpawned(&puppet->GetSceneObject())) puppet->OnDeadStateEnd();
  }
}

// ---- Food

void Room::DropPlayerFood(const engine::ScriptTable& data) {
  const TableRow row(data);
  PlayerDropFood drop;
  drop.From(row);
  Player* const player = GetPlayer(drop.playerID);
  if (!player) return Log::Error("Food of player [{0}], who is not here", drop.playerID);
  const LVector3 position = player->transform3D()->position();
  for (const FoodSpawnInfo& info : drop.foodInfos) SpawnFood(info, position, player, false);
}

void Room::DropRuneFood(const engine::ScriptTable& data) {
  const TableRow row(data);
  RuneDropFood drop;
  drop.From(row);
  const Player* const player = GetPlayer(drop.getedPlayerID);
  if (!player) return Log::Error("Food of the rune of player [{0}], who is not here", drop.getedPlayerID);
  // Takes the place stored with the rune instead of the player's current one, as the player may
  // have moved on before the answer came.
  const LVector3 position = player->lastGetRunePos;
  // Passing nobody as the dropper makes `SpawnFood` choose `InitOnRuneDrop`.
  for (const FoodSpawnInfo& info : drop.foodInfos) SpawnFood(info, position, nullptr, false);
}

void Room::MonsterDropFood(FightableCharacter& monster, std::span<const FoodSpawnInfo> foodInfos,
                           const LVector3& position) {
  for (const FoodSpawnInfo& info : foodInfos) SpawnFood(info, position, &monster, false);
}

namespace {

// A copy out of the pool at exactly that place, with the component asked for.
template <class T>
T* Place(const char* poolKey, const SceneObject& original, const LVector3& position) {
  // Returns null without a pool or a copy, and each caller checks for that.
  ObjectPool* const pool = ObjectPool::Find(poolKey);
  SceneObject* const object =
      pool ? pool->Spawn(&original, LMathExtension::ToVector3(position), engine::Quaternion()) : nullptr;
  if (!object) return nullptr;
  T& part = object->GetOrAddComponent<T>();
  // The pool takes a floating-point position, so the fixed-point one is set again here. Otherwise
  // the conversion could leave a slightly different place.
  part.transform3D()->position(position);
  object->SetTag(original.GetTag());
  return &part;
}

}  // namespace

void Room::SpawnFood(const FoodSpawnInfo& info, const LVector3& position, Character* dropping, bool create) {
  // `create` skips the validity check, but the food must still have a config and a preloaded
  // prefab.
  if (!create && !info.IsValid()) return;
  const FoodData* const data = FoodDataManager::GetFoodData(info.foodID);
  if (!data) return Log::Error("Cannot find the config for food [{0}]]", info.foodID);
  if (!ResourceManager::isValid()) return;
  const SceneObject* const original =
      ResourceManager::Instance().GetPreloaded(data->prefab, ResourceType::Reward);
  Food* const food = original ? Place<Food>(PoolKey::FOOD, *original, position) : nullptr;
  if (!food) return;
  if (dropping) {
    food->Init(dropping, info);
  } else {
    food->InitOnRuneDrop(info);
  }
}

// ---- Weapons

void Room::DropPlayerWeapon(const engine::ScriptTable& data) {
  const TableRow row(data);
  PlayerDropWeapon drop;
  drop.From(row);
  int32_t storeID = 0;
  row.Read("weaponStorePostionID", storeID);
  // This must come before the index is drawn: an empty list would make `last` -1.
  if (drop.weaponInfos.empty()) return Log::Error("Player [{0}] drops no weapon", drop.playerID);
  const auto last = static_cast<int32_t>(drop.weaponInfos.size()) - 1;
  const int32_t index = UtilEx::RandomRangeInt(0, last);
  const VTTransform* const store = FindWeaponStore ? FindWeaponStore(storeID) : nullptr;
  if (!store) return Log::Error("There is no weapon store [{0}]", storeID);
  // The player may be null here. The weapon then appears at the store without a dropper.
  SpawnWeapon(drop.weaponInfos[static_cast<size_t>(index)], store->position(), GetPlayer(drop.playerID));
}

// Puts each valid weapon into a box of its own, all at the same place and from the same prefab.
// The weapon itself appears only when `OpenWeaponBox` reads the info that `Init` was given.
void Room::MonsterDropWeapon(FightableCharacter& monster, std::span<const WeaponSpawnInfo> weaponInfos,
                             const LVector3& position) {
  if (!ResourceManager::isValid()) return;
  for (const WeaponSpawnInfo& info : weaponInfos) {
    if (!info.IsValid()) continue;
    const SceneObject* const original =
        ResourceManager::Instance().GetPreloaded(WeaponBoxUrl, ResourceType::Equipment);
    auto* const box = original ? Place<DropWeaponBox>(PoolKey::WEAPONBOX, *original, position) : nullptr;
    if (box) box->Init(&monster, info);
  }
}

void Room::SpawnWeapon(const WeaponSpawnInfo& info, const LVector3& position, Character* dropping) {
  constexpr LFloat kLift = LFloat::FromRaw(6000);
  if (!info.IsValid()) return;
  const WeaponData* const data = WeaponDataManager::GetWeaponData(info.weaponID);
  if (!data) return Log::Error("Cannot find the config for weapon [{0}]", info.weaponID);
  if (!ResourceManager::isValid()) return;
  const SceneObject* const original =
      ResourceManager::Instance().GetPreloaded(data->dropPrefab, ResourceType::Equipment);
  auto* const weapon = original ? Place<DropWeapon>(PoolKey::WEAPON, *original, position) : nullptr;
  if (!weapon) return;
  weapon->Init(dropping, info);
  VTTransform& pose = *weapon->transform3D();
  // Raised only after `Init`. The lift doesn't add up when the pool reuses a copy, as `Place` sets
  // the full position each time.
  pose.position(pose.position() + LVector3::up * kLift);
}

void Room::OpenWeaponBox(int32_t weaponID, int32_t netID) {
  DropWeaponBox* const box = GetWeaponBox(weaponID, netID);
  if (!box) return;
  // Info and position are copied, not referenced, because the box must not be read after its
  // release. It is released before the weapon spawns in its place.
  const WeaponSpawnInfo info = box->spawnerInfo;
  const LVector3 position = box->transform3D()->position();
  box->Release();
  SpawnWeapon(info, position, nullptr);
}

}  // namespace battle
