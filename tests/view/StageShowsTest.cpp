// Stages with parts on and below the objects of cameras and cutscenes. Each device shows these at another
// moment, so the match must go on as if they were never shown.
#include "battle/room/RoomPlayerPlacer.h"
#include "battle/stage/Gate.h"
#include "battle/stage/TransferPlatform.h"
#include "battle/stage/behaviors/ShowNodes.h"
#include "battle/stage/behaviors/StageNodes.h"
#include "battle/stage/conditions/StageConditions.h"
#include "battle/stage/events/SceneActions.h"
#include "battle/stage/events/SceneConditions.h"
#include "battle/stage/shop/WeaponStore.h"
#include "collision/ColliderLookup.h"
#include "core/MessengerEvents.h"
#include "engine/scene/SceneTypes.h"
#include "engine/scene/animation/CutscenePlayer.h"
#include "tests/battle/stage/StageArena.h"
#include "view/Types.h"
#include "view/camera/RoomCamera.h"
#include "view/camera/RoomWinCamera.h"
#include "view/scene/SkyBoxSetting.h"

namespace battle {
namespace {

// Counts its simulation steps.
class Chest final : public StageMachine {
 public:
  static void Describe(engine::TypeBuilder<Chest>& type) { type.Name("Test.Chest").Base<StageMachine>(); }
  void OnFixedUpdate() override { ++steps; }
  int32_t steps = 0;
};

// Counts how often it is shown.
class Chime final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<Chime>& type) { type.Name("Test.Chime").Base<Component>(); }
  void OnEnabled() override { ++rings; }
  int32_t rings = 0;
};

// The values index kNames in NameOf, so both lists must keep the same order.
enum class Kind { Entrance, Victory, Cutscene };

class StageShows : public Stages {
 protected:
  StageShows() {
    engine::RegisterSceneTypes();
    RegisterViewTypes();
    engine::AddTypes<Chest, Chime, engine::CutscenePlayer>();
    // Nodes and event actions with a locID end up here. Their names are appended, so acted tells
    // which of them have acted, how often and in which order.
    script_slots::LuaFunctionHelper::OpenTaskAimUI = [this](std::string name, float) { acted += name; };
  }
  engine::SceneObject& AddShow(Kind kind, engine::SceneObject& below) {
    engine::SceneObject& show = world.CreateBlank("Show", &below.GetTransform());
    if (kind == Kind::Entrance) show.AddComponent<RoomCamera>();
    if (kind == Kind::Victory) show.AddComponent<RoomWinCamera>();
    if (kind == Kind::Cutscene) show.AddComponent<engine::CutscenePlayer>();
    return show;
  }
  // A node that appends `name` to `acted` as soon as it can act.
  RoomBehavior& AddNode(engine::SceneObject& on, const std::string& name) {
    // The condition keeps its default values, with which the node acts within the next Tick of
    // these tests.
    on.AddComponent<RbcBossValue>();
    auto& node = on.AddComponent<RoomShowTaskAimBehavoir>();
    node.locID = name;
    return node;
  }
  engine::SceneObject& AddBelow(engine::SceneObject& parent, const char* name) {
    engine::SceneObject& object = world.CreateBlank(name, &parent.GetTransform());
    object.AddComponent<VTTransform>();
    return object;
  }
  std::string acted;
};

// Runs a test for six cases: three kinds, each saved active and saved inactive. Both forms must
// lead to the same match, so the state in which a show was saved may not decide what the players
// get.
class EachShow : public StageShows, public testing::WithParamInterface<std::tuple<Kind, bool>> {
 protected:
  EachShow() : show(AddShow(std::get<Kind>(GetParam()), *stage)) {
    if (std::get<Kind>(GetParam()) == Kind::Cutscene) show.SetName("CutsceneRoot");
    show.SetActive(std::get<bool>(GetParam()));
  }
  engine::SceneObject& show;
};

