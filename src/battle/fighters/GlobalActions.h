// Actions that may outlast the state that starts them: named effects and sounds, and marks that other states
// test. States run them by frame or by seconds.
#pragma once

#include "lockstep/objects/GameplayObject.h"
#include "lockstep/states/Effects.h"

namespace battle {

// Runs in the step that reaches `startFrame` or, in states timed by seconds, `startTime`.
struct TimedAction {
  int32_t startFrame = 0;
  float startTime = 0;
  bool IsDue(int32_t previous, int32_t current) const {
    return previous < startFrame && startFrame <= current;
  }
  bool IsDue(float previous, float current) const { return previous < startTime && startTime <= current; }
};

struct StartGlobalAction : TimedAction {
  enum class Lifecycle : int32_t { StopOnSwitchToNewState, Always };
  static void Describe(engine::TypeBuilder<StartGlobalAction>& type);

  std::string actionName;
  Lifecycle lifecycle = Lifecycle::StopOnSwitchToNewState;
  std::vector<BaseFX> baseFXs;
  std::vector<BaseAudioInfo> audioInfos;

  template <class Time>
  void Execute(GameplayObject& object, Time previous, Time current) const {
    if (IsDue(previous, current)) Start(object);
  }
  // Called when the state that started the action is left for another.
  void OnSwitchToNewState(GameplayObject& object) const;

 private:
  void Start(GameplayObject& object) const;
};

struct StopGlobalAction : TimedAction {
  static void Describe(engine::TypeBuilder<StopGlobalAction>& type);
  std::vector<std::string> actionNames;
  bool stopAll = false;

  template <class Time>
  void Execute(GameplayObject& object, Time previous, Time current) const {
    if (IsDue(previous, current)) Stop(object);
  }

 private:
  void Stop(GameplayObject& object) const;
};

// Adds or removes a mark, a name that states of the object can test.
struct GlobalMarkActionEx {
  enum class Action : int32_t { Add, Remove };
  static void Describe(engine::TypeBuilder<GlobalMarkActionEx>& type);
  GameplayObject::MarkScope markScope = GameplayObject::MarkScope::Character;
  Action action = Action::Add;
  std::string mark;
  void Execute(GameplayObject& object) const;
};

struct GlobalMarkAction : GlobalMarkActionEx, TimedAction {
  static void Describe(engine::TypeBuilder<GlobalMarkAction>& type);
  template <class Time>
  void Execute(GameplayObject& object, Time previous, Time current) const {
    if (IsDue(previous, current)) GlobalMarkActionEx::Execute(object);
  }
};

}  // namespace battle
