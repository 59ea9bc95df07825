/*
 * Checks how conditions of a stage make their handlers run the actions of the same group, on one
 * device and in agreement with others. Entered triggers, the stage's time or the end of the battle
 * fulfil a condition, and the next frame lets the handler notice it. If an action changes the
 * simulation, the firing first travels as a change and runs when Apply or OnChange brings it in;
 * otherwise the device acts alone. Reports from peers are checked before they count. Most tests
 * read the outcome from told, which collects tutorial events, or from a block that an action
 * switches off.
 */
#include "battle/stage/Types.h"
#include "battle/stage/events/EventTrigger.h"
#include "battle/stage/events/SceneActions.h"
#include "battle/stage/events/SceneConditions.h"
#include "core/DispatcherEx.h"
#include "core/MessengerEvents.h"
#include "tests/battle/RoomArena.h"

namespace battle {
namespace {

class SceneEvents : public RoomArena {
 protected:
  SceneEvents() { RegisterStageTypes(); }
  // Waits for a trigger with the number of its group; its actions tell the tutorial.
  EventHandlerHandlerEx& AddHandler(int32_t groups) {
    // Three groups give conditions at the indexes 0 to 2 that wait for the triggers 1 to 3, and
    // actions that tell "1" to "3". With 0 groups the handler starts empty, and tests add
    // conditions that keep the default group.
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
  // An action of that group switches it off.
  engine::SceneObject& AddBlock(EventHandlerHandlerEx& handler, int32_t group) {
    engine::SceneObject& block = world.CreateBlank("Block", &stage->GetTransform());
    // This action changes the simulation, so a handler that has it must agree on its firings with
    // the other devices. Tests add a block for that effect even when they never look at it.
    auto& open = handler.GetSceneObject().AddComponent<ClosePortalBlockAction>();
    open.group = group;
    open.portalBlocks = {&block};
    handler.actions.emplace_back(&open);
    return block;
  }
  static void Enter(int32_t trigger) {
    core::Messenger::Broadcast(MessengerEvents::ON_TRIGGER_ENTER, trigger);
  }
  std::vector<BattleObjectRef> triggers() const {
    std::vector<BattleObjectRef> found;
    for (auto* const one : stage->GetComponentsInChildren<EventTrigger>()) found.emplace_back(*one);
    return found;
  }
  std::string told;
  const core::Callback<std::string> listener_ = [this](std::string event) { told += event; };
};

TEST_F(SceneEvents, AConditionRunsTheActionsOfItsGroupSoManyTimes) {
  AddHandler(3).repeatTimes = 3;
  Open();
  core::Messenger::AddListener(MessengerEvents::TUTORIAL_EVENT, listener_);
  world.Frame(0.02);
  // Trigger 2 fires group 2, 9 belongs to no condition and uses up nothing, and the two passages
  // of 1 spend the remaining repeats. Trigger 3 comes too late, hence "211".
  for (const int32_t trigger : {2, 9, 1, 1, 3}) {
    Enter(trigger);
    world.Frame(0.02);
    world.Frame(0.02);
  }
  EXPECT_EQ(told, "211");
}

// Runs each test with and without a delay of the actions, since a delayed firing has one more
// stage in which it could get lost or happen twice.
class DelayedSceneEvents : public SceneEvents, public testing::WithParamInterface<float> {};
INSTANTIATE_TEST_SUITE_P(Delays, DelayedSceneEvents, testing::Values(0.0f, 0.1f));

TEST_P(DelayedSceneEvents, WhatChangesTheSimulationHappensOnceOnAllDevices) {
  auto& handler = AddHandler(1);
  handler.repeatTimes = 2;
  handler.actionDelay = GetParam();
  engine::SceneObject& block = AddBlock(handler, 1);
  Open();
  core::Messenger::AddListener(MessengerEvents::TUTORIAL_EVENT, listener_);
  world.Frame(0.02);
  // Another device was faster; what this one has seen itself is the same event.
  Enter(1);
  // The condition is given by its index in the handler, occasions counts the trigger passages, and
  // passes is the outcome of the draw by probability.
  const engine::Json passes = engine::Json::Object({{"condition", 0}, {"occasions", 1}, {"passes", true}});
  // A firing that is not due yet is made up.
  EXPECT_FALSE(EventHandlerHandlerEx::OnChange(ChangeID("0,2,"), passes, 1));
  // The second number of the id counts the firings of the handler, so 1 is the one that is due.
  EXPECT_TRUE(EventHandlerHandlerEx::OnChange(ChangeID("0,1,"), passes, 1));
  world.Frame(0.02);
  // Enough ticks for the delayed variant to act as well.
  Tick(3);
  EXPECT_FALSE(block.IsActiveSelf());
  EXPECT_EQ(told, "1");
  // Report and own passage together used one of the two repeats.
  EXPECT_EQ(handler.repeatTimes, 1);
}

TEST_F(SceneEvents, APassageWhileAnotherIsOnItsWayCountsToo) {
  auto& handler = AddHandler(1);
  // A value of 0 sets no limit, so this handler can fire more than once.
  handler.repeatTimes = 0;
  AddBlock(handler, 1);
  LockstepManager& loop = AddLoop();
  Open();
  core::Messenger::AddListener(MessengerEvents::TUTORIAL_EVENT, listener_);
  world.Frame(0.02);
  // Both passages happen before a change is applied. The second must be remembered while the
  // firing of the first is on its way.
  for (int32_t passage = 0; passage < 2; ++passage) {
    Enter(1);
    world.Frame(0.02);
  }
  for (int32_t firing = 0; firing < 2; ++firing) {
    loop.changes.SendAgain();
    // Plays the part of the network: what this device has sent comes back as a change from player
    // 1.
    loop.changes.Apply(loop.changes.TakeDue(1).Members(), 1);
    world.Frame(0.02);
  }
  // Two passages make two firings, and nothing is left to be sent.
  EXPECT_TRUE(loop.changes.TakeDue(5000).IsNull());
  EXPECT_EQ(told, "11");
}

TEST_F(SceneEvents, AFiringThatAnotherDeviceOvertakesHappensLater) {
  auto& handler = AddHandler(2);
  handler.repeatTimes = 0;
  AddBlock(handler, 1);
  auto& also = handler.GetSceneObject().AddComponent<TriggerCondition>();
  also.triggerID = 7;
  // The first condition now needs trigger 7 as well as its own trigger 1, so its firing rests on
  // two passages that must both survive the delay.
  handler.condtions[0]->subConditions = {&also};
  LockstepManager& loop = AddLoop();
  Open();
  core::Messenger::AddListener(MessengerEvents::TUTORIAL_EVENT, listener_);
  world.Frame(0.02);
  Enter(7);
  Enter(1);
  world.Frame(0.02);
  // The other device claims the first firing for condition 1, which is group 2, while this device
  // has just used the same number for group 1.
  const engine::Json other = engine::Json::Object({{"condition", 1}, {"occasions", 1}, {"passes", true}});
  loop.changes.Apply(engine::Json::Object({{"sceneEvent:0,1,", other.Write()}}).Members(), 2);
  // The overtaken firing has to go out again under a later number. Frames in which nothing is due
  // are passed over. The other device's "2" therefore comes first and the own "1" after it.
  for (int32_t frame = 0; frame < 3; ++frame) {
    world.Frame(0.02);
    loop.changes.SendAgain();
    const engine::Json due = loop.changes.TakeDue(1);
    if (!due.IsNull()) loop.changes.Apply(due.Members(), 1);
  }
  EXPECT_EQ(told, "21");
}

// Peers may report events that have not happened.
TEST_F(SceneEvents, AForgedReportChangesNothing) {
  auto& handler = AddHandler(1);
  handler.repeatTimes = 2;
  engine::SceneObject& block = AddBlock(handler, 1);
  // Becomes condition 1 of the handler and holds from second 10 up to, but not including, second
  // 11.
  auto& time = handler.GetSceneObject().AddComponent<StageTimeConditon>();
  time.group = 1;
  time.minTimeInclusive = F(10);
  time.maxTimeExclusive = F(11);
  handler.condtions.emplace_back(&time);
  Open();
  world.Frame(0.02);
  // Hands in a report as player 2 would send it, by default for the first firing.
  const auto report = [](int32_t condition, int32_t occasions, bool passes, const char* id = "0,1,") {
    return EventHandlerHandlerEx::OnChange(
        ChangeID(id),
        engine::Json::Object({{"condition", condition}, {"occasions", occasions}, {"passes", passes}}), 2);
  };
  // With a probability of 0 the actions always run.
  EXPECT_FALSE(report(0, 1, false));
  // The handler has the conditions 0 and 1 only, so neither 2 nor -1 names one.
  EXPECT_FALSE(report(2, 1, true));
  EXPECT_FALSE(report(-1, 1, true));
  // The stage's time is the same everywhere.
  EXPECT_FALSE(report(1, 0, true));
  EXPECT_TRUE(block.IsActiveSelf());
  // A report may arrive when the condition holds no longer.
  for (const int32_t seconds : {10, 12}) {
    // The time is set before the tick, so the tick at second 10 sees the condition hold and the
    // one at 12 sees it past.
    room->status.stageTime = F(seconds);
    LockstepManager::onTick(seconds);
  }
  // The same report as before is accepted now, because the condition has held in the meantime.
  EXPECT_TRUE(report(1, 0, true));
  EXPECT_FALSE(block.IsActiveSelf());
  // Only the accepted report used up a repeat; the refused ones cost nothing.
  EXPECT_EQ(handler.repeatTimes, 1);
}

TEST_F(SceneEvents, AForgedCountOfPassagesSilencesNoTrigger) {
  auto& handler = AddHandler(1);
  handler.repeatTimes = 0;
  AddBlock(handler, 1);
  Open();
  core::Messenger::AddListener(MessengerEvents::TUTORIAL_EVENT, listener_);
  world.Frame(0.02);
  // The report itself is accepted, as a passage seen by another device cannot be disproved here.
  // If its count were taken for passages already dealt with, no later passage of this device could
  // exceed it.
  const engine::Json forged =
      engine::Json::Object({{"condition", 0}, {"occasions", INT32_MAX}, {"passes", true}});
  EXPECT_TRUE(EventHandlerHandlerEx::OnChange(ChangeID("0,1,"), forged, 2));
  Enter(1);
  world.Frame(0.02);
  // One firing comes from the report and one from this device's own passage.
  EXPECT_EQ(told, "11");
}

TEST_F(SceneEvents, ARefusedReportIsSentAgain) {
  auto& handler = AddHandler(0);
  engine::SceneObject& block = AddBlock(handler, 0);
  auto& time = handler.GetSceneObject().AddComponent<StageTimeConditon>();
  time.minTimeInclusive = F(10);
  time.maxTimeExclusive = F(20);
  handler.condtions.emplace_back(&time);
  LockstepManager& loop = AddLoop();
  Open();
  // Seen by this device alone, as when a script sets the time outside of a tick.
  room->status.stageTime = F(10);
  world.Frame(0.02);
  // By the time the report arrives the condition no longer holds here, so it is refused like one
  // from a peer, though this device sent it.
  room->status.stageTime = F(9);
  const auto arrive = [&] {
    engine::Json due = loop.changes.TakeDue(1);
    loop.changes.SendAgain();
    // Keeps Apply from getting an empty change. A failed ASSERT leaves only the lambda; the test
    // goes on.
    ASSERT_TRUE(due.IsObject());
    loop.changes.Apply(due.Members(), battleValues.selfPlayerID);
  };
  arrive();
  EXPECT_TRUE(block.IsActiveSelf());
  // The condition holds again and now stays true until the report is back, so the second attempt
  // succeeds.
  room->status.stageTime = F(10);
  world.Frame(0.02);
  arrive();
  EXPECT_FALSE(block.IsActiveSelf());
}

// Scripts take what happens in a tick as happening on all clients.
TEST_F(SceneEvents, DelayedActionsOfOneDeviceAloneRunBetweenTicks) {
  // Without a block the handler changes nothing in the simulation and needs no agreement.
  AddHandler(1).actionDelay = 0.1f;
  LockstepManager& loop = AddLoop();
  Open();
  const core::Callback<std::string> listener = [&](std::string) {
    told += loop.IsInTick() ? "in" : "between";
  };
  core::Messenger::AddListener(MessengerEvents::TUTORIAL_EVENT, listener);
  world.Frame(0.02);
  Enter(1);
  world.Frame(0.02);
  // The delay runs out during these ticks. An action started by a tick itself would tell "in".
  for (int32_t tick = 0; tick < 4; ++tick) loop.ExecuteOneDefaultFrame();
  core::DispatcherEx::Drain();
  EXPECT_EQ(told, "between");
}

// No tick comes any more, but a way out may open.
TEST_F(SceneEvents, WhatHappensAfterTheMatchNeedsNoTick) {
  auto& handler = AddHandler(0);
  engine::SceneObject& block = AddBlock(handler, 0);
  auto& end = handler.GetSceneObject().AddComponent<BattleEndCondition>();
  end.battleResult = 1;
  handler.condtions.emplace_back(&end);
  AddLoop();
  Open();
  world.Frame(0.02);
  // The value matches battleResult, so the condition holds from here on.
  core::Messenger::Broadcast(MessengerEvents::ON_BATTLE_END, 1.0);
  world.Frame(0.02);
  // While the match runs, the firing still waits to be agreed on in a tick.
  EXPECT_TRUE(block.IsActiveSelf());
  // From now on the handler may act in a plain frame; waiting for a tick would leave the way shut
  // for good.
  room->Finish();
  world.Frame(0.02);
  EXPECT_FALSE(block.IsActiveSelf());
}

TEST_P(DelayedSceneEvents, WhatWaitedForATickHappensAfterTheMatch) {
  auto& handler = AddHandler(1);
  handler.actionDelay = GetParam();
  engine::SceneObject& block = AddBlock(handler, 1);
  LockstepManager& loop = AddLoop();
  Open();
  world.Frame(0.02);
  Enter(1);
  world.Frame(0.02);
  // With a delay the change is applied before the end, so the delayed action is what waits.
  // Without one the change itself is still waiting. Both must be carried out after the match.
  if (GetParam() > 0) loop.changes.Apply(loop.changes.TakeDue(1).Members(), 1);
  EXPECT_TRUE(block.IsActiveSelf());
  room->Finish();
  // Together 0.25 seconds, more than the longer delay of 0.1.
  for (int32_t frame = 0; frame < 5; ++frame) world.Frame(0.05);
  EXPECT_FALSE(block.IsActiveSelf());
}

// By simulated bodies: clients that catch up hear of it in the same tick as all others.
TEST_F(SceneEvents, ATriggerTellsInTheTickWhoComesAndGoes) {
  engine::AddTypes<engine::BoxCollider, engine::SphereCollider, engine::CapsuleCollider>();
  // The pointer argument is null and only carries the type of the shape. All triggers share the
  // centre (10, 0, 0), so the shapes alone decide who is inside.
  const auto add = [&](int32_t id, auto* type) -> auto& {
    engine::SceneObject& object = world.CreateBlank("Trigger", &stage->GetTransform());
    object.GetTransform().SetPosition({10, 0, 0});
    auto& shape = object.template AddComponent<std::remove_pointer_t<decltype(type)>>();
    object.template AddComponent<EventTrigger>().triggerID = id;
    return shape;
  };
  add(1, static_cast<engine::BoxCollider*>(nullptr)).size = {4, 2, 4};
  add(2, static_cast<engine::SphereCollider*>(nullptr)).radius = 2;
  auto& lying = add(3, static_cast<engine::CapsuleCollider*>(nullptr));
  lying.height = 8;
  lying.direction = engine::CapsuleCollider::Axis::X;
  Player& ann = AddPlayer("Ann", V(0, 0, 0), 1);
  // The wolf stands in all three triggers from the start and is never heard: such a fighter does
  // not set them off.
  AddFighter("Wolf", V(10, 0, 0), 2);
  Open();
  std::string heard;
  const core::Callback<int32_t> enter = [&](int32_t id) { heard += "+" + std::to_string(id); };
  const core::Callback<int32_t> leave = [&](int32_t id) { heard += "-" + std::to_string(id); };
  core::Messenger::AddListener(MessengerEvents::ON_TRIGGER_ENTER, enter);
  core::Messenger::AddListener(MessengerEvents::ON_TRIGGER_EXIT, leave);
  // Along x the capsule reaches from 6 to 14, box and sphere from 8 to 12, so 6.5 touches only
  // trigger 3 and 8.5 adds the others. At (8, 0, 1.9) the centre of the sphere is about 2.8 away
  // and the capsule is too thin, but the box reaches to 2 along z. A height of 5 leaves the box
  // too.
  const struct {
    LVector3 place;
    const char* heard;
  } steps[] = {{V(6.5, 0, 0), "+3"},
               {V(8.5, 0, 0), "+1+2"},
               {V(8, 0, 1.9), "-2-3"},
               {V(8, 5, 1.9), "-1"},
               {V(10, 0, 0), "+1+2+3"}};
  for (const auto& step : steps) {
    ann.transform3D()->position(step.place);
    // What is drawn trails behind, as it likes.
    ann.GetTransform().SetPosition({});
    for (BattleObjectRef object : triggers()) object.object->OnFixedUpdate();
    EXPECT_EQ(std::exchange(heard, ""), step.heard);
  }
  // Switching a trigger off forgets who is inside without a word of leaving. Ann has not moved,
  // yet she counts as coming in again.
  for (BattleObjectRef object : triggers()) {
    object.component->GetSceneObject().SetActive(false);
    object.component->GetSceneObject().SetActive(true);
    object.object->OnFixedUpdate();
  }
  EXPECT_EQ(heard, "+1+2+3");
}

TEST_F(SceneEvents, HandlersNeedNoNamesOfTheirOwn) {
  // Both handlers sit on objects of the same name and wait for the same trigger. One passage has
  // to open both blocks, so their firings must not be confused.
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
  // Breaks the tutorial action, which AddHandler puts before the block's action in the list. The
  // later action and the other handler must still run, and the error goes to the log.
  const core::Callback<std::string> failing = [](std::string) { throw std::runtime_error("script"); };
  core::Messenger::AddListener(MessengerEvents::TUTORIAL_EVENT, failing);
  engine::LogCapture log;
  world.Frame(0.02);
  Enter(1);
  world.Frame(0.02);
  for (const auto* const block : blocks) EXPECT_FALSE(block->IsActiveSelf());
  EXPECT_TRUE(log.Contains("script"));
  core::Messenger::RemoveListener(MessengerEvents::TUTORIAL_EVENT, failing);
}

TEST_F(SceneEvents, FogAndSkyOfActionsLastUntilTheirSceneEnds) {
  engine::RenderSettings look;
  const engine::ServiceStandIn<engine::RenderSettings> replace{look};
  const auto dusk = engine::Material::Make(nullptr);
  // The second round imitates a new scene that has set its own light before the objects of the old
  // one are destroyed.
  for (const bool nextSceneIsLoaded : {false, true}) {
    RenderSettingsAction* actions[2];
    for (auto*& action : actions) {
      action = &world.CreateObject("Dusk").AddComponent<RenderSettingsAction>();
      action->fog = true;
      // The densities differ so that the test can tell which action ran last.
      action->fogDensity = action == actions[0] ? 0.25f : 0.5f;
      action->skybox = dusk.get();
      action->Execute();
    }
    EXPECT_EQ(look.fogDensity, 0.5f);
    const engine::Color light{0, 0, 1, 1};
    if (nextSceneIsLoaded) look.ambientLight = light;
    // The first action goes while the second one's look is shown, so its end must not disturb what
    // is restored after both.
    for (auto* const action : actions) world.DestroyNow(action->GetSceneObject());
    const engine::RenderSettings original;
    EXPECT_FALSE(look.fog);
    EXPECT_EQ(look.fogDensity, original.fogDensity);
    EXPECT_FALSE(look.skybox);
    // Fog and sky go back to the defaults in both rounds, but a light that somebody else has set
    // since then is kept.
    EXPECT_EQ(look.ambientLight, nextSceneIsLoaded ? light : original.ambientLight);
  }
}

}  // namespace
}  // namespace battle
