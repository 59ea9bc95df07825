// Events of a scene. An event fires once a condition holds: its group's actions run. Each device evaluates
// the conditions in every frame; actions that change the simulation run in the same tick on all clients.
#pragma once

#include <optional>

#include "core/ReadByTicks.h"
#include "engine/Component.h"
#include "engine/JsonValue.h"
#include "lockstep/loop/Changes.h"

namespace battle {

class BaseCondition : public engine::Component, public core::ReadByTicks {
 public:
  static void Describe(engine::TypeBuilder<BaseCondition>& type);

  // How many occasions, such as entries into a trigger, a sub-condition marks as used when the event fires.
  struct Use {
    engine::Ref<BaseCondition> condition;
    int32_t occasions;
  };

  int32_t group = 0;
  std::vector<engine::Ref<BaseCondition>> subConditions;  // if there are any, one of them must hold, too

  void HandleInit();
  // Whether the condition holds. Adds to `uses` the `Take` calls due on sub-conditions once the event fires.
  bool HandleEvaluate(std::vector<Use>& uses);
  // For conditions that hold once per occasion, such as a fighter entering a trigger. `CountOccasions`
  // returns how many there were; `Take` marks that many as used, so that they don't fire the event again.
  virtual int32_t CountOccasions() const { return 0; }
  virtual void Take(int32_t /*occasions*/) {}
  // True if a sub-condition holds or there is none.
  bool HasSubCondition(std::vector<Use>& uses);
  // Called after the actions have run, also when another device reported the condition first.
  void HandleFired();
  // Whether a report that the condition holds can be true, the same on all clients. Call it after each tick:
  // from the first true on it stays true, as reports may arrive late.
  bool CanHaveHeld();

 protected:
  BaseCondition() = default;
  virtual void Init() {}
  virtual bool Evaluate() = 0;
  // Whether `Evaluate` reads nothing but simulated state. Reports of other conditions can't be checked.
  virtual bool IsSimulated() const { return false; }
  virtual void OnFired() {}

 private:
  bool CanHold();
  bool canHaveHeld_ = false;
};

class BaseAction : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<BaseAction>& type);

  int32_t group = 0;
  virtual void Execute() = 0;
  // Whether `Execute` changes the simulation.
  virtual bool IsSimulated() const { return false; }

 protected:
  BaseAction() = default;
};

class EventHandlerHandler : public engine::Component, public core::ReadByTicks {
 public:
  static void Describe(engine::TypeBuilder<EventHandlerHandler>& type);

  bool isEnabled = true;
  std::string name;
  std::vector<engine::Ref<BaseCondition>> condtions;
  std::vector<engine::Ref<BaseAction>> actions;

  void InitEventHandler();
  // Returns whether a condition held.
  virtual bool HandleUpdate() { return false; }

 protected:
  EventHandlerHandler() = default;
};

// One event of a scene: conditions, and the actions that follow, perhaps several times or by chance.
class EventHandlerHandlerEx final : public EventHandlerHandler {
 public:
  static void Describe(engine::TypeBuilder<EventHandlerHandlerEx>& type);
  static constexpr const char* kChange = "sceneEvent";

  int32_t repeatTimes = 1;  // firings left; 0 for no limit
  float probability = 0;    // chance that the actions run, from 0 to 1; 0 for always
  float actionDelay = 0;    // seconds

  void OnCreated() override;
  bool HandleUpdate() override;
  // Called in the same tick on all clients when a device has reported that a condition holds.
  static bool OnChange(ChangeID id, const engine::Json& values, int32_t sender);

 private:
  static EventHandlerHandlerEx* GetNumber(int32_t number);
  bool IsSimulated() const;
  bool NeedsTick() const;
  struct Firing {
    size_t condition;
    int32_t occasions;
    bool passes;
  };
  void OnTick(int32_t frameID);
  void Fire(size_t condition);
  bool CanFire(const Firing& firing) const;
  void GoOnWithoutTicks();
  void Apply(const Firing& firing);
  void ExecuteLater(size_t condition);
  void ExecuteDelayed();
  void ExecuteActions(size_t condition);

  bool isFinished_ = false;
  std::optional<Firing> waiting_;         // sent, but not yet applied in a tick
  std::vector<BaseCondition::Use> uses_;  // `Take` calls for the sub-conditions once `waiting_` is applied
  std::vector<size_t> delayed_;           // conditions whose actions wait for `actionDelay`
  int32_t firingCount_ = 0;
};

// Lists a scene's events and evaluates them in each frame.
class EventHandlerManager final : public engine::Component, public core::ReadByTicks {
 public:
  static void Describe(engine::TypeBuilder<EventHandlerManager>& type);
  std::vector<engine::Ref<EventHandlerHandler>> eventHandlers;

  void OnCreated() override;

 private:
  void Update();
};

}  // namespace battle