std::string NameOf(const testing::TestParamInfo<std::tuple<Kind, bool>>& info) {
  constexpr const char* kNames[] = {"Entrance", "Victory", "Cutscene"};
  const auto [kind, isActive] = info.param;
  return std::string(kNames[static_cast<size_t>(kind)]) + (isActive ? "" : "SavedInactive");
}

const auto eachKind =
    testing::Combine(testing::Values(Kind::Entrance, Kind::Victory, Kind::Cutscene), testing::Bool());
INSTANTIATE_TEST_SUITE_P(StageShows, EachShow, eachKind, NameOf);

}  // namespace

TEST_P(EachShow, NodesAndPlacesCountWhileNothingIsShown) {
  // Four nodes: on the show, below it, a disabled one and one on a hidden object. The show's own
  // state must not stop the first two, while the last two stay out for reasons of their own.
  AddNode(show, "on ");
  engine::SceneObject& below = AddBelow(show, "Below");
  AddNode(below, "below ");
  AddNode(AddBelow(show, "Off"), "disabled ").SetEnabled(false);
  engine::SceneObject& hidden = AddBelow(show, "Hidden");
  hidden.SetActive(false);
  AddNode(hidden, "hidden ");
  // A wave and a transfer, each with its place below the node.
  AddBelow(below, "Wolves").AddComponent<RoomCommandHandler>();
  below.AddComponent<RoomCommandBehavoir>();
  engine::SceneObject& lift = AddBelow(below, "Lift");
  lift.GetTransform().SetPosition({7, 0, 0});
  lift.AddComponent<TransferPlatform>();
  below.AddComponent<RoomTransferBehaviour>();
  engine::SceneObject& birthplace = AddBelow(show, "Birthplace");
  // Ann starts at 0, the birthplace is at 3 and the lift at 7, so her position tells which part
  // moved her last.
  birthplace.GetTransform().SetPosition({3, 0, 0});
  birthplace.AddComponent<RoomPlayerPlacer>();
  const Player& ann = AddPlayer("Ann", V(0, 0, 0), 1);
  Open([&] { EXPECT_EQ(At(ann), V(3, 0, 0)); });
  // Opening the stage hides the show even if it was saved active, yet its nodes act in the ticks
  // that follow.
  EXPECT_FALSE(show.IsActiveSelf());
  Tick(2);
  EXPECT_EQ(acted, "on below ");
  EXPECT_THAT(requests, testing::ElementsAre("Wolves"));
  EXPECT_EQ(At(ann), V(7, 0, 0));
}

TEST_P(EachShow, WhatPlayersTouchTakesNoPartEvenWhileItIsShown) {
  // Puts the same set of things on an object, once outside and once inside the show. The outer set
  // is the control: it must be found, so that a missing inner one can be put down to the show.
  const auto fill = [&](engine::SceneObject& on) {
    engine::SceneObject& object = AddBelow(on, "Thing");
    object.AddComponent<Chest>();
    object.AddComponent<CaptureCenter>();
    object.AddComponent<CloakGrass>();
    object.AddComponent<WeaponStoreNPC>();
    object.AddComponent<VTColliderProxy>().allColliderInfos = {Lockstep::Collision::SphereInfo(LFloat::one)};
    return engine::Ref(&object);
  };
  const auto outside = fill(*stage);
  const auto inside = fill(show);
  engine::SceneObject& gates = AddBelow(*stage, "Gates");
  world.CreateObject("Stores").AddComponent<WeaponStoreNPCManager>();
  // It is shown during the opening and again after it, since things could join the match at either
  // moment.
  Open([&] { show.SetActive(true); });
  show.SetActive(true);
  Room::EnableObjects({&gates}, true);
  Tick(3);
  // Without this check the zero steps below could come from a thing that is merely hidden.
  ASSERT_TRUE(inside->IsActiveInHierarchy());
  EXPECT_EQ(outside->GetComponent<Chest>()->steps, 3);
  EXPECT_EQ(inside->GetComponent<Chest>()->steps, 0);
  EXPECT_EQ(room->GetCaptureCenter(), outside->GetComponent<CaptureCenter>());
  EXPECT_THAT(room->GetGrasses(), testing::ElementsAre(outside->GetComponent<CloakGrass>()));
  EXPECT_EQ(WeaponStoreNPCManager::GetWeaponStoreNPC(0), outside->GetComponent<WeaponStoreNPC>());
  const auto isSimulated = [](const engine::Ref<engine::SceneObject>& object) {
    const auto* const collider = object->GetComponent<VTColliderProxy>();
    // The very same collider must come back, so an ID that leads to another one doesn't count as
    // simulated.
    return collision::VTPhysicsManager::New().collisionSystem.GetCollider(collider->ID()) == collider;
  };
  EXPECT_TRUE(isSimulated(outside));
  EXPECT_FALSE(isSimulated(inside));
  // Even a switch that names the show itself must not add the collider.
  Room::EnableObjects({&show}, true);
  EXPECT_FALSE(isSimulated(inside));
}

