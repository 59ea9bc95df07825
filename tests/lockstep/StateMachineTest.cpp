/*
 * Drives one machine with the states A, B and C and compares the exact order of the calls that
 * they and their triggers record. A test sets up triggers, rules or actions, causes a change
 * directly or through OnFixedUpdate, and then takes the recorded calls. Taking also empties the
 * list, so calls of the setup have to be taken away before the part that counts. Many cases change
 * the state, the lists or the object from inside a call, where the machine is halfway through a
 * step or a change.
 */
#include "tests/lockstep/Machine.h"

namespace battle {
namespace {

using engine::Json;
using testing::ElementsAre;
using testing::IsEmpty;

class StateMachine : public MachineTest {
 protected:
  // The states are members, so they are made before this body runs and the pointer is valid.
  StateMachine() { fsm.initialState = &a; }
  // Enters A.
  void Start() {
    // This is a full step: triggers added before it are tested here already, and one that passes
    // may lead out of A at once.
    fsm.OnFixedUpdate();
    Calls::Take();
  }
  NotedState& a = AddState("A");
  NotedState& b = AddState("B");
  NotedState& c = AddState("C");
};

TEST_F(StateMachine, EntersItsInitialStateInTheFirstStepAndActsEveryStep) {
  fsm.OnFixedUpdate();
  EXPECT_THAT(Calls::Take(), ElementsAre("A.Init", "A.Reason", "A.Action"));
  a.reason = false;
  fsm.OnFixedUpdate();
  EXPECT_THAT(Calls::Take(), ElementsAre("A.Reason"));
  fsm.SetActive(false);
  fsm.OnFixedUpdate();
  EXPECT_THAT(Calls::Take(), IsEmpty());
  fsm.SetActive(true);
  // A pause on one client must not skip a step that the others take.
  world.GetTime().scale = 0;
  fsm.OnFixedUpdate();
  EXPECT_THAT(Calls::Take(), ElementsAre("A.Reason"));
}

// The global triggers are set up anew first, while the old state is still current. Then the old
// state hears of the change, its triggers and their sub-triggers end, and it ends itself. The new
// state's triggers are ready before its Init, and listeners hear of the change last. A change from
// B to B goes through all of this too.
TEST_F(StateMachine, AChangeRunsItsStepsInOrder) {
  AddTrigger(fsm.triggers, "global");
  auto& own = AddTrigger(a.triggers, "a1");
  AddTrigger(own.subTriggers, "a1.1");
  AddTrigger(b.triggers, "b1");
  fsm.ChangeActiveState(&a, nullptr);
  Calls::Take();
  fsm.onStateChanged.Add(
      [](BaseState* now, BaseState* before) { Calls::Note("changed " + before->name + " to " + now->name); });
  InitParam param;
  param.SetStr("x");
  fsm.ChangeActiveStateByName("B", &param);
  EXPECT_THAT(Calls::Take(), ElementsAre("global.Init", "A.Before(B)", "a1.Uninit", "a1.1.Uninit",
                                         "A.StateEnded", "b1.Init", "B.Init(x)", "changed A to B"));
  EXPECT_EQ(fsm.GetPreviousState(), &a);
  Change("B");
  EXPECT_THAT(Calls::Take(), ElementsAre("global.Init", "B.Before(B)", "b1.Uninit", "B.StateEnded", "b1.Init",
                                         "B.Init", "changed B to B"));
}

// The step goes on with the new state: B acts in it without being asked for its Reason, and A no
// longer acts.
TEST_F(StateMachine, AReasonThatChangesTheStateHandsTheActionOn) {
  Start();
  Calls::inside["A.Reason"] = [&] { Change("B"); };
  fsm.OnFixedUpdate();
  EXPECT_THAT(Calls::Take(), ElementsAre("A.Reason", "A.Before(B)", "A.StateEnded", "B.Init", "B.Action"));
}

// A has already ended when C is asked for, so it isn't left twice. C is entered completely,
// listeners included, and the outer change then leaves C as it would any current state. This makes
// C, not A, the previous state of B.
TEST_F(StateMachine, AChangeFromInsideAnExitIsLeftAgainForTheFirst) {
  Start();
  fsm.onStateChanged.Add(
      [](BaseState* now, BaseState* before) { Calls::Note("changed " + before->name + " to " + now->name); });
  Calls::inside["A.StateEnded"] = [&] { Change("C"); };
  Change("B");
  EXPECT_THAT(Calls::Take(), ElementsAre("A.Before(B)", "A.StateEnded", "C.Init", "changed A to C",
                                         "C.Before(B)", "C.StateEnded", "B.Init", "changed C to B"));
  EXPECT_EQ(Current(), "B");
  EXPECT_EQ(fsm.GetPreviousState(), &c);
}

TEST_F(StateMachine, ARuleThatCameWithTheExitHolds) {
  Start();
  Calls::inside["A.StateEnded"] = [&] {
    Change("C");
    // Set after the change to C, which it would forbid as well. It lets the machine go just to A,
    // so the outer change to B, checked again after the exit, is dropped and C stays.
    fsm.transitionRules = {{{"*"}, {"A"}}};
  };
  Change("B");
  EXPECT_EQ(Current(), "C");
  EXPECT_TRUE(c.isInitialized());
}

// B gives way before its Init is done, so it gets no StateEnded and doesn't count as initialized.
// The outer change must not carry on as if B were current; the later change to A shows that C is
// left normally.
TEST_F(StateMachine, AChangeFromInsideAnEntryStays) {
  Start();
  Calls::inside["B.Init"] = [&] { Change("C"); };
  Change("B");
  EXPECT_THAT(Calls::Take(), ElementsAre("A.Before(B)", "A.StateEnded", "B.Init", "C.Init"));
  EXPECT_EQ(Current(), "C");
  EXPECT_FALSE(b.isInitialized());
  Change("A");
  EXPECT_THAT(Calls::Take(), ElementsAre("C.Before(A)", "C.StateEnded", "A.Init"));
}

TEST_F(StateMachine, ExitsThatAlwaysEnterAnotherComeToAnEnd) {
  Start();
  // Declared together because each refers to the other. Each action runs once but sets the other
  // one up again, so every exit enters one more state: leaving A enters B, leaving B enters C,
  // leaving C enters B. The machine has to give up leaving at some point and still enter A, which
  // was asked for first.
  std::function<void()> toB, toC;
  toB = [&] {
    Calls::inside["B.StateEnded"] = toC;
    Change("B");
  };
  toC = [&] {
    Calls::inside["C.StateEnded"] = toB;
    Change("C");
  };
  Calls::inside["A.StateEnded"] = toB;
  Change("A");
  EXPECT_EQ(Current(), "A");
}

// The change to B was already under way, but its Init must not run on an object that is being
// destroyed.
TEST_F(StateMachine, AnObjectThatEndsInItsExitEntersNothing) {
  Start();
  Calls::inside["A.StateEnded"] = [&] { world.Destroy(object); };
  Change("B");
  EXPECT_THAT(Calls::Take(), ElementsAre("A.Before(B)", "A.StateEnded"));
}

TEST_F(StateMachine, ListsMayBeReplacedWhileTheyAreWalked) {
  AddTrigger(a.triggers, "a1");
  AddTrigger(a.triggers, "a2");
  AddTrigger(fsm.triggers, "g1");
  AddTrigger(fsm.triggers, "g2");
  Start();
  // The lists are emptied while their first trigger is being tested. The second ones, though still
  // components of the object, are no longer in a list and must not be tested; the state goes on to
  // reason and act.
  Calls::inside["a1?"] = [&] { a.triggers = {}; };
  Calls::inside["g1?"] = [&] { fsm.triggers = {}; };
  fsm.OnFixedUpdate();
  EXPECT_THAT(Calls::Take(), ElementsAre("g1?", "a1?", "A.Reason", "A.Action"));
}

TEST_F(StateMachine, TheFirstTriggerThatPassesLeadsOut) {
  AddTrigger(a.triggers, "no", &b);
  auto& yes = AddTrigger(a.triggers, "yes", &b);
  // This one passes too, but it comes after "yes", so C would show that the order was ignored.
  AddTrigger(a.triggers, "late", &c).passes = true;
  yes.passes = true;
  Start();
  EXPECT_EQ(Current(), "B");
  // One that leads nowhere keeps the state from acting.
  Change("A");
  yes.transitionState = nullptr;
  Calls::Take();
  fsm.OnFixedUpdate();
  EXPECT_THAT(Calls::Take(), ElementsAre("no?", "yes?"));
}

// Changes the state during its own test and then reports that it did not pass.
class JumpTrigger final : public NotedTrigger {
 public:
  static void Describe(engine::TypeBuilder<JumpTrigger>& type) {
    type.Name("Test.JumpTrigger").Base<NotedTrigger>();
  }
  bool Evaluate(AIBehaviors& fsm) override {
    fsm.ChangeActiveStateByName("B", nullptr);
    return false;
  }
};

// The list being walked belongs to A, which is no longer current after the jump. Going on to
// "next" would lead from B to C on behalf of a state already left.
TEST_F(StateMachine, ATriggerThatChangesTheStateItselfIsTheLast) {
  engine::Registry::Add<JumpTrigger>();
  AddTrigger<JumpTrigger>(a.triggers, "jump");
  AddTrigger(a.triggers, "next", &c).passes = true;
  fsm.OnFixedUpdate();
  EXPECT_EQ(Current(), "B");
}

// Calls CheckEvaluate directly, so no state is entered. The recorded calls show where the check
// stops: sub-triggers are asked just after the trigger's own test passed, and the first that
// passes is enough. Inverting turns a passed test into a failure, but doesn't make a disabled
// trigger pass. If the target isn't available, nothing is tested.
TEST_F(StateMachine, WhatATriggerTests) {
  auto& trigger = AddTrigger(a.triggers, "own", &b);
  auto& first = AddTrigger(trigger.subTriggers, "first");
  auto& second = AddTrigger(trigger.subTriggers, "second");
  struct Case {
    const char* what;
    std::function<void()> set;
    bool passes;
    std::vector<std::string> calls;
  };
  const Case cases[] = {
      {"all", [] {}, true, {"own?", "first?"}},
      {"one sub-trigger is enough", [&] { first.passes = false; }, true, {"own?", "first?", "second?"}},
      {"none is not", [&] { first.passes = second.passes = false; }, false, {"own?", "first?", "second?"}},
      {"its own test fails", [&] { trigger.passes = false; }, false, {"own?"}},
      {"inverted", [&] { trigger.invertResult = true; }, false, {"own?"}},
      {"disabled", [&] { trigger.SetEnabled(false); }, false, {}},
      {"disabled and inverted",
       [&] {
         trigger.SetEnabled(false);
         trigger.invertResult = true;
       },
       false,
       {}},
      {"no state to go to yet", [&] { b.available = false; }, false, {}},
  };
  for (const Case& entry : cases) {
    // Each case starts with everything passing and changes just what it is about.
    trigger.passes = first.passes = second.passes = b.available = true;
    trigger.invertResult = false;
    trigger.SetEnabled(true);
    entry.set();
    Calls::Take();
    EXPECT_EQ(trigger.CheckEvaluate(fsm), entry.passes) << entry.what;
    EXPECT_EQ(Calls::Take(), entry.calls) << entry.what;
  }
}

// After g1 has led to B, the walk goes on to g2, which leads from B to C in the same step. Just C
// then reasons and acts. Each change sets up both global triggers again, also the one being
// tested.
TEST_F(StateMachine, AllGlobalTriggersAreTestedAndTheLastHasItsWay) {
  Start();
  AddTrigger(fsm.triggers, "g1", &b).passes = true;
  AddTrigger(fsm.triggers, "g2", &c).passes = true;
  fsm.OnFixedUpdate();
  EXPECT_THAT(Calls::Take(), ElementsAre("g1?", "g1.Init", "g2.Init", "A.Before(B)", "A.StateEnded", "B.Init",
                                         "g2?", "g1.Init", "g2.Init", "B.Before(C)", "B.StateEnded", "C.Init",
                                         "C.Reason", "C.Action"));
}

TEST_F(StateMachine, ARefusedGlobalTriggerLeavesTheState) {
  Start();
  AddTrigger(fsm.triggers, "g", &b).passes = true;
  const std::function<void()> cases[] = {[&] { b.open = false; },
                                         [&] {
                                           fsm.stateChangeHandler = [](BaseState*, BaseState&) {
                                             // An optional that holds a null pointer refuses the
                                             // change; an empty optional would let it go ahead.
                                             return std::optional<BaseState*>(nullptr);
                                           };
                                         }};
  for (const auto& refuse : cases) {
    refuse();
    fsm.OnFixedUpdate();
    EXPECT_THAT(Calls::Take(), ElementsAre("g?", "A.Reason", "A.Action"));
    // Opened again, so that in the second case the handler alone refuses.
    b.open = true;
  }
}

// A trigger may pass only once, so it isn't tested in vain.
TEST_F(StateMachine, AForbiddenGlobalTriggerWaits) {
  Start();
  AddTrigger(fsm.triggers, "g", &b).passes = true;
  // Just C may be entered, so the trigger to B isn't even asked: no "g?" is recorded until the
  // rules are cleared.
  fsm.transitionRules = {{{"*"}, {"C"}}};
  fsm.OnFixedUpdate();
  EXPECT_THAT(Calls::Take(), ElementsAre("A.Reason", "A.Action"));
  fsm.transitionRules.clear();
  fsm.OnFixedUpdate();
  EXPECT_EQ(Current(), "B");
}

// Without rules every change is allowed; otherwise one matching rule is enough. From A to B, the
// pair of rules passes by its second one, which has A among its sources and B among its targets.
// "b" doesn't match B, as case counts, and an empty list of sources matches nothing.
TEST_F(StateMachine, RulesAllowChanges) {
  using Rules = std::vector<AIBehaviors::TransitionRule>;
  const struct {
    Rules rules;
    bool fromA, fromNone;
  } cases[] = {
      {{}, true, true},
      {{{{"*"}, {"B"}}}, true, true},
      {{{{"A"}, {"*"}}}, true, true},
      {{{{"*"}, {"C"}}}, false, true},
      {{{{"*"}, {"C"}}, {{"C", "A"}, {"C", "B"}}}, true, true},
      {{{{"b"}, {"B"}}}, false, true},
      {{{{}, {"B"}}}, false, true},
  };
  for (const auto& entry : cases) {
    // Cleared first, as the rules of the previous case could forbid the way back to A.
    fsm.transitionRules = {};
    Change("A");
    fsm.transitionRules = entry.rules;
    Change("B");
    EXPECT_EQ(Current() == "B", entry.fromA);
  }
  // A machine without a current state isn't bound by the rules: this one allows just A to A, yet B
  // can be entered.
  AIBehaviors& fresh = object.AddComponent<AIBehaviors>();
  fresh.transitionRules = {{{"A"}, {"A"}}};
  fresh.ChangeActiveState(&b, nullptr);
  EXPECT_EQ(fresh.GetCurrentState(), &b);
}

TEST_F(StateMachine, TheHandlerRedirectsAndRefuses) {
  NotedState& born = AddState("RobotBorn");
  Start();
  fsm.stateChangeHandler = [&](BaseState* from, BaseState& to) -> std::optional<BaseState*> {
    // from can be used unchecked because Start has entered A before the handler is set.
    Calls::Note(from->name + " to " + to.name);
    if (&to == &b) return &c;
    // Becomes an optional holding null, which refuses the change; A is not entered and C isn't
    // told of it.
    if (&to == &a) return nullptr;
    return std::nullopt;
  };
  Change("B");
  // The handler isn't asked a second time about C, the state it redirected to.
  EXPECT_THAT(Calls::Take(), ElementsAre("A to B", "A.Before(C)", "A.StateEnded", "C.Init"));
  Change("A");
  EXPECT_THAT(Calls::Take(), ElementsAre("C to A"));
  Change("C");
  EXPECT_THAT(Calls::Take(), ElementsAre("C to C", "C.Before(C)", "C.StateEnded", "C.Init"));
  fsm.ChangeActiveState(&born, nullptr);
  // No "C to RobotBorn" is recorded: this change goes past the handler.
  EXPECT_THAT(Calls::Take(), ElementsAre("C.Before(RobotBorn)", "C.StateEnded", "RobotBorn.Init"));
}

TEST_F(StateMachine, AMissingStateIsLogged) {
  Start();
  engine::LogCapture log;
  Change("D");
  EXPECT_TRUE(log.Contains("Cannot find state [D] on game object [Goblin]"));
  EXPECT_EQ(Current(), "A");
  // An empty reference in the list is logged when A is left and entered again, not followed.
  a.triggers.emplace_back();
  Change("A");
  EXPECT_TRUE(log.Contains("Null subTrigger in state: NotedState"));
}

TEST_F(StateMachine, AStateChangesVariablesOnEntry) {
  using Type = AiBehaviorVariable::VarType;
  using Mode = BaseState::Variable::ChangeVariableMode;
  fsm.userVariables = {{"on", Type::Boolean, ""}, {"n", Type::Integer, "2"}, {"x", Type::Float, "no"}};
  // Each entry has a mode, the index of a user variable and a number. n goes from 2 to 5; x holds
  // no number and counts as 0, which gives -0.5. Index 3 is past the last variable, and changes
  // none.
  b.variables = {
      {Mode::ChangeTo, 0, 1}, {Mode::IncreaseBy, 1, 3}, {Mode::DecreaseBy, 2, 0.5f}, {Mode::ChangeTo, 3, 1}};
  engine::LogCapture log;
  Change("B");
  EXPECT_EQ(fsm.userVariables[0].value, "True");
  EXPECT_EQ(fsm.userVariables[1].value, "5");
  EXPECT_EQ(fsm.userVariables[2].value, "-0.5");
  EXPECT_EQ(log.Lines().size(), 1u);
}

TEST_F(StateMachine, Dumps) {
  auto& trigger = AddTrigger(a.triggers, "t");
  AddTrigger(trigger.subTriggers, "sub").passes = true;
  trigger.passes = true;
  fsm.OnFixedUpdate();
  const Json json = Json::Object();
  fsm.Dump(json.Members());
  EXPECT_EQ(json["state"], Json("NotedState(A)"));
  EXPECT_EQ(json["index"], Json(1));
  EXPECT_EQ(json["AIB"]["changeCount"], Json(1));
  const Json& outer = json["triggers"][size_t{0}];
  EXPECT_EQ(outer["type"], Json("Test.NotedTrigger"));
  EXPECT_EQ(outer["trueIndex"], Json(1));
  EXPECT_EQ(outer["subTriggers"][size_t{0}]["triggerID"].ToInt32(), outer["triggerID"].ToInt32() + 1);
  // Dump reports a passed test once: trueIndex is 1 in the first dump and 0 in the second, with no
  // step between them.
  const Json again = Json::Object();
  fsm.Dump(again.Members());
  EXPECT_EQ(again["triggers"][size_t{0}]["trueIndex"], Json(0));

  std::string text;
  fsm.DumpBuffer(text);
  // DumpBuffer appends to the text and resets the number after "AIB:", so the second part starts
  // with 0. The calls of Dump before it left that number at 1.
  fsm.DumpBuffer(text);
  constexpr const char* kState = "NotedState:A Test.NotedTrigger:Goblin Test.NotedTrigger:Goblin ";
  EXPECT_EQ(text, std::string("AIB:1 ") + kState + "AIB:0 " + kState);
}

}  // namespace
}  // namespace battle
