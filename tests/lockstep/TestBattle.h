// A small battle for tests. Its players calculate a number from their inputs and random numbers, so that
// any difference shows. The test sets the answers of its connection.
#pragma once

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "collision/VTPhysicsManager.h"
#include "core/MessengerEvents.h"
#include "engine/Clock.h"
#include "engine/Folders.h"
#include "engine/Service.h"
#include "engine/World.h"
#include "engine/base/Files.h"
#include "lockstep/loop/LockstepManager.h"
#include "tests/support/TestFolder.h"

namespace battle {

using engine::Json;

// An object of the battle that calculates a new value in each step.
class Stepper : public engine::Component, public BattleObject {
 public:
  static void Describe(engine::TypeBuilder<Stepper>& type) { type.Name("Test.Stepper").Base<Component>(); }
  void OnFixedUpdate() override {
    // The new value depends on the last one and takes one draw from the shared random numbers, so
    // a skipped step, an extra draw or another order of the steppers changes the values that
    // follow. From 2, a draw of 5 gives 2 * 31 + 5 = 67.
    value = value * 31 + UtilEx::RandomValue().RawValue();
    // The hook runs after the draw, so it sees the value of this step, and a change it makes to
    // the value carries over into the next one.
    if (step) step(*this);
  }
  void DumpBuffer(std::string& text) override {
    text += engine::Format("{0}:{1} ", GetSceneObject().GetName(), value);
  }
  int64_t value = 0;
  std::function<void(Stepper&)> step;
};

// The battle is the current one from its construction to its destruction. Two of them at once
// would share that pointer, and the first to go would clear it for both.
class TestBattle : public Battle {
 public:
  TestBattle() { current = this; }
  ~TestBattle() override { current = nullptr; }

  Stepper& Add(BattleList list, const std::string& name) {
    engine::Registry::Add<Stepper>();
    auto& added = engine::Service<engine::World>().CreateObject(name).AddComponent<Stepper>();
    // The loops over these lists test each Ref before they use it, so an empty one is passed over.
    objects[list].push_back(&added);
    return added;
  }

  int32_t GetRealPlayerCount() const override { return players; }
  bool ApplyInputs(int32_t playerID, std::span<const LockstepInput> inputs) override {
    // A player above the count is refused before anything is recorded, so neither the applied
    // charges nor the fighters change.
    if (playerID > players) return false;
    for (const LockstepInput& input : inputs) {
      applied.push_back(input.storageValue.RawValue());
      for (const auto& fighter : objects[BattleList::Fighters]) {
        // An input changes the fighters and no other list. As the next step multiplies by 31, the
        // tick in which an input arrives shows in the value, not only its charge.
        if (fighter) fighter->value += input.storageValue.RawValue();
      }
    }
    return true;
  }
  void OnFixedUpdate() override {
    if (room) room();
  }
  void GetObjects(BattleList list, std::vector<BattleObjectRef>& found) const override {
    // A request for the players is answered with the fighters, so steppers added under Players are
    // never found here. A list without an entry adds nothing, and what the caller already had in
    // the vector stays.
    const auto entry = objects.find(list == BattleList::Players ? BattleList::Fighters : list);
    if (entry == objects.end()) return;
    for (const auto& object : entry->second) {
      if (object) found.emplace_back(*object);
    }
  }

  int32_t players = 2;
  std::function<void()> room;
  std::map<BattleList, std::vector<engine::Ref<Stepper>>> objects;
  std::vector<int64_t> applied;  // the charge of every input
};

// Nothing is answered by itself: requests wait here with copies of their bodies until the test
// calls their handlers, so the test decides when and in which order replies arrive.
class TestConnection : public ReplicatorConnection {
 public:
  int32_t GetClientGuid() const override { return 77; }
  bool SimulatesLag() const override { return false; }
  void Notify(const char*, const Json& body) override { uploads.push_back(body.Clone()); }
  void RequestRaw(const char* route, const Json& body, TimedHandler handler) override {
    if (std::string_view(route).ends_with("heartBeat")) {
      heartbeats.push_back({body.Clone(), std::move(handler)});
    } else {
      // The wrapper lets a test answer with the reply alone; the second argument of the handler is
      // then 0. Heartbeats keep their own handler, so there the test chooses that argument too.
      fetches.push_back({body.Clone(), [handler](const Json& reply) { handler(reply, 0); }});
    }
  }
  uint32_t RegisterNetEventRaw(const char*, Handler handler) override {
    // There is room for one receiver: a later registration replaces the earlier one whatever its
    // event, and unregistering clears it whatever the number. A test may only push while one is
    // registered.
    push = std::move(handler);
    return 5;
  }
  void UnregisterNetEvent(const char*, uint32_t) override { push = nullptr; }