TEST_P(EachShow, SceneEventsHappenOnceForEachOccasionWhetherItIsShownOrNot) {
  engine::SceneObject& events = AddBelow(show, "Events");
  auto& handler = events.AddComponent<EventHandlerHandlerEx>();
  handler.repeatTimes = 2;
  handler.condtions = {engine::Ref<BaseCondition>(&events.AddComponent<TriggerCondition>())};
  handler.actions = {engine::Ref<BaseAction>(&events.AddComponent<ShowTaskAimAction>()),
                     engine::Ref<BaseAction>(&events.AddComponent<EnableObjectAction>())};
  events.GetComponent<ShowTaskAimAction>()->locID = "event ";
  events.AddComponent<EventHandlerManager>().eventHandlers = {engine::Ref<EventHandlerHandler>(&handler)};
  Open();
  // Another device was faster.
  const engine::Json passes = engine::Json::Object({{"condition", 0}, {"occasions", 0}, {"passes", true}});
  // The report counts as the first occasion although the show is hidden, and the actions run at
  // once, before a frame passes.
  EXPECT_TRUE(EventHandlerHandlerEx::OnChange(ChangeID("0,1,"), passes, 1));
  EXPECT_EQ(acted, "event ");
  for (const bool isShown : {false, true}) {
    show.SetActive(isShown);
    world.Frame(0.02);
    // The first round, with the show hidden, uses up the second occasion. In the second round it
    // is shown, but repeatTimes allows just two, so the text stays "event event ".
    core::Messenger::Broadcast(MessengerEvents::ON_TRIGGER_ENTER, 0);
    world.Frame(0.02);
    EXPECT_EQ(acted, "event event ") << isShown;
  }
}

TEST_P(EachShow, NothingSavedInactiveIsShownBeforeItPlays) {
  engine::SceneObject& actor = AddBelow(*stage, "Actor");
  // The actor lies outside the show and is tied to it by the cutscene alone. The cameras get a
  // player here as well; the cutscene already has one.
  show.GetOrAddComponent<engine::CutscenePlayer>().actors = {engine::Ref<engine::SceneObject>(&actor)};
  actor.SetActive(false);
  show.SetActive(false);
  const auto& below = AddBelow(show, "Below").AddComponent<Chime>();
  const auto& belowActor = AddBelow(actor, "Below").AddComponent<Chime>();
  Open();
  Tick();
  // The count catches even a brief moment of being shown, which the state after the opening would
  // not reveal.
  EXPECT_EQ(below.rings, 0);
  EXPECT_EQ(belowActor.rings, 0);
}

// A clip may bring them in.
TEST_P(EachShow, FightersBelowAreOnlyLookedAt) {
  engine::SceneObject& wolf = AddBelow(show, "Wolf");
  wolf.SetActive(false);
  wolf.AddComponent<ArenaFighter>();
  Open();
  // The counter must stay as it is: devices show the wolf at different moments, and if it took an
  // ID, the ones after it would differ between them.
  const int32_t nextID = battleValues.globalObjID;
  show.SetActive(true);
  wolf.SetActive(true);
  room->AddCharacter(*wolf.GetComponent<ArenaFighter>());
  EXPECT_EQ(battleValues.globalObjID, nextID);
  EXPECT_TRUE(room->GetFightableCharacters().empty());
}

