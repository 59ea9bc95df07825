/*
 * Gives scripts a static interface to the current battle room. Describe registers it in three
 * groups: registry, match and players. Queries mostly go through InRoom, which returns a fixed
 * fallback when there is no room, while calls that change the fight mostly go through Change,
 * which warns outside a tick and does nothing without a room. Other entries ask
 * Battlefield::current directly and need it to be set. Lists reach scripts as arrays held in
 * function statics, some computed on each access and some refilled on each call.
 */
#include "battle/room/RoomStatic.h"

#include "battle/actors/Monster.h"
#include "battle/data/PuppetInfo.h"
#include "engine/As.h"
#include "engine/ScriptedPose.h"
#include "engine/base/Log.h"
#include "lockstep/loop/LockstepManager.h"

namespace battle {

namespace {

// Returns `ask(room)` for the current room, or `none` without a room.
template <class Answer, class Ask>
Answer InRoom(Answer none, Ask&& ask) {
  // The cast lets `ask` return a type that merely converts to Answer. Pointer queries name Answer
  // explicitly at the call, as a bare nullptr would make it std::nullptr_t.
  return Room::current ? static_cast<Answer>(ask(*Room::current)) : none;
}
// Overload for calls without a result: without a room the call is dropped silently, and there is
// no tick check, unlike in Change.
template <class Call>
void InRoom(Call&& call) {
  if (Room::current) call(*Room::current);
}

// A live list of the current room's objects, empty without a room. Scripts can't change it.
template <class T>
class LiveArray final : public engine::ValueArray {
 public:
  explicit LiveArray(std::function<std::vector<T*>()> ask) : ask_(std::move(ask)) {}
  // Nothing is cached: each Size or Get runs ask_ and builds a new vector. Reading ten entries
  // after one Size call builds eleven vectors, and an index that was valid before the room changed
  // may not be valid after.
  size_t Size() const override { return ask_().size(); }
  engine::Value Get(size_t position) const override { return engine::Value::Of(ask_()[position]); }
  void Set(size_t, const engine::Value&) override { Refuse(); }
  void Add(const engine::Value&) override { Refuse(); }
  void Clear() override { Refuse(); }

