/*
 * Checks the objects that the simulation steps: a NetObject or GameplayObject next to a state
 * machine, a transform, a collider and an attack controller. Helpers write what happens to them
 * into Calls, and the tests compare that log with the order they need. Several tests send an
 * object through a pool, where each life must end completely and the next must begin like the
 * first. The last one builds an object from JSON texts and steps it.
 */
#include "collision/VTPhysicsManager.h"
#include "core/UtilExRandom.h"
#include "engine/Content.h"
#include "engine/Instantiate.h"
#include "engine/ObjectPool.h"
#include "lockstep/objects/AnimCurveManager.h"
#include "lockstep/objects/NetObject.h"
#include "lockstep/states/CooldownBaseState.h"
#include "lockstep/states/PlayerTraits.h"
#include "lockstep/states/TimerTriggers.h"
#include "tests/lockstep/Machine.h"

namespace battle {
namespace {

using engine::Json;
using testing::ElementsAre;
using testing::IsEmpty;

// Logs the calls it gets. The step is logged as a raw number, so 500 stands for the 0.05 seconds
// of a tick.
class Controller final : public AttackController {
 public:
  static void Describe(engine::TypeBuilder<Controller>& type) {
    type.Name("Test.Controller").Base<AttackController>();
  }
  void Reset() override { Calls::Note("reset"); }
  void DoAwake() override { Calls::Note("awake"); }
  void DoUpdate(LFloat deltaTime) override { Calls::Note("update " + engine::ToText(deltaTime.RawValue())); }
};

class Picture final : public Renderer {
 public:
  static void Describe(engine::TypeBuilder<Picture>& type) { type.Name("Test.Picture").Base<Renderer>(); }
};

// Stands for a player whom a program steers. It names PlayerTraits as a base in its description,
// so it is known under that type as well.
class Robot final : public engine::Component, public PlayerTraits {
 public:
  static void Describe(engine::TypeBuilder<Robot>& type) {
    type.Name("Test.Robot").Base<Component>().Base<PlayerTraits>();
  }
  bool IsRobot() const override { return true; }
  LFloat cdTimeBonus() const override { return {}; }
  LFloat skillCDRecEnh() const override { return {}; }
};

struct Shout final : GlobalAction {
  explicit Shout(std::string n) : name(std::move(n)) {}
  const std::string& GetActionName() const override { return name; }
  void Stop() override { Calls::Note("stop " + name); }
  std::string name;
};

// An object with two states that begins in A, and with the components a fighter has. The tests add
// the NetObject or GameplayObject themselves, after these are in place.
class Simulated : public MachineTest {
 protected:
  Simulated() {
    engine::Registry::Add<NetObject>();
    engine::Registry::Add<Controller>();
    engine::Registry::Add<Picture>();
    engine::Registry::Add<Robot>();
    AddState("A");
    AddState("B");
    fsm.initialState = fsm.states[0];
    object.AddComponent<Controller>();
    object.AddComponent<Picture>();
    object.AddComponent<VTTransform>();
    object.AddComponent<VTColliderProxy>();
  }
  // World marks belong to the class and not to an object, so they would last into the next test.
  ~Simulated() override { GameplayObject::ClearWorldMarks(); }
};

TEST_F(Simulated, TakesIdsInTheOrderOfCreation) {
  // The counter is shared by all objects, so the test has to set it before the first is made.
  battleValues.globalObjID = 0;
  EXPECT_EQ(object.AddComponent<NetObject>().GetObjID(), 0);
  EXPECT_EQ(world.CreateObject("plain").AddComponent<GameplayObject>().GetObjID(), 1);
  // The object was made without a transform; adding the GameplayObject brought one.
  EXPECT_TRUE(world.Find("plain")->GetComponent<VTTransform>());
}

TEST_F(Simulated, StepsTheAttackControllerFirst) {
  auto& self = object.AddComponent<NetObject>();
  self.OnFixedUpdate();
  // The log was not emptied before, so it holds what happened when the component was added as well
  // as the step. The controller is updated before the machine enters A and runs it.
  EXPECT_THAT(Calls::Take(), ElementsAre("reset", "awake", "update 500", "A.Init", "A.Reason", "A.Action"));
}

// With a robot on the object the machine doesn't enter its initial state by itself. Once something
// has put it into a state, it goes on.
TEST_F(Simulated, ARobotWaitsForItsDriver) {
  object.AddComponent<Robot>();
  fsm.OnFixedUpdate();
  EXPECT_EQ(Current(), "");
  Change("B");
  fsm.OnFixedUpdate();
  EXPECT_EQ(Current(), "B");
}

TEST_F(Simulated, LivesInItsPool) {
  object.AddComponent<NetObject>();
  collision::VTPhysicsManager& physics = collision::VTPhysicsManager::New();
  // Only this object's collider may be counted below.
  physics.Clear();
  auto& pool = engine::ObjectPool::Create("Monster");
  engine::SceneObject& spawned = *pool.Spawn(&object);
  auto& self = *spawned.GetComponent<NetObject>();
  auto& collider = *spawned.GetComponent<VTColliderProxy>();
  EXPECT_EQ(self.GetCurrentStateName(), "");
  self.OnFixedUpdate();
  EXPECT_EQ(self.GetCurrentStateName(), "A");
  // The spawned object is a copy with a machine of its own; the template's stays untouched.
  EXPECT_NE(self.fsm(), &fsm);
  physics.AddCollider(collider);
  self.RegisterStateGlobalAction(std::make_shared<Shout>("x"));
  // A handler that answers each change with null must not keep the despawn from ending the state.
  self.fsm()->stateChangeHandler = [](BaseState*, BaseState&) { return std::optional<BaseState*>(nullptr); };
  // A disabled collider must leave the physics, too.
  self.EnableCollider(false);
  EXPECT_FALSE(collider.IsEnabled());
  Calls::Take();

  pool.Despawn(spawned);
  // Despawning ends the state first and then stops the actions. Afterwards the machine is inactive
  // and has forgotten its previous state.
  EXPECT_THAT(Calls::Take(), ElementsAre("A.StateEnded", "stop x"));
  EXPECT_EQ(physics.collisionSystem.Count(), 0);
  EXPECT_FALSE(self.fsm()->IsActive());
  EXPECT_EQ(self.GetPreviousStateName(), "");
}

TEST_F(Simulated, IsInNoStateOnceItIsBackInItsPool) {
  object.AddComponent<NetObject>();
  auto& pool = engine::ObjectPool::Create("Monster");
  // The object goes back to its pool in the middle of a change from A to B: once while A ends,
  // once while B begins. The rest of the change must neither leave it in B nor tell the listeners.
  for (const char* const call : {"A.StateEnded", "B.Init"}) {
    engine::SceneObject& spawned = *pool.Spawn(&object);
    auto& self = *spawned.GetComponent<NetObject>();
    self.OnFixedUpdate();
    std::string told;
    self.OnCurrentStateChangedEvent.Add([&](const std::string& name) { told = name; });
    Calls::inside[call] = [&] { pool.Despawn(spawned); };
    self.ChangeStateByName("B");
    EXPECT_EQ(self.GetCurrentState(), nullptr) << call;
    EXPECT_EQ(told, "") << call;
    // The listener refers to told, which ends with this pass, while the pool may hand out the same
    // object again.
    self.OnCurrentStateChangedEvent.Clear();
  }
}

// Clients make their objects at different times, and some use an older one where others make a new one.
TEST_F(Simulated, EveryLifeBeginsWithTheSameDraws) {
  engine::Registry::Add<TimerTrigger>();
  // This trigger draws random numbers when it begins, so a life that began it once more or once
  // less would shift all later draws.
  fsm.triggers.emplace_back(&object.AddComponent<TimerTrigger>());
  object.AddComponent<NetObject>();
  auto& pool = engine::ObjectPool::Create("Monster");
  // The first call makes a new object, the second can use the one that came back. The number drawn
  // after the same steps is equal only if both lives drew equally often before.
  const auto live = [&] {
    UtilEx::ResetSeed();
    engine::SceneObject& spawned = *pool.Spawn(&object);
    auto& self = *spawned.GetComponent<NetObject>();
    self.OnFixedUpdate();
    const std::string state = self.GetCurrentStateName();
    self.SetInitialStateName("B", true);
    const auto drawn = UtilEx::RandomValue();
    pool.Despawn(spawned);
    return std::pair(state, drawn);
  };
  const auto first = live();
  EXPECT_EQ(first.first, "A");
  EXPECT_EQ(live(), first);
}

TEST_F(Simulated, ChangesStateByName) {
  auto& self = object.AddComponent<NetObject>();
  self.OnCurrentStateChangedEvent.Add([](const std::string& name) { Calls::Note("now " + name); });
  engine::LogCapture log;
  EXPECT_TRUE(self.ChangeStateByName("B"));
  EXPECT_EQ(Calls::Take().back(), "now B");
  // Neither a forced change nor one with the flag set complains about an unknown name. The plain
  // call does.
  EXPECT_FALSE(self.ForceChangeStateByName("C", nullptr));
  EXPECT_FALSE(self.ChangeStateByName("C", true));
  EXPECT_TRUE(log.Lines().empty());
  EXPECT_FALSE(self.ChangeStateByName("C"));
  EXPECT_TRUE(log.Contains("Cannot find state [C] on character [Goblin]."));

  // Before the machine runs only the first step enters it.
  self.SetInitialStateName("A", true);
  EXPECT_EQ(self.GetCurrentStateName(), "B");
  fsm.OnFixedUpdate();
  EXPECT_EQ(self.GetCurrentStateName(), "A");
  EXPECT_EQ(self.GetPreviousStateName(), "B");
  self.SetInitialStateName("B", true);
  EXPECT_EQ(self.GetCurrentStateName(), "B");
}

TEST_F(Simulated, KeepsActionsAndMarks) {
  auto& self = object.AddComponent<GameplayObject>();
  Calls::Take();
  for (const char* name : {"x", "", "y", "x", "z"})
    self.RegisterStateGlobalAction(std::make_shared<Shout>(name));
  // An action without a name is not kept, and x counts once however often it is registered, so the
  // second call finds nothing to stop. Clearing stops the others in the order they came.
  self.UnregisterStateGlobalAction("x");
  self.UnregisterStateGlobalAction("x");
  self.ClearStateGlobalAction();
  EXPECT_THAT(Calls::Take(), ElementsAre("stop x", "stop y", "stop z"));

  using Scope = GameplayObject::MarkScope;
  auto& other = world.CreateObject("other").AddComponent<GameplayObject>();
  self.AddStateGlobalMark("m", Scope::Character);
  // Marks are counted: added twice, m survives the first removal and goes with the second.
  self.AddStateGlobalMark("m", Scope::Character);
  self.AddStateGlobalMark("w", Scope::World);
  self.RemoveStateGlobalMark("m", Scope::Character);
  EXPECT_TRUE(self.ContainsStateGlobalMark("m", Scope::Character));
  EXPECT_FALSE(other.ContainsStateGlobalMark("m", Scope::Character));
  EXPECT_TRUE(other.ContainsStateGlobalMark("w", Scope::World));
  self.RemoveStateGlobalMark("m", Scope::Character);
  EXPECT_FALSE(self.ContainsStateGlobalMark("m", Scope::Character));
}

// Both dumps show raw positions. The text gives only the first three parts of the rotation, as
// decimals.
TEST_F(Simulated, Dumps) {
  auto& self = object.AddComponent<NetObject>();
  self.networkID(7);
  self.transform3D()->position(LVector3::FromRaw(1, -2, 3));
  self.transform3D()->rotation({LFloat::half, LFloat::zero, LFloat::zero, LFloat::one});
  const Json json = Json::Object();
  self.Dump(json.Members());
  EXPECT_EQ(json.Write(), R"({"id":7,"x":1,"y":-2,"z":3,"AIB":{"changeCount":0}})");
  std::string text;
  self.DumpBuffer(text);
  EXPECT_EQ(text, "pos:(1,-2,3) rot:(0.5,0,0) ");
}

class Attack final : public CooldownBaseState {
 public:
  static void Describe(engine::TypeBuilder<Attack>& type) {
    type.Name("Test.Attack").Base<CooldownBaseState>();
  }
};

// at() throws for a name that is not in the map, so a template and the assets it refers to must
// all be entered.
struct Files final : engine::ContentSource {
  std::optional<std::string> Read(std::string_view name, engine::ContentKind) override {
    return files.at(std::string(name));
  }
  std::map<std::string, std::string> files;
};

TEST_F(Simulated, ComesFromATemplate) {
  engine::Registry::Add<Attack>();
  engine::Registry::Add<DelayTrigger>();
  engine::Registry::Add<AnimCurveManager>();
  Files files;
  // A reference gives the path of child indexes, here [0] for States, and the place of the
  // component there. The listed components count from 1: Bite is 1, Idle 2 and the trigger 3.
  // Fixed-point fields are raw, so 20000 is 2 seconds.
  files.files["Wolf"] = R"({
    "name": "Wolf",
    "components": [
      {"type": "AIBehaviors", "fields": {
        "initialState": {"object": [0], "component": 2},
        "states": [{"object": [0], "component": 1}, {"object": [0], "component": 2}]}},
      {"type": "AnimCurveManager", "fields": {"lCurveItemsJsonData": {"asset": "Curves"}}},
      {"type": "NetObject"}],
    "children": [{"name": "States", "components": [
      {"type": "Test.Attack", "fields": {
        "name": "Bite", "cooldownable": true, "cooldownTime": 20000, "cooldownMode": "ResetOnStart",
        "stateFXs": [{"stateFXName": "Blood", "startFrame": 3, "bindType": "Bone"}],
        "audioInfos": [{"audioClip": {"eventName": "growl"}, "loop": true}]}},
      {"type": "Test.NotedState", "fields": {
        "name": "Idle", "triggers": [{"object": [0], "component": 3}]}},
      {"type": "DelayTrigger", "fields": {
        "delayTime": 5000, "transitionState": {"object": [0], "component": 1}}}]}]})";
  files.files["Curves"] = R"({"type": "LCurveItems", "fields": {
    "curveItems": [{"id": "leap", "points": [[0, 0, 0], [0, 0, 12000]]}]}})";
  engine::LogCapture log;
  engine::Content content(files);
  const engine::SceneObject* const wolf = content.FindTemplate("Wolf");
  ASSERT_TRUE(wolf);
  auto& self = *engine::Instantiate(*wolf).GetComponent<NetObject>();
  // An unknown type, field or reference would have left a line here.
  EXPECT_TRUE(log.Lines().empty());
  self.OnFixedUpdate();
  ASSERT_EQ(self.GetCurrentStateName(), "Idle");

  const auto& bite = *static_cast<const Attack*>(self.GetStateByName("Bite"));
  const auto& delay = *static_cast<const DelayTrigger*>(self.GetCurrentState()->triggers[0].Get());
  // The copy's trigger leads to the copy's own state, not to the one in the template.
  EXPECT_EQ(delay.transitionState, &bite);
  EXPECT_EQ(delay.delayTime, LFloat::half);
  EXPECT_FALSE(bite.Available());
  EXPECT_EQ(bite.cooldownMode, CooldownBaseState::CooldownMode::ResetOnStart);
  EXPECT_EQ(bite.stateFXs[0].startFrame, 3);
  EXPECT_EQ(bite.audioInfos[0].audioClip.eventName, "growl");
  LVector3 move;
  EXPECT_TRUE(self.GetComponent<AnimCurveManager>()->GetDeltaMoveByNormalizedTime("leap", LFloat::zero,
                                                                                  LFloat::one, move));
  // From time 0 to 1 the whole curve is passed, from 0 to 12000 raw.
  EXPECT_EQ(move.z.RawValue(), 12000);
}

}  // namespace
}  // namespace battle