// The victory is shown only once the match has ended.
TEST_F(StageShows, ANodeBelowTheVictoryCameraEndsTheMatch) {
  engine::SceneObject& end = AddBelow(AddShow(Kind::Victory, *stage), "End");
  end.AddComponent<RbcBossValue>();
  // The node has to run while its camera is hidden. If it waited to be shown, the match would not
  // end and the victory would not come.
  end.AddComponent<RoomFinishBehavoir>().activeDelay = F(0.1);
  Open();
  Tick(2);
  EXPECT_TRUE(room->IsOver());
}

TEST_F(StageShows, NodesOfAGroupWaitUntilTheStageSwitchesItOn) {
  // The group is off. Below it are a camera saved inactive and one saved active, which in turn
  // holds a third camera and an inactive object. Another group that is switched off lies below a
  // camera of its own.
  engine::SceneObject& group = AddBelow(*stage, "Group");
  group.SetActive(false);
  engine::SceneObject& saved = AddShow(Kind::Entrance, group);
  saved.SetActive(false);
  engine::SceneObject& entrance = AddShow(Kind::Entrance, group);
  for (engine::SceneObject* const show : {&entrance, &saved}) {
    AddNode(*show, "on ");
    AddNode(AddBelow(*show, "Below"), "below ");
  }
  engine::SceneObject& lowest = AddShow(Kind::Entrance, entrance);
  AddNode(lowest, "lowest ");
  engine::SceneObject& late = AddBelow(entrance, "Late");
  late.SetActive(false);
  AddNode(late, "late ");
  saved.AddComponent<engine::SphereCollider>();
  engine::SceneObject& lower = AddBelow(AddShow(Kind::Entrance, *stage), "Lower group");
  lower.SetActive(false);
  AddNode(lower, "in lower group ");
  Open();
  Tick();
  EXPECT_EQ(acted, "");
  EXPECT_EQ(CommonExtern::GetColliderRadius(group), 0) << "cameras make it no wider, even before they exist";
  // By scripts on this device alone.
  saved.SetActive(false);
  lowest.SetActive(false);
  Room::EnableObjects({&group}, true);
  EXPECT_FALSE(saved.IsActiveSelf());
  Tick();
  // The nodes act once each, also those on cameras that a script has hidden. "late " is missing,
  // as its own object is still off.
  EXPECT_EQ(acted, "on below on below lowest ");
  Room::EnableObjects({&lower}, true);
  // Its camera is hidden, so the object can't become active in the hierarchy, but the switch alone
  // is enough for its node.
  EXPECT_FALSE(lower.IsActiveInHierarchy());
  Tick();
  EXPECT_EQ(acted, "on below on below lowest in lower group ");
  Room::EnableObjects({&group}, false);
  Room::EnableObjects({&late}, true);
  // Switching the group on again repeats no node that has acted; just the one switched on in
  // between is new.
  Room::EnableObjects({&group}, true);
  Tick();
  EXPECT_EQ(acted, "on below on below lowest in lower group late ");
}

TEST_F(StageShows, AGroupSwitchedOnBelowAHiddenCameraShowsNothingBesideIt) {
  engine::SceneObject& show = AddShow(Kind::Entrance, *stage);
  const auto& chime = AddBelow(show, "Chime").AddComponent<Chime>();
  engine::SceneObject& group = AddBelow(show, "Group");
  group.SetActive(false);
  AddNode(group, "node ");
  Open();
  // The node must start without the camera being shown for it, which would ring the chime beside
  // the group.
  Room::EnableObjects({&group}, true);
  Tick();
  EXPECT_EQ(acted, "node ");
  EXPECT_EQ(chime.rings, 0);
}