 private:
  [[noreturn]] static void Refuse() { throw std::logic_error("only the room changes this list"); }
  std::function<std::vector<T*>()> ask_;
};

using Array = std::shared_ptr<engine::ValueArray>;

// Null references are skipped, so an index in the result need not match the index in `refs`: [a,
// null, c] gives [a, c].
template <class T>
std::vector<T*> Living(const RefList<T>& refs) {
  std::vector<T*> living;
  for (const auto& ref : refs) {
    if (ref) living.push_back(ref.Get());
  }
  return living;
}

// Returns all players except monsters. Each call refills and returns the same list.
Array GetRealPlayers() {
  // Shared by all callers: a script that keeps the list sees it change with the next call, and
  // calling this again inside a loop over the list refills it in the middle of the loop.
  static const auto players = std::make_shared<engine::OwnArray>();
  players->items.clear();
  for (Player* const player : Living(Battlefield::current->GetRealPlayers())) {
    players->items.push_back(engine::Value::Of(player));
  }
  return players;
}

Array GetFightableCharacters() {
  // The list is built once, but the lambda looks up Battlefield::current on each access, so the
  // same list object follows a change of battlefield.
  static const Array fighters = std::make_shared<LiveArray<FightableCharacter>>(
      [] { return Living(Battlefield::current->GetFightableCharacters()); });
  return fighters;
}

Array GetGrasses() {
  // The room is tested on each access, so a script may hold on to this list and finds it empty
  // while there is no room.
  static const Array grasses = std::make_shared<LiveArray<CloakGrass>>(
      [] { return Room::current ? Room::current->GetGrasses() : std::vector<CloakGrass*>(); });
  return grasses;
}

// For one food type, returns a list that always shows the present food. For all types (0), each call refills
// the same list.
Array GetFoods(int32_t foodType) {
  static std::map<int32_t, Array> lists;
  Array& list = lists[foodType];
  // foodType is captured by value because the LiveArray keeps this lambda after the function has
  // returned.
  const auto ask = [foodType] {
    std::vector<Pickup*> foods;
    Battlefield::current->GetFoods(foodType, foods);
    return foods;
  };
  // Type 0 uses an OwnArray because Clear and Add throw on a LiveArray. For type 3, say, the first
  // call makes a LiveArray, and later calls skip both branches and return that one.
  if (foodType == 0) {
    list = list ? list : std::make_shared<engine::OwnArray>();
    list->Clear();
    for (Pickup* const food : ask()) list->Add(engine::Value::Of(food));
  } else if (!list) {
    list = std::make_shared<LiveArray<Pickup>>(ask);
  }
  return list;
}

void Call(const engine::Delegate<void()>& callback) {
  if (callback) callback();
}

// Returns the next value of a counter that fights use, too.
int32_t Count(const char* member, int32_t (Battlefield::*next)()) {
  // Each call uses up a number. If one client calls this more often than the others, its later ids
  // no longer match theirs, hence the tick warning.
  Room::WarnOutsideTick("RoomStatic", member);
  return ((*Battlefield::current).*next)();
}

}  // namespace

void RoomStatic::Describe(engine::TypeBuilder<RoomStatic>& type) {
  DescribeRegistry(type);
  DescribeMatch(type);
  DescribePlayers(type);
  // Takes a pointer to a BattleValues field and registers the address of that field in the shared
  // battleValues, so scripts and C++ code use the same storage.
  const auto value = [&](const char* name, auto member) {
    type.StaticProperty(name, &(battleValues.*member));
  };
  type.StaticProperties<&isTeamModeStage, &selfTeamFaction>();
  value("connectReplicationRoomForDebug", &BattleValues::connectReplicationRoomForDebug);
  value("reConnectRoom", &BattleValues::reConnectRoom);
  value("mframeCount", &BattleValues::mframeCount);
  value("showReciveLog", &BattleValues::showReciveLog);
  value("delayNetwork", &BattleValues::delayNetwork);
  value("dropAll", &BattleValues::dropAll);
  value("miss", &BattleValues::miss);
  value("frameID", &BattleValues::frameID);
  value("stopFrameID", &BattleValues::stopFrameID);
  value("state", &BattleValues::state);
  value("onBattleReady", &BattleValues::onBattleReady);
}

// Without a room this returns a temporary record: writes to it are lost.
std::shared_ptr<StatusData> RoomStatic::status() {
  return Room::current ? Room::current->statusRecord : std::make_shared<StatusData>();
}

// The way in for calls that alter the simulation. The tick check comes first but there is no early
// return: outside a tick the call still runs if a room exists. Callers test their pointer
// arguments before this, so a null argument causes neither a warning nor a call.
template <class Call>
void RoomStatic::Change(const char* member, Call&& call) {
  Room::WarnOutsideTick("RoomStatic", member);
  if (Room::current) call(*Room::current);
}

// The unnamed flag has no effect. A miss is logged only if a room exists and logOnMiss is set;
// without a room the result is null with no message.
engine::SceneObject* RoomStatic::FindSceneObject(const std::string& name, bool, bool logOnMiss) {
  if (!Room::current) return nullptr;
  engine::SceneObject* const found = Room::current->FindSceneObject(name);
  if (!found && logOnMiss) {
    engine::Log::Error("Cannot find scene object [{0}] in [{1}]", name,
                       Room::current->GetSceneObject().GetName());
  }
  return found;
}

// Misses are left out without a log entry, so `objects` can grow by fewer entries than there are
// names. For three names with the second unknown, it gets the first and third, and positions no
// longer line up.
void RoomStatic::FindSceneObjects(const std::vector<std::string>& objectNames,
                                  const engine::FilledList& objects, bool) {
  for (const std::string& name : objectNames) {
    engine::SceneObject* const found = FindSceneObject(name, false, false);
    if (found) objects.Add(found);
  }
}

void RoomStatic::SortFoods(const engine::Delegate<int32_t(Food*, Food*)>& comparison) {
  if (!comparison) return;
  // Turns a three-way result into the less-than test that the room sorts with: -1 means that `a`
  // goes first, 0 and 1 mean that it does not. The script must return 0 for equal foods and judge
  // each pair consistently, as a less-than test requires.
  Change("SortFoods",
         [&](Room& room) { room.SortFoods([&](Food& a, Food& b) { return comparison(&a, &b) < 0; }); });
}

void RoomStatic::DescribeRegistry(engine::TypeBuilder<RoomStatic>& type) {
  type.StaticMethod("GetCharacter", [](std::string name) {
    return InRoom<Character*>(nullptr, [&](Room& room) { return room.GetCharacter(name); });
  });
  type.StaticMethod("GetCharacterByNetworkID",
                    [](int32_t id) { return Battlefield::current->GetCharacterByNetworkID(id); });
  type.StaticMethod("GetFightableCharacterByNetworkID", [](int32_t id) {
    return engine::As<FightableCharacter>(Battlefield::current->GetCharacterByNetworkID(id));
  });
  type.StaticMethod("GetPlayer", [](int32_t id) { return Battlefield::current->GetPlayer(id); });
  type.StaticMethod("GetSelfPlayer", [] { return Battlefield::current->GetSelfPlayer(); });
  type.StaticMethod("IsSelfPlayer",
                    [](Player* player) { return Battlefield::current->IsSelfPlayer(player); });
  // The overload by id compares with the id that SetSelfPlayerID stored and looks up no player, so
  // it can be true before the player object exists. It still needs a room.
  type.StaticMethod("IsSelfPlayer",
                    [](int32_t id) { return Room::current && id == battleValues.selfPlayerID; });
  // Robots count here but not in IsMonster. Without a room or a player both answer false.
  type.StaticMethod("IsRobotOrMonster", [](Player* player) {
    return Room::current && player && (player->playerData.isMonster || player->IsRobot());
  });
  type.StaticMethod("IsMonster",
                    [](Player* player) { return Room::current && player && player->playerData.isMonster; });
  type.StaticMethods<&GetRealPlayers, &GetFightableCharacters, &GetFoods, &GetGrasses>();
  type.StaticMethod("GetPlayerIndex", [](int32_t id) {
    return InRoom<int32_t>(-1, [&](Room& room) { return room.GetPlayerIndex(id); });
  });
  type.StaticMethod("IsMonsterGroupHead", [](int32_t groupID, int32_t groupIndex) {
    return InRoom(false, [&](Room& room) { return room.IsMonsterGroupHead(groupID, groupIndex); });
  });
  type.StaticMethod("GetTargetMonster", [](int32_t groupID, int32_t groupIndex) {
    return InRoom<FightableCharacter*>(
        nullptr, [&](Room& room) { return room.GetTargetMonster(groupID, groupIndex); });
  });
  // Without a room this and GetMonsterHpByFaction give 0, which a script cannot tell from a real
  // 0.
  type.StaticMethod("GetMonsterHpRatioByFaction", [](int32_t faction) {
    return InRoom(0.0f, [&](Room& room) { return room.GetMonsterHpRatioByFaction(faction); });
  });
  type.StaticMethod("GetMonsterHpByFaction", [](int32_t faction) {
    return InRoom(0.0f, [&](Room& room) { return room.GetMonsterHpByFaction(faction); });
  });
  type.StaticMethod("GetFoodTarget", [](int32_t networkID) {
    Food* const food = InRoom<Food*>(nullptr, [&](Room& room) { return room.GetFood(networkID); });
    return food ? &food->GetTransform() : nullptr;
  });
  type.StaticMethod("GetGrassTarget", [](std::string name) {
    return InRoom<engine::Transform*>(nullptr, [&](Room& room) { return room.GetGrassTarget(name); });
  });
  type.StaticMethod("GetSceneRoot", [] {
    return InRoom<engine::Transform*>(nullptr, [](Room& room) { return &room.GetSceneRoot(); });
  });
  type.StaticMethods<&RoomStatic::FindSceneObject, &RoomStatic::FindSceneObjects>();
  type.StaticMethod("AddFood", [](Food* food) {
    if (food) Change("AddFood", [&](Room& room) { room.AddFood(*food); });
  });
  type.StaticMethod("RemoveFood", [](Food* food) {
    if (food) Change("RemoveFood", [&](Room& room) { room.RemoveFood(*food); });
  });
  type.StaticMethods<&RoomStatic::SortFoods>();
  type.StaticMethod("AddGrass", [](CloakGrass* grass) {
    if (grass) Change("AddGrass", [&](Room& room) { room.AddGrass(*grass); });
  });
  type.StaticMethod("AddCharacter", [](Character* character) {
    if (character) Change("AddCharacter", [&](Room& room) { room.AddCharacter(*character); });
  });
  type.StaticMethod("RemoveCharacter", [](Character* character) {
    if (character) Change("RemoveCharacter", [&](Room& room) { room.RemoveCharacter(*character); });
  });
  type.StaticMethod("AttachToScene", [](engine::SceneObject* object, std::string parentName) {
    if (object && Room::current)
      SetParentByScript(object->GetTransform(), &Room::current->GetSceneParent(parentName));
  });
  type.StaticMethod("LockAllCharactersAI",
                    [] { Change("LockAllCharactersAI", [](Room& room) { room.LockAllCharactersAI(); }); });
  type.StaticMethod("UnlockAllCharactersAI", [] {
    Change("UnlockAllCharactersAI", [](Room& room) { room.UnlockAllCharactersAI(); });
  });
  type.StaticMethod("IsLockingCharactersAI",
                    [] { return InRoom(false, [](Room& room) { return room.IsLockingCharactersAI(); }); });
}

void RoomStatic::DescribeMatch(engine::TypeBuilder<RoomStatic>& type) {
  type.StaticMethod("IsInBattleRoom", [] { return Battlefield::current->IsInBattleRoom(); });
  type.StaticProperties<&RoomStatic::status>();
  type.StaticMethod("GetPing",
                    [] { return LockstepManager::Instance ? LockstepManager::Instance->GetPingTime() : 0; });
  type.StaticMethod("InitRoom", [](Table data) {
    if (!Room::current) return engine::Log::Error("No Room component is found on init room!");
    Room::current->InitRoom(data);
  });
  type.StaticMethod("SetStatusRawData",
                    [](Table data) { InRoom([&](Room& room) { room.SetStatusRawData(data); }); });
  type.StaticMethod("Preload", [](Action done) {
    // Without a room there is nothing to load, so the callback runs at once and a script that
    // waits for it goes on. FirstLoadBegin, WaitCutscene and PlayWinCamera do the same.
    if (!Room::current) return Call(done);
    // Keep an empty callback empty: the room then requests its data again.
    Room::current->Preload(done ? Room::Completed([done] { Call(done); }) : Room::Completed());
  });
  type.StaticMethod("FirstLoadBegin", [](Action done) {
    if (!Room::current) return Call(done);
    // The room gets a non-empty callback here even if `done` is empty, and Call then ignores it.
    // Only Preload passes the emptiness on, because there it matters to the room.
    Room::current->FirstLoadBegin([done] { Call(done); });
  });
  type.StaticMethod("Begin", [] { InRoom([](Room& room) { room.Begin(); }); });
  type.StaticMethod("StartAI", [] {});
  type.StaticMethod("Finish", [] { InRoom([](Room& room) { room.Finish(); }); });
  type.StaticMethod("Fail", [] { InRoom([](Room& room) { room.Fail(); }); });
  // Pause and Resume go through Change and so warn outside a tick, while Begin, Finish and Fail go
  // through InRoom and do not.
  type.StaticMethod("Pause", [] { Change("Pause", [](Room& room) { room.Pause(); }); });
  type.StaticMethod("Resume", [] { Change("Resume", [](Room& room) { room.Resume(); }); });
  type.StaticMethod("OnStageTimeChanged",
                    [](float time) { InRoom([&](Room& room) { room.OnStageTimeChanged(time); }); });
  type.StaticMethod("OnStageEnded", [] { Change("OnStageEnded", [](Room& room) { room.OnStageEnded(); }); });
  type.StaticMethod("OnBattleResult",
                    [] { Change("OnBattleResult", [](Room& room) { room.OnBattleResult(); }); });
  type.StaticMethod("SetRoomLockTargetType", [](int32_t lockType) {
    Change("SetRoomLockTargetType", [&](Room& room) { room.status.SetLookAtTargetOnRunning(lockType); });
  });
  type.StaticMethod("SetRewardFreePicking", [](bool valid) {
    Change("SetRewardFreePicking", [&](Room& room) { room.status.SetFreePicking(valid); });
  });
  type.StaticMethod("GetTotalBossValue",
                    [] { return InRoom<int32_t>(0, [](Room& room) { return room.totalBossValue; }); });
  type.StaticMethod("SetTotalBossValue", [](int32_t value) {
    Change("SetTotalBossValue", [&](Room& room) { room.SetTotalBossValue(value); });
  });
  type.StaticMethod("GenerateNextFuryIncReqID",
                    [] { return Count("GenerateNextFuryIncReqID", &Battlefield::GenerateNextFuryIncReqID); });
  type.StaticMethod("GenerateNextHitsIncReqID",
                    [] { return Count("GenerateNextHitsIncReqID", &Battlefield::GenerateNextHitsIncReqID); });
  type.StaticMethod("GenerateNextMonsterPlayerID", [] {
    return Count("GenerateNextMonsterPlayerID", &Battlefield::GenerateNextMonsterPlayerID);
  });
  type.StaticMethod("WaitCutscene", [](Action done) {
    if (!Room::current) return Call(done);
    Room::current->WaitCutscene([done] { Call(done); });
  });
  type.StaticMethod("EnableCutsceneRoot",
                    [](bool enabled) { InRoom([&](Room& room) { room.EnableCutsceneRoot(enabled); }); });
  type.StaticMethod("PlayCutscene", [] { InRoom([](Room& room) { room.PlayCutscene(); }); });
  type.StaticMethod("PlayWinCamera", [](Action done) {
    if (!Room::current) return Call(done);
    Room::current->PlayWinCamera([done] { Call(done); });
  });
  type.StaticMethod("InitSceneCamera", [] { InRoom([](Room& room) { room.InitSceneCamera(); }); });
}

void RoomStatic::DescribePlayers(engine::TypeBuilder<RoomStatic>& type) {
  // Stored outside the room, so it can be set before one exists. IsSelfPlayer by id compares with
  // this value.
  type.StaticMethod("SetSelfPlayerID", [](int32_t id) { battleValues.selfPlayerID = id; });
  type.StaticMethod("IsInSelfEyeSight", [](int32_t networkID) {
    const Player* const self = Battlefield::current->GetSelfPlayer();
    return self && (self->stealth.IsOtherInEyesight(networkID) || self->IsOtherInMyGrass(networkID));
  });
  type.StaticMethod("PlacePlayer", [](Player* player) {
    if (player) Change("PlacePlayer", [&](Room& room) { room.PlacePlayer(*player); });
  });
  type.StaticMethod("SavePlayerState", [](int32_t id) {
    Change("SavePlayerState", [&](Room& room) { room.SavePlayerState(id); });
  });
  type.StaticMethod("ResetPlayerState", [](int32_t id, Action done) {
    // The callback runs right after the reset, inside the same Change call; without a room neither
    // of them runs.
    Change("ResetPlayerState", [&](Room& room) {
      room.ResetPlayerState(id);
      Call(done);
    });
  });
  type.StaticMethod("GetMoveLine", [](int32_t id) {
    return InRoom<navigation::MoveLine*>(nullptr, [&](Room& room) { return room.GetMoveLine(id); });
  });
  type.StaticMethod("PlayerDropFood", [](Table data) {
    Change("PlayerDropFood", [&](Room& room) { room.DropPlayerFood(data); });
  });
  type.StaticMethod("PlayerDropWeapon", [](Table data) {
    Change("PlayerDropWeapon", [&](Room& room) { room.DropPlayerWeapon(data); });
  });
  // Needs an earlier OnRuneTaken for the same player: the food goes to the stored rune position,
  // not to where the player is now.
  type.StaticMethod("RuneDropFood",
                    [](Table data) { Change("RuneDropFood", [&](Room& room) { room.DropRuneFood(data); }); });
  type.StaticMethod("RequestPuppet", [](const PuppetInfo& info, int32_t requestID, FightableCharacter* owner,
                                        engine::Delegate<int32_t()> getTargetID,
                                        Room::CalculateTransform calculateTransform, int32_t ownerBuffLevel) {
    // Stays a default Json if the owner is null or there is no room, and then no puppet is
    // counted. Otherwise each call adds one to the room's count for requestID, so asking twice for
    // one puppet makes the room wait for two.
    engine::Json request;
    if (!owner) return request;
    Change("RequestPuppet", [&](Room& room) {
      request = room.RequestPuppet(info, requestID, *owner, getTargetID, calculateTransform, ownerBuffLevel);
    });
    return request;
  });
  // Does nothing: monsters drop their food without scripts.
  type.StaticMethod("MonsterDropFood", [](Table) {});
  // This overload does drop food. Entries without a network id are skipped, as MonsterDropFood
  // calls PlaceFood with `create` false.
  type.StaticMethod("MonsterDropFood", [](FightableCharacter* monster, std::vector<FoodSpawnInfo> foods,
                                          const LVector3& dropPos) {
    if (monster)
      Change("MonsterDropFood", [&](Room& room) { room.MonsterDropFood(*monster, foods, dropPos); });
  });
  type.StaticMethod("SendCustomRoomMessage", [](std::string kind, std::string message) {
    InRoom([&](Room& room) { room.SendCustomRoomMessage(kind, message); });
  });
  type.StaticMethod("CacheCharacterToPreload", [](Character* character) {
    if (character) InRoom([&](Room& room) { room.CacheCharacterToPreload(*character); });
  });
  // Does nothing: characters have no sounds of their own.
  type.StaticMethod("PauseRoomCharactersSounds", [](bool) {});
  // Goes to StageServices and not to the room, so it does not depend on Room::current. The tick
  // check is made by hand because Change is not used.
  type.StaticMethod("LoadCreatureCards", [](Table cards, Action done) {
    Room::WarnOutsideTick("RoomStatic", "LoadCreatureCards");
    StageServices::current->LoadCreatureCards(cards, done);
  });
  type.StaticMethod("SetLockstepDebugInfo",
                    [](bool dump, bool dumpRndDetails, bool saveInputLog, bool showDebug, bool debugRecive) {
                      // Without a LockstepManager the settings are dropped, not kept for later.
                      LockstepManager* const loop = LockstepManager::Instance.Get();
                      if (!loop) return;
                      loop->dumpObjs = dump;
                      loop->dumpRndDetails = dumpRndDetails;
                      loop->saveInputsToLog = saveInputLog;
                      loop->debug = showDebug;
                      loop->debugRecive = debugRecive;
                    });
}

}  // namespace battle