  std::vector<Json> uploads;
  std::vector<std::pair<Json, Handler>> fetches;
  std::vector<std::pair<Json, TimedHandler>> heartbeats;
  Handler push;
};

// A client that has returned to a match, and runs the ticks that it has missed.
class MissedTicks {
 public:
  explicit MissedTicks(engine::World& world) {
    engine::Registry::Add<LockstepManager>();
    manager_ = &world.CreateObject("Lockstep").AddComponent<LockstepManager>();
    manager_->SetReplicator(std::make_shared<TestConnection>());
    // The flags must be set before the broadcast, so that whatever reacts to the start of the
    // stage already finds a room that is reconnecting.
    battleValues.connectReplicationRoomForDebug = battleValues.reConnectRoom = true;
    core::Messenger::Broadcast(MessengerEvents::ON_STAGE_START);
  }
  ~MissedTicks() {
    // This resets all the battle values, not just the two flags from above, so a test that needs
    // its own player ID afterwards has to set it again.
    battleValues = {};
    if (manager_) engine::Service<engine::World>().DestroyNow(manager_->GetSceneObject());
  }
  MissedTicks(const MissedTicks&) = delete;

 private:
  engine::Ref<LockstepManager> manager_;
};

// Returns a frame with one input of player 1: a key with this charge.
inline Json FrameJson(int32_t number, int64_t charge) {
  const Json input = Json::Object({{"key", 2}, {"state", 1}, {"storageValue", charge}});
  const Json player = Json::Object({{"playerID", 1}, {"inputs", Json::Array({input})}});
  return Json::Object({{"frameID", number}, {"playerInputs", Json::Array({player})}});
}
// The reference is writable even though the frame is const, so a test can alter the inputs of a
// finished frame. The frame needs at least one player, which an EmptyFrame doesn't have.
inline engine::JsonArray& InputsOf(const Json& frame) {
  return frame["playerInputs"].Elements().At(0)["inputs"].Elements();
}
inline Json EmptyFrame(int32_t number) {
  return Json::Object({{"frameID", number}, {"playerInputs", Json::Array()}});
}

class LockstepTest : public testing::Test {
 protected:
  LockstepTest() : replaceClock_(clock), replaceFolders_(folders) {
    folders.persistentData = folder.path;
    battleValues = {};
    battleValues.selfPlayerID = 1;
    // A fixed seed gives each test the same random numbers, without which the values of the
    // steppers couldn't be compared.
    UtilEx::intSeed = 1;
    engine::Registry::Add<LockstepManager>();
    manager = &world.CreateObject("Lockstep").AddComponent<LockstepManager>();
    collision::VTPhysicsManager::New();
    manager->SetReplicator(connection);
    manager->RegisterFrameReceiver();
  }
  ~LockstepTest() override {
    // Members are destroyed in reverse order, so the battle would go before the world and the
    // manager in it. Destroying the manager here lets it end while battle and connection still
    // exist.
    if (manager) world.DestroyNow(*manager);
    core::Messenger::Cleanup();
  }

  void Start() { core::Messenger::Broadcast(MessengerEvents::ON_STAGE_START); }
  void Complete() { core::Messenger::Broadcast(MessengerEvents::ON_STAGE_COMPLETE); }
  void Pass(int32_t ms) {
    // The clock moves first, so that the frame already sees the new time. The world takes seconds:
    // 250 ms become 0.25.
    clock.Advance(std::chrono::milliseconds(ms));
    world.Frame(ms / 1000.0);
  }
  void Push(int32_t from, int32_t count) {
    // Each frame arrives as a push of its own: Push(5, 3) delivers the frames 5, 6 and 7.
    for (int32_t i = from; i < from + count; ++i) connection->push(EmptyFrame(i));
  }
  void Press(BattleKeyType key, int64_t charge = 0, BattleKeyState state = BattleKeyState::KeyDown) {
    // The charge is a raw value, so 10000 stands for 1.0.
    manager->AddInput(key, state, LVector3::zero, LFloat::FromRaw(charge));
  }

  engine::SteppedClock clock{1'700'000'000'000};
  TestFolder folder;
  engine::Folders folders;
  engine::ServiceStandIn<engine::Clock> replaceClock_;
  engine::ServiceStandIn<engine::Folders> replaceFolders_;
  engine::World world;
  TestBattle battle;
  std::shared_ptr<TestConnection> connection = std::make_shared<TestConnection>();
  engine::Ref<LockstepManager> manager;
};

}  // namespace battle
