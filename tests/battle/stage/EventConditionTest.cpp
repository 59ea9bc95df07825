/*
 * Checks which events reach the two kinds of listeners: a stage node, RbcListenEvent, and a
 * trigger of a state, EventReceivedTrigger. IsHeard builds both on a new object, puts it into the
 * world, sends the event and compares their answers. The tests vary what surrounds the event: a
 * match alone or with others, who is hurt, and how far the loop has come.
 */
#include "battle/combat/triggers/StateTriggers.h"
#include "battle/stage/Types.h"
#include "battle/stage/conditions/StageConditions.h"
#include "core/MessengerEvents.h"
#include "tests/battle/RoomArena.h"

namespace battle {
namespace {

class EventConditions : public RoomArena {
 protected:
  EventConditions() { RegisterStageTypes(); }
  // Whether a stage node and a state's trigger hear the event. They must agree.
  bool IsHeard(const char* event, const std::function<void()>& send) {
    // A new object for each call, so nothing heard earlier can count. The names are set before
    // Place and the event is sent after it, since a listener can't catch what was sent before it
    // was there.
    engine::SceneObject& object = world.CreateBlank(event);
    auto& condition = object.AddComponent<RbcListenEvent>();
    condition.eventID = event;
    auto& trigger = object.AddComponent<EventReceivedTrigger>();
    trigger.eventName = event;
    world.Place(object);
    send();
    const bool isHeard = condition.Evaluate();
    // The trigger is evaluated for the first player, so a test must add one before it calls this.
    EXPECT_EQ(trigger.Evaluate(*players.front()->fsm()), isHeard) << event;
    return isHeard;
  }
  bool IsHeard(const core::Message<>& event) {
    return IsHeard(event.name.data(), [&] { core::Messenger::Broadcast(event); });
  }
};

}  // namespace

TEST_F(EventConditions, CountWhatIsSaidOfOnePlayerOnlyInAMatchAlone) {
  AddPlayer("Ann", V(0, 0, 0), 1);
  LockstepManager& loop = AddLoop();
  Open();
  for (const bool isOnline : {true, false}) {
    // Online, the three events are ignored with a warning; alone, they are heard without one. An
    // event that isn't about one player, such as OnMeadowWon, is heard in both cases.
    loop.isLocalPlaying = !isOnline;
    for (const auto& event :
         {MessengerEvents::ON_ENTER_SCENE, MessengerEvents::ON_SELF_CANNOT_WEAPONBOX_STORE,
          MessengerEvents::ON_SELF_CANNOT_BUY_WEAPON}) {
      // One capture per event, so a warning about the last event can't satisfy the check for this
      // one.
      const engine::LogCapture log;
      EXPECT_EQ(IsHeard(event), !isOnline) << event.name;
      EXPECT_EQ(log.Contains("doesn't count in a match with others"), isOnline) << event.name;
    }
    EXPECT_TRUE(IsHeard(core::Message<>{"OnMeadowWon"}));
  }
}

TEST_F(EventConditions, HearOfEveryHurtPerson) {
  AddPlayer("Ann", V(0, 0, 0), 1);
  Player& bot = AddPlayer("Bot", V(1, 0, 0), 1);
  bot.playerData.isRobot = true;
  AddFighter("Wolf", V(2, 0, 0), 2);
  Open();
  for (const auto& fighter : fighters) {
    // Three fighters lose a point each: Ann, a player marked as a robot, and a wolf that is no
    // player. Only Ann counts as a person.
    const bool isPerson = fighter == players.front();
    EXPECT_EQ(
        IsHeard("OnSelfPlayerDamaged", [&] { fighter->ChangeHP(-1, nullptr, ChangeStatus::None, {}, true); }),
        isPerson)
        << fighter->GetSceneObject().GetName();
  }
}

// A client that returns to its match starts the stage again.
TEST_F(EventConditions, HearTheStageStartOnlyBeforeTheFirstTick) {
  AddPlayer("Ann", V(0, 0, 0), 1);
  LockstepManager& loop = AddLoop();
  Open();
  EXPECT_TRUE(IsHeard(MessengerEvents::ON_STAGE_START));
  // Returning to the match makes no exception: from frame 1 on, the start is no longer heard.
  battleValues.reConnectRoom = true;
  loop.frameID = 1;
  EXPECT_FALSE(IsHeard(MessengerEvents::ON_STAGE_START));
}

TEST_F(EventConditions, WarnOfEventsOutsideOfTicks) {
  AddPlayer("Ann", V(0, 0, 0), 1);
  LockstepManager& loop = AddLoop();
  Open();
  // The match is running, but the test sends the event itself and not from within a tick. It is
  // still heard, and both listeners must warn under their own names.
  loop.frameID = 1;
  const engine::LogCapture log;
  EXPECT_TRUE(IsHeard(core::Message<>{"OnGateTouched"}));
  for (const char* const listener : {"RbcListenEvent", "EventReceivedTrigger"})
    EXPECT_TRUE(log.Contains(std::string(listener) + ".OnGateTouched changes a running match")) << listener;
}

}  // namespace battle
