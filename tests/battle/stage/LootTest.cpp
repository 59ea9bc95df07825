/*
 * Checks whom treasure boxes offer themselves to, when an interaction counts as completed and
 * which openings ask scripts for a reward. Tests place boxes and players, call Open and then let
 * ticks pass, after which a player's current interactive object shows the offer. The fixture fills
 * the static request slot of RewardManager with a recorder, so requests holds the box numbers in
 * the order they were asked for.
 */
#include "battle/stage/Types.h"
#include "battle/stage/loot/RewardManager.h"
#include "battle/stage/loot/TreasureBox.h"
#include "core/MessengerEvents.h"
#include "tests/battle/RoomArena.h"

namespace battle {
namespace {

using testing::ElementsAre;

class Loot : public RoomArena {
 protected:
  Loot() {
    RegisterStageTypes();
    // The slot is static and the lambda refers to this fixture, so the destructor has to empty it;
    // a later request would otherwise write to a destroyed vector.
    RewardManager::LuaRequestTreasureBoxReward = [this](int32_t, int32_t id, int32_t) {
      requests.push_back(id);
    };
  }
  ~Loot() override {
    RewardManager::LuaRequestTreasureBoxReward = {};
    RewardManager::Clear();
  }
  // Its opening takes so many ticks.
  TreasureBox& AddBox(const std::string& name, const LVector3& position, int32_t ticks) {
    auto& box = AddPlace<TreasureBox>(name, position);
    engine::SceneObject& object = box.GetSceneObject();
    auto& machine = object.AddComponent<AIBehaviors>();
    object.AddComponent<ArenaClips>();
    machine.animationCallbackComponent = &object.AddComponent<ArenaReceiver>();
    auto& animation = object.AddComponent<AIAnimationState>();
    animation.name = "Once";
    // With 4 ticks the clip lasts 4 * kTick, so a test that waits 8 ticks sees the opening end
    // with time to spare.
    animation.length = kTick * ticks;
    auto& idle = object.AddComponent<TreasureBoxIdleState>();
    auto& open = object.AddComponent<TreasureBoxOpenState>();
    idle.name = "Idle";
    open.name = "Open";
    // Both states share the one clip; only their names and types tell them apart.
    idle.animationStates = open.animationStates = {&animation};
    machine.states = {&idle, &open};
    machine.initialState = &idle;
    return box;
  }
  std::vector<int32_t> requests;
};

TEST_F(Loot, ABoxServesWhoStandsBeforeIt) {
  auto& box = AddPlace<TreasureBox>("Box", V(0, 0, 0));
  box.activeRadius = 2;
  box.activeAngle = 60;
  Player& ann = AddPlayer("Ann", V(0, 0, 2), 1);
  Player& ben = AddPlayer("Ben", V(0, 0, -1), 1);
  Open();
  // The radius includes its edge: 2 is offered, 2.1 is not. The angle counts to each side of the
  // front: (1, 0, 1) lies 45 degrees off and is served, which a total of 60 would refuse, while
  // (1.5, 0, 0.5) is near enough but about 72 degrees off. Ben stands right behind the box.
  const struct {
    LVector3 place;
    bool offered;
  } cases[] = {{V(0, 0, 2), true}, {V(0, 0, 2.1), false}, {V(1, 0, 1), true}, {V(1.5, 0, 0.5), false}};
  for (const auto& test : cases) {
    ann.transform3D()->position(test.place);
    Tick();
    EXPECT_EQ(static_cast<bool>(ann.GetCurrentInteractiveObject()), test.offered) << test.place.ToString();
  }
  EXPECT_FALSE(ben.GetCurrentInteractiveObject());
}

TEST_F(Loot, OnlyItsOpenerAsksForWhatWasInABox) {
  TreasureBox& own = AddBox("Own", V(0, 0, 0), 4);
  own.treBoxInfo.treasureBoxID = 7;
  TreasureBox& other = AddBox("Other", V(50, 0, 0), 4);
  Player& ann = AddPlayer("Ann", V(0, 0, 1), 1);
  Player& ben = AddPlayer("Ben", V(50, 0, 1), 1);
  // Makes Ann the player of this device, so only her opening may lead to a request from here.
  battleValues.selfPlayerID = ann.playerID();
  Open();
  Tick();
  // Counts 1 for each opening that ends and 10 for the late visitor. Ben's callback runs at once
  // and gives 10; the two openings add 2 during the ticks, which makes 12.
  int32_t completed = 0;
  own.Interact(ann, [&] { ++completed; });
  other.Interact(ben, [&] { ++completed; });
  // Who comes too late doesn't wait.
  own.Interact(ben, [&] { completed += 10; });
  EXPECT_EQ(completed, 10);
  EXPECT_FALSE(ann.GetCurrentInteractiveObject());
  Tick(8);
  EXPECT_EQ(completed, 12);
  // Ben's box opened as well, but his own device has to ask for that reward.
  EXPECT_THAT(requests, ElementsAre(7));
}

TEST_F(Loot, ABoxThatIsHiddenLetsEverybodyGo) {
  TreasureBox& box = AddBox("Box", V(0, 0, 0), 4);
  Player& ann = AddPlayer("Ann", V(0, 0, 1), 1);
  Player& ben = AddPlayer("Ben", V(0, 0, 2), 1);
  battleValues.selfPlayerID = ann.playerID();
  std::vector<bool> tips;
  const core::Callback<engine::SceneObject*, bool, std::string> tell =
      [&](engine::SceneObject*, bool shown, std::string) { tips.push_back(shown); };
  core::Messenger::AddListener(MessengerEvents::ON_SHOW_TIP_TEXT, tell);
  Open();
  Tick();
  box.GetSceneObject().SetActive(false);
  EXPECT_FALSE(ann.GetCurrentInteractiveObject());
  box.GetSceneObject().SetActive(true);
  Tick();
  box.ShowAgain();
  // Who leaves the battle sees no tip any more.
  room->RemoveCharacter(ann);
  Tick();
  box.ShowAgain();
  // In order: Ann is offered the box, it is hidden, it is offered again, ShowAgain repeats the
  // tip, and her removal takes it away. The last ShowAgain adds nothing.
  EXPECT_THAT(tips, ElementsAre(true, false, true, true, false));
  bool completed = false;
  box.Interact(ben, [&] { completed = true; });
  // Hidden in the middle of its opening, the box completes the interaction without another tick;
  // Ben would otherwise wait for an animation that no longer plays.
  box.GetSceneObject().SetActive(false);
  EXPECT_TRUE(completed);
}

TEST_F(Loot, ARequestThatNobodyTookCanBeRepeated) {
  // Empties the slot and keeps the recorder for later, so the first request finds nobody to take
  // it.
  const auto request = std::exchange(RewardManager::LuaRequestTreasureBoxReward, {});
  engine::SceneObject& box = world.CreateObject("Box");
  RewardManager::RequestTreasureBoxReward(box, 1, 0);
  RewardManager::LuaRequestTreasureBoxReward = request;
  RewardManager::RequestTreasureBoxReward(box, 2, 0);
  RewardManager::RequestTreasureBoxReward(box, 3, 0);
  // Request 1 was lost and must not block the box. Request 2 is taken, and 3 is held back because
  // the box already has one on its way.
  EXPECT_THAT(requests, ElementsAre(2));
  RewardManager::Forget(box);
}

}  // namespace
}  // namespace battle