TEST_F(StageShows, TheSkyOfAVictoryWaitsForTheVictory) {
  const auto day = engine::Material::Make(nullptr);
  const auto night = engine::Material::Make(nullptr);
  AddBelow(*stage, "Sky").AddComponent<SkyBoxSetting>().material = day.get();
  engine::SceneObject& show = AddShow(Kind::Victory, *stage);
  AddBelow(show, "Sky").AddComponent<SkyBoxSetting>().material = night.get();
  Open();
  // A reference, so that both checks read the sky of their own moment.
  const auto& sky = engine::Service<engine::RenderSettings>().skybox;
  EXPECT_EQ(sky, day.get());
  show.SetActive(true);
  EXPECT_EQ(sky, night.get());
}

TEST_F(StageShows, GlobalNodesOnCamerasActToo) {
  engine::SceneObject& global = world.CreateBlank("GlobalBehaviors", &root->GetTransform());
  for (const bool isActive : {true, false}) {
    engine::SceneObject& show = AddShow(Kind::Entrance, global);
    show.SetActive(isActive);
    AddNode(AddBelow(show, "Below"), "global ");
  }
  Open();
  Tick();
  // One camera was saved active and one inactive; the node below each acts once, which makes two.
  EXPECT_EQ(acted, "global global ");
}

TEST_F(StageShows, ACameraThatScriptsShowStaysWhenTheRoomIsSetUpAgain) {
  for (const bool isActive : {true, false}) AddShow(Kind::Entrance, *stage).SetActive(isActive);
  std::vector<bool> shown;
  Open([&] {
    for (auto* const camera : stage->GetComponentsInChildren<RoomCamera>(true)) {
      // Opening hides cameras, and scripts may show them after that. The second InitRoom must not
      // hide them again, not even the one that was saved inactive.
      camera->GetSceneObject().SetActive(true);
    }
    room->InitRoom(Table("{battleConfig = 'Stage'}"));
    for (const auto* const camera : stage->GetComponentsInChildren<RoomCamera>(true)) {
      shown.push_back(camera->GetSceneObject().IsActiveSelf());
    }
  });
  EXPECT_THAT(shown, testing::ElementsAre(true, true));
}

TEST_F(StageShows, AStageThatIsChosenAgainIsWhole) {
  engine::SceneObject& other = world.CreateBlank("Other", stage->GetTransform().GetParent());
  AddNode(AddShow(Kind::Cutscene, other), "other ");
  engine::SceneObject& root = AddShow(Kind::Cutscene, *stage);
  AddNode(root, "cutscene ");
  AddNode(AddShow(Kind::Entrance, *stage), "camera ");
  Open([&] {
    // Goes to another stage and back. The node of the other stage must not act, and those of the
    // first must act once each although their stage was left in between.
    for (const char* const name : {"Other", "Stage"})
      room->InitRoom(Table("{battleConfig = '" + std::string(name) + "'}"));
  });
  Tick();
  EXPECT_EQ(acted, "cutscene camera ");
  room->PlayCutscene();
  EXPECT_TRUE(root.GetComponent<engine::CutscenePlayer>()->IsPlaying());
}

// An actor is active only while this device plays the cutscene.
TEST_F(StageShows, ANodeOnAnActorOfTheCutsceneActsAtOnceAndOnlyOnce) {
  engine::SceneObject& root = AddShow(Kind::Cutscene, *stage);
  for (const bool isActive : {true, false}) {
    engine::SceneObject& actor = AddBelow(root, "Actor");
    actor.SetActive(isActive);
    AddNode(actor, "actor ");
    // One actor is saved active and one inactive, and both belong to the cutscene; their nodes act
    // before it plays.
    root.GetComponent<engine::CutscenePlayer>()->actors.emplace_back(&actor);
  }
  Open();
  Tick();
  EXPECT_EQ(acted, "actor actor ");
  // Acting ahead of time must not keep the cutscene from showing its actors.
  room->PlayCutscene();
  for (const auto& actor : root.GetComponent<engine::CutscenePlayer>()->actors)
    EXPECT_TRUE(actor->IsActiveInHierarchy());
}

}  // namespace battle
