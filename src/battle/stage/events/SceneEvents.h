// Events that a scene brings along: once a condition holds, the actions of its group run. Each device looks
// by itself, every frame; what changes the simulation then happens in one tick on all of them.
#pragma once

#include <optional>

#include "engine/Component.h"
#include "engine/JsonValue.h"
#include "lockstep/loop/Changes.h"

namespace battle {

class BaseCondition : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<BaseCondition>& type);

  int32_t group = 0;
  std::vector<engine::Ref<BaseCondition>> subConditions;  // one of them must hold too

  void HandleInit();
  bool HandleEvaluate();
  // For conditions that hold once for each occasion, such as a passage: how many there were, and up to which
  // of them all have had their firing.
  virtual int32_t CountOccasions() const { return 0; }
  virtual void Take(int32_t /*occasions*/) {}
  // A sub-condition's occasion is taken as soon as it holds.
  bool HasSubCondition();
  // After the actions; also where another device has seen it first.
  void HandleFired();

 protected:
  BaseCondition() = default;
  virtual void Init() {}
  virtual bool Evaluate() = 0;
  virtual void OnFired() {}
};

class BaseAction : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<BaseAction>& type);

  int32_t group = 0;
  virtual void Execute() = 0;
  // Whether the simulation changes.
  virtual bool IsSimulated() const { return false; }

 protected:
  BaseAction() = default;
};

class EventHandlerHandler : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<EventHandlerHandler>& type);

  bool isEnabled = true;
  std::string name;
  std::vector<engine::Ref<BaseCondition>> condtions;
  std::vector<engine::Ref<BaseAction>> actions;

  virtual void InitEventHandler();
  // Whether a condition fired.
  virtual bool HandleUpdate() { return false; }

 protected:
  EventHandlerHandler() = default;
};

class EventHandlerHandlerEx final : public EventHandlerHandler {
 public:
  static void Describe(engine::TypeBuilder<EventHandlerHandlerEx>& type);
  static constexpr const char* kChange = "sceneEvent";

  int32_t repeatTimes = 1;  // left; 0 for no limit
  float probability = 0;    // 0 for always
  float actionDelay = 0;    // seconds

  void InitEventHandler() override;
  bool HandleUpdate() override;
  // A device has seen a condition hold.
  static bool OnChange(ChangeID id, const engine::Json& values, int32_t sender);

 private:
  bool IsSimulated() const;
  bool NeedsTick() const;
  struct Firing {
    size_t condition;
    int32_t occasions;
    bool passes;
  };
  void Fire(size_t condition);
  void GoOnWithoutTicks();
  void Apply(const Firing& firing);
  engine::Routine ExecuteLater(size_t condition);
  void ExecuteDelayed();
  void ExecuteActions(size_t condition);

  bool isFinished_ = false;
  std::optional<Firing> waiting_;  // for the tick that fires it
  std::vector<size_t> delayed_;    // conditions, for the tick of their actions
  int32_t firings_ = 0;
};

class EventHandlerManager final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<EventHandlerManager>& type);
  std::vector<engine::Ref<EventHandlerHandler>> eventHandlers;

  void OnStarted() override;
  void OnFrame() override;
};

}  // namespace battle
