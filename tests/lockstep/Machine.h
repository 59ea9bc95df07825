// A state machine whose states and triggers record their calls. A test can run an action inside each of
// these calls.
#pragma once

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/World.h"
#include "engine/base/Log.h"
#include "lockstep/states/AIBehaviors.h"

namespace battle {

// The recorded calls, such as "A.Init" and "A.StateEnded".
struct Calls {
  // Static, so a callback without captures can record here too; the list then has to be emptied
  // between tests.
  static inline std::vector<std::string> list;
  static inline std::map<std::string, std::function<void()>> inside;  // once each
  // The call is recorded before its action runs, so whatever the action causes comes after it in
  // the list. The action is moved out and its entry erased first: it may then set a new one for
  // the same call, or cause that call again, without running twice.
  static void Note(const std::string& call) {
    list.push_back(call);
    const auto found = inside.find(call);
    if (found == inside.end()) return;
    const auto act = std::move(found->second);
    inside.erase(found);
    act();
  }
  // Leaves the list empty, so the next expectation sees just the calls made since. Actions still
  // waiting in inside stay.
  static std::vector<std::string> Take() { return std::exchange(list, {}); }
  static void Reset() {
    list.clear();
    inside.clear();
  }
};

class NotedState : public BaseState {
 public:
  static void Describe(engine::TypeBuilder<NotedState>& type) {
    type.Name("Test.NotedState").Base<BaseState>();
  }
  void Init(AIBehaviors&, const InitParam* param) override {
    Note(param ? ".Init(" + param->GetStr() + ")" : ".Init");
  }
  bool Reason(AIBehaviors&) override {
    Note(".Reason");
    return reason;
  }
  void Action(AIBehaviors&) override { Note(".Action"); }
  void StateEnded(AIBehaviors&) override { Note(".StateEnded"); }
  void BeforeSwitchState(AIBehaviors&, BaseState& to) override { Note(".Before(" + to.name + ")"); }
  bool Available() const override { return available; }
  bool CanSwitchToState() const override { return open; }
  void Note(const std::string& call) const { Calls::Note(name + call); }

  // While this is false, the machine skips Action in its step.
  bool reason = true;
  bool available = true;
  bool open = true;
};

class NotedTrigger : public BaseTrigger {
 public:
  static void Describe(engine::TypeBuilder<NotedTrigger>& type) {
    type.Name("Test.NotedTrigger").Base<BaseTrigger>();
  }
  void Init(AIBehaviors&) override { Calls::Note(displayName + ".Init"); }
  void Uninit(AIBehaviors&) override { Calls::Note(displayName + ".Uninit"); }
  bool Evaluate(AIBehaviors&) override {
    Calls::Note(displayName + "?");
    return passes;
  }
  bool passes = false;
};

class MachineTest : public testing::Test {
 protected:
  // An action left over from one test would otherwise run in the next.
  MachineTest() { Calls::Reset(); }

  template <class T = NotedState>
  T& AddState(const std::string& name) {
    T& state = object.AddComponent<T>();
    state.name = name;
    fsm.states.emplace_back(&state);
    return state;
  }
  template <class T = NotedTrigger>
  T& AddTrigger(std::vector<engine::Ref<BaseTrigger>>& triggers, const std::string& name,
                BaseState* to = nullptr) {
    // The trigger sits on the same object as the states and the machine. Where it counts depends
    // on the list it is put in: the machine's, a state's or another trigger's.
    T& trigger = object.AddComponent<T>();
    trigger.displayName = name;
    trigger.transitionState = to;
    triggers.emplace_back(&trigger);
    return trigger;
  }
  std::string Current() const { return fsm.GetCurrentState() ? fsm.GetCurrentState()->name : ""; }
  void Change(const std::string& name) { fsm.ChangeActiveStateByName(name, nullptr); }

  struct Types {
    Types() {
      engine::Registry::Add<AIBehaviors>();
      engine::Registry::Add<NotedState>();
      engine::Registry::Add<NotedTrigger>();
    }
  };

  // Declared before world and fsm, since members are built in this order and the types have to be
  // registered before AddComponent makes one.
  Types types;
  engine::World world;
  engine::SceneObject& object = world.CreateObject("Goblin");
  AIBehaviors& fsm = object.AddComponent<AIBehaviors>();
};

}  // namespace battle
