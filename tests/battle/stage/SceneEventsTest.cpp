#include "battle/stage/Types.h"
#include "battle/stage/events/SceneActions.h"
#include "battle/stage/events/SceneConditions.h"
#include "tests/battle/RoomArena.h"

namespace battle {
namespace {

class SceneEvents : public RoomArena {
 protected:
  SceneEvents() { RegisterStageTypes(); }
  // Waits for a trigger with the number of its group; its actions tell the tutorial.
  EventHandlerHandlerEx& AddHandler(int32_t groups) {
    engine::SceneObject& object = world.CreateBlank("Events", &stage->GetTransform());
    auto& handler = object.AddComponent<EventHandlerHandlerEx>();
    for (int32_t group = 1; group <= groups; ++group) {
      auto& condition = object.AddComponent<TriggerCondition>();
      auto& action = object.AddComponent<TutorialEventAction>();
      condition.group = action.group = condition.triggerID = group;
      action.eventID = std::to_string(group);
      handler.condtions.emplace_back(&condition);
      handler.actions.emplace_back(&action);
    }
    auto& manager = object.AddComponent<EventHandlerManager>();
    manager.eventHandlers = {&handler};
    return handler;
  }
  static void Enter(int32_t trigger) { core::Messenger::Broadcast("OnTriggerEnter", trigger); }
  std::string told;
  const core::Callback<std::string> listener_ = [this](std::string event) { told += event; };
};

TEST_F(SceneEvents, AConditionRunsTheActionsOfItsGroupSoManyTimes) {
  AddHandler(3).repeatTimes = 3;
  Open();
  core::Messenger::AddListener("TutorialEvent", listener_);
  world.Frame(0.02);
  for (const int32_t trigger : {2, 9, 1, 1, 3}) {
    Enter(trigger);
    world.Frame(0.02);
    world.Frame(0.02);
  }
  EXPECT_EQ(told, "211");
}

TEST_F(SceneEvents, WhatChangesTheSimulationHappensOnceOnAllDevices) {
  auto& handler = AddHandler(1);
  handler.repeatTimes = 2;
  engine::SceneObject& block = world.CreateBlank("Block", &stage->GetTransform());
  auto& open = handler.GetSceneObject().AddComponent<ClosePortalBlockAction>();
  open.group = 1;
  open.portalBlocks = {&block};
  handler.actions.emplace_back(&open);
  Open();
  core::Messenger::AddListener("TutorialEvent", listener_);
  world.Frame(0.02);
  // Another device was faster; what this one has seen itself is the same event.
  Enter(1);
  EventHandlerHandlerEx::OnChange(engine::Json::Object({{"handler", 0}, {"condition", 0}, {"passes", true}}));
  EXPECT_FALSE(block.IsActiveSelf());
  world.Frame(0.02);
  EXPECT_EQ(told, "1");
  EXPECT_EQ(handler.repeatTimes, 1);
}

TEST_F(SceneEvents, HandlersNeedNoNamesOfTheirOwn) {
  engine::SceneObject* blocks[2];
  for (auto*& block : blocks) {
    auto& handler = AddHandler(1);
    block = &world.CreateBlank("Block", &stage->GetTransform());
    auto& open = handler.GetSceneObject().AddComponent<ClosePortalBlockAction>();
    open.group = 1;
    open.portalBlocks = {block};
    // One that fails on this device keeps none of the others from acting.
    handler.actions.emplace_back(&open);
  }
  Open();
  const core::Callback<std::string> failing = [](std::string) { throw std::runtime_error("script"); };
  core::Messenger::AddListener("TutorialEvent", failing);
  engine::LogCapture log;
  world.Frame(0.02);
  Enter(1);
  world.Frame(0.02);
  for (const auto* const block : blocks) EXPECT_FALSE(block->IsActiveSelf());
  EXPECT_TRUE(log.Contains("script"));
  core::Messenger::RemoveListener("TutorialEvent", failing);
}

}  // namespace
}  // namespace battle
