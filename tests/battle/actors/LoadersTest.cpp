/*
 * Drives the components that fill a battle object at run time: copies of prefabs, pooled
 * followers, behaviours merged from provider objects, a guide board and a camera. Each test builds
 * its objects in the Arena's world, sets a component's fields, then sets it going by a direct
 * call, a message, frames of the world or simulation ticks. It then reads the children, states,
 * clips or positions that result. The order of setup matters in several tests, because some
 * components act while they are being created and others wait for the first frame or tick.
 */
#include "battle/actors/LobbyAvatar.h"
#include "battle/actors/Types.h"
#include "battle/actors/loaders/ExternalAILoader.h"
#include "battle/actors/loaders/GuideBoardLoader.h"
#include "battle/actors/loaders/SceneLoaders.h"
#include "battle/actors/loaders/SubordinateLoader.h"
#include "core/MessengerEvents.h"
#include "engine/ObjectPool.h"
#include "engine/scene/SceneTypes.h"
#include "tests/battle/Arena.h"

namespace battle {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// The constructor registers the scene and actor types, so they are known before a test body adds
// its first component.
class LoadersTest : public Arena {
 protected:
  LoadersTest() {
    engine::RegisterSceneTypes();
    RegisterActorTypes();
  }
  // Lists direct children only, in the transform's order. A copy placed one level deeper doesn't
  // appear, so a parent and its child can be checked separately.
  static std::vector<std::string> ChildrenOf(const engine::SceneObject& object) {
    std::vector<std::string> names;
    for (const auto* const child : object.GetTransform().GetChildren()) {
      names.push_back(child->GetSceneObject().GetName());
    }
    return names;
  }
  // Makes a provider that is its own states object: statesGameObject points back at the object
  // that carries the AIBehaviors. It gets one ArenaIdle for each name, in the order given.
  engine::SceneObject& MakeBehaviours(const std::string& name, const std::vector<std::string>& states) {
    engine::SceneObject& object = world.CreateBlank(name);
    object.AddComponent<AIBehaviors>().statesGameObject = &object;
    for (const std::string& stateName : states) {
      object.AddComponent(engine::TypeOf<ArenaIdle>(),
                          [&](engine::Component& state) { static_cast<ArenaIdle&>(state).name = stateName; });
    }
    return object;
  }
};

}  // namespace

// A copy is named after its new parent, the prefab and a counter that runs on across the targets:
// +0 under Field, +1 under Slot. Field's own new copy gets no copy beneath it.
TEST_F(LoadersTest, CopiesStandUnderTheObjectAndEachOfItsChildren) {
  engine::SceneObject& field = world.CreateObject("Field");
  engine::SceneObject& slot = world.CreateObject("Slot", &field.GetTransform());
  auto& loader = field.AddComponent<GameObjectDynamicLoader>();
  loader.prefab = &world.CreateBlank("Tree");
  loader.mode = GameObjectDynamicLoader::InstantiationMode::InstantiateForBoth;
  loader.Load();
  // The second Load must add nothing; if it copied again, both lists below would be longer.
  loader.Load();
  EXPECT_THAT(ChildrenOf(field), ElementsAre("Slot", "Field+Tree+0"));
  EXPECT_THAT(ChildrenOf(slot), ElementsAre("Slot+Tree+1"));
}

// Its simulated pose is taken once.
TEST_F(LoadersTest, ACopyIsBornInItsPlace) {
  engine::SceneObject& field = world.CreateBlank("Field");
  field.GetTransform().SetPosition({5, 0, 3});
  engine::SceneObject& original = world.CreateBlank("Rock");
  // The template stands away from both the origin and the field, so a copy that kept this pose, or
  // added it to the field's, would miss (5, 0, 3).
  original.GetTransform().SetPosition({1, 1, 1});
  original.AddComponent<VTTransform>();
  original.AddComponent<VTColliderProxy>().allColliderInfos = {Lockstep::Collision::SphereInfo(F(1))};
  // Two kinds of loader copy the same template, so both are held to the same rule and the field
  // ends up with two children.
  field.AddComponent<GameObjectDynamicLoader>().prefab = &original;
  field.AddComponent<SimpleOrnamentLoader>().ornaments = {{&original, {}}};
  // The field enters the world only now, when both loaders already have their data.
  world.Place(field);
  world.Settle();
  // Stops the test when copies are missing, since the loop below would pass unnoticed over an
  // empty list.
  ASSERT_EQ(field.GetTransform().GetChildCount(), 2u);
  for (const engine::Transform* const copy : field.GetTransform().GetChildren()) {
    // The simulated position and the collider's centre are read, not the scene transform, as these
    // would keep the template's place if they were taken before the copy was moved.
    EXPECT_EQ(copy->GetComponent<VTTransform>()->position(), V(5, 0, 3));
    EXPECT_EQ(copy->GetComponent<VTColliderProxy>()->BoundSphere().c, V(5, 0, 3));
  }
}

// autoLoad = false is obeyed by a loader in OnAwake mode, which ends with no child, but has no
// effect in OnStart mode, where one copy still appears.
TEST_F(LoadersTest, OnlyCopiesMadeAtCreationCanBeLeftOut) {
  using Loader = GameObjectDynamicLoader;
  for (const auto mode : {Loader::AutoLoadMode::OnAwake, Loader::AutoLoadMode::OnStart}) {
    engine::SceneObject& field = world.CreateObject("Field");
    // The fields are set in the callback, while the component is being added, because a loader in
    // OnAwake mode makes its choice during creation.
    field.AddComponent(engine::TypeOf<Loader>(), [&](engine::Component& component) {
      auto& loader = static_cast<Loader&>(component);
      loader.prefab = &world.CreateBlank("Tree");
      loader.autoLoad = false;
      loader.autoLoadMode = mode;
    });
    // One frame gives the OnStart loader the chance to run.
    world.Frame(0.02);
    EXPECT_EQ(ChildrenOf(field).size(), mode == Loader::AutoLoadMode::OnStart ? 1u : 0u);
  }
}

// The callback must come once for each request, even when there is no provider to load, or a
// caller waiting for it would never go on.
TEST_F(LoadersTest, EachLoadOfBehavioursCallsBackOnce) {
  Player& player = AddPlayer("Player", V(0, 0, 0), 1);
  engine::SceneObject& object = player.GetSceneObject();
  object.AddComponent<AIBehaviorManager>();
  auto& loader = object.AddComponent<ExternalAILoader>();
  loader.lobbyAIProvider = &world.CreateBlank("Lobby");
  std::vector<int> calls;
  // Each callback appends its own number, so a missing call shows as a gap and a double call as a
  // repeat.
  const auto note = [&](int call) { return [&calls, call] { calls.push_back(call); }; };
  loader.Load(note(0));
  // Checked before the next request and without a frame in between: the callback has to run within
  // Load itself.
  EXPECT_THAT(calls, ElementsAre(0));
  loader.LoadSpecifiedAI(0, note(1));
  // The second provider is missing.
  loader.LoadSpecifiedAI(3, note(2));
  EXPECT_THAT(calls, ElementsAre(0, 1, 2));
}

// With the default interval the first follower is there after 20 ticks and the second after 40.
// The third round shows that the list isn't started over.
TEST_F(LoadersTest, FollowersComeOneByOneAndLeaveWithTheirSuperior) {
  engine::ObjectPool& pool = engine::ObjectPool::Create(PoolKey::MONSTER);
  ArenaFighter& original = MakeFighter<ArenaFighter>("Leader");
  auto& loader = original.GetSceneObject().AddComponent<SubordinateLoader>();
  const engine::Ref<engine::SceneObject> follower = &MakeFighter<ArenaFighter>("Follower").GetSceneObject();
  loader.subordiantes = {{follower, {1, 0, 0}, {}}, {follower, {2, 0, 0}, {}}};
  // The second leader of the same template gets followers like the first.
  for (int life = 0; life < 2; ++life) {
    // Each life comes from the same template through the pool, so anything the loader kept from
    // the first life would upset the counts of the second.
    ArenaFighter& leader = *pool.Spawn(&original.GetSceneObject())->GetComponent<ArenaFighter>();
    // The leader moves after spawning, and the offsets count from its new place: the second
    // follower stands at 5 + 2 = 7.
    leader.transform3D()->position(V(5, 0, 0));
    std::vector<int32_t> counts;
    for (int second = 0; second < 3; ++second) {
      Tick(20);
      counts.push_back(leader.GetSubordinateCount());
    }
    EXPECT_THAT(counts, ElementsAre(1, 2, 2));
    // A copy of the list, because the leader's own is empty after its despawn and the followers
    // must still be asked about.
    const auto followers = std::vector(leader.GetSubordinates().begin(), leader.GetSubordinates().end());
    EXPECT_EQ(Real(followers[1]->transform3D()->position().x), 7);
    pool.Despawn(leader.GetSceneObject());
    for (const auto& one : followers) EXPECT_FALSE(pool.IsSpawned(&one->GetSceneObject()));
    // Gives a loader that went on working for the returned leader time to betray itself.
    Tick(20);
    EXPECT_EQ(leader.GetSubordinateCount(), 0);
  }
}

// Spawners place a leader only after its spawn.
TEST_F(LoadersTest, FollowersWithoutAnIntervalAppearBesideTheirLeader) {
  engine::ObjectPool& pool = engine::ObjectPool::Create(PoolKey::MONSTER);
  ArenaFighter& original = MakeFighter<ArenaFighter>("Leader");
  auto& loader = original.GetSceneObject().AddComponent<SubordinateLoader>();
  loader.subordiantes = {{&MakeFighter<ArenaFighter>("Follower").GetSceneObject(), {1, 0, 0}, {}}};
  // Without an interval the follower still waits for the first tick. One made inside Spawn would
  // stand beside the leader's earlier place instead of at 5 + 1 = 6.
  loader.spawnInterval = 0;
  ArenaFighter& leader = *pool.Spawn(&original.GetSceneObject())->GetComponent<ArenaFighter>();
  leader.transform3D()->position(V(5, 0, 0));
  Tick();
  // Must hold before front() is called, which is undefined on an empty list.
  ASSERT_EQ(leader.GetSubordinateCount(), 1);
  EXPECT_EQ(Real(leader.GetSubordinates().front()->transform3D()->position().x), 6);
}

TEST_F(LoadersTest, ADisabledLoaderBringsNoFollowers) {
  engine::ObjectPool& pool = engine::ObjectPool::Create(PoolKey::MONSTER);
  ArenaFighter& original = MakeFighter<ArenaFighter>("Leader");
  auto& loader = original.GetSceneObject().AddComponent<SubordinateLoader>();
  loader.subordiantes = {{&MakeFighter<ArenaFighter>("Follower").GetSceneObject(), {1, 0, 0}, {}}};
  // Disabled on the template before the spawn, so the copy is disabled from its start.
  loader.SetEnabled(false);
  const ArenaFighter& leader = *pool.Spawn(&original.GetSceneObject())->GetComponent<ArenaFighter>();
  // Longer than the 20 ticks within which an enabled loader with the same settings brings its
  // first follower.
  Tick(25);
  EXPECT_EQ(leader.GetSubordinateCount(), 0);
}

// Those who never step, as in a panel, draw nothing; the others do so in their first tick, in each life.
TEST_F(LoadersTest, RandomBehavioursAreDrawnInTheMatch) {
  Player& original = MakeFighter<Player>("Player");
  engine::SceneObject& object = original.GetSceneObject();
  object.AddComponent<engine::LayeredAnimation>();
  AddState<ArenaIdle>(original, "Idle", 20, "Loop");
  object.GetComponent<AIBehaviors>()->statesGameObject = &object;
  engine::SceneObject& choices = MakeBehaviours("Choices", {"Wave", "Bow", "Dance", "Sing", "Jump"});
  object.AddComponent<AIBehaviorManager>();
  object.AddComponent<ExternalAILoader>().cooperatedAIRandomStateProviders = {&choices};
  engine::ObjectPool& pool = engine::ObjectPool::Create("Players");
  // Plays one life from a reset random sequence and returns the names of the resulting states. The
  // argument says how many values are used up beforehand, so equal arguments must give equal
  // lists.
  const auto live = [&](int32_t seed) {
    UtilEx::ResetSeed();
    const auto before = UtilEx::intSeed;
    engine::SceneObject& made = *pool.Spawn(&object);
    // Spawning may not use the random sequence: it is shared, and a draw here would shift the
    // values that come after it.
    EXPECT_EQ(UtilEx::intSeed, before);
    auto& player = *made.GetComponent<Player>();
    for (; seed > 0; --seed) UtilEx::RandomValue();
    player.OnFixedUpdate();
    std::string states;
    for (const auto& state : player.fsm()->states) states += state->name + " ";
    pool.Despawn(made);
    return states;
  };
  std::set<std::string> found;
  for (int32_t seed = 0; seed < 12; ++seed) {
    const std::string states = live(seed);
    // The second life with the same start must match the first, which fails if states drawn
    // earlier stay on the pooled object.
    EXPECT_EQ(live(seed), states) << "like new";
    found.insert(states);
  }
  // Twelve starting points have to give at least three different lists, which rules out a fixed
  // choice.
  EXPECT_GT(found.size(), 2u);
}

TEST_F(LoadersTest, ADrawKeepsTheFirstStateThatAScriptChose) {
  Player& player = AddPlayer("Player", V(0, 0, 0), 1);
  engine::SceneObject& object = player.GetSceneObject();
  object.AddComponent<engine::LayeredAnimation>();
  object.AddComponent<AIBehaviorManager>();
  auto& loader = object.AddComponent<ExternalAILoader>();
  loader.exclusiveAIProvider = &MakeBehaviours("Own", {"Stand", "Sit"});
  loader.cooperatedAIRandomStateProviders = {&MakeBehaviours("Choices", {"Wave", "Bow"})};
  loader.Load({});
  // Sit is the second of the provider's own states, so a draw that went back to the first one
  // would leave Stand here.
  player.SetInitialStateName("Sit", false);
  // The draw is started by hand, after the script's choice, since this order is the one that could
  // overwrite it.
  object.GetComponent<AIBehaviorManager>()->PickStates();
  EXPECT_EQ(player.fsm()->initialState->name, "Sit");
}

TEST_F(LoadersTest, ATemplatesAnimationsMayBeReplacedByAnyClip) {
  Player& player = AddPlayer("Player", V(0, 0, 0), 1);
  engine::SceneObject& object = player.GetSceneObject();
  object.AddComponent(engine::TypeOf<engine::LayeredAnimation>(), [](engine::Component& made) {
    static_cast<engine::LayeredAnimation&>(made).m_Layers.resize(1);
  });
  auto& animation = *object.GetComponent<engine::LayeredAnimation>();
  auto& merger = object.AddComponent<AIBehaviorManager>();
  // Empty clips are enough, as only their addresses are compared.
  engine::AnimationClip walk, limp, sit;
  engine::SceneObject& behaviours = MakeBehaviours("Own", {"Stand"});
  auto& given = behaviours.AddComponent<engine::LayeredAnimation>();
  given.m_Layers.resize(1);
  given.m_Layers[0].states = {{&walk, "Walk", false}, {nullptr, "Rest", false}, {&sit, "Sit", false}};
  // Three cases: a clip replaced by another, an empty place filled, and an override without a
  // clip, which leaves the template's Sit as it was.
  const AnimOverrideInfo overrides[] = {{"Walk", &limp}, {"Rest", &sit}, {"Sit", nullptr}};
  merger.SetExclusiveAi(&behaviours, overrides, {});
  // The merged clips are read only after this refresh.
  merger.GoRefresh();
  EXPECT_EQ(animation.GetClip("Walk", 0), &limp);
  EXPECT_EQ(animation.GetClip("Rest", 0), &sit);
  EXPECT_EQ(animation.GetClip("Sit", 0), &sit);
}

// The expected record has a show on both sides of the add. The first comes as the board is
// enabled, before its text is added, so the show must be repeated once the text is there.
TEST_F(LoadersTest, ABoardThatOpensWhenEnabledShowsItsTextTheFirstTime) {
  std::string told;
  core::Messenger::AddListener(MessengerEvents::ON_ADD_TIP_TEXT,
                               core::Callback<engine::SceneObject*, engine::Transform*>(
                                   [&](engine::SceneObject*, engine::Transform*) { told += "add "; }));
  core::Messenger::AddListener(
      MessengerEvents::ON_SHOW_TIP_TEXT,
      core::Callback<engine::SceneObject*, bool, std::string>(
          [&](engine::SceneObject*, bool shown, std::string) { told += shown ? "show " : "hide "; }));
  engine::SceneObject& object = world.CreateObject("Board");
  object.AddComponent<engine::BoxCollider>();
  // The condition is set during creation, because a board that opens on being enabled reads it as
  // soon as it is added. The listeners are registered earlier for the same reason.
  object.AddComponent(engine::TypeOf<GuideBoardLoader>(), [](engine::Component& board) {
    static_cast<GuideBoardLoader&>(board).openCondition = GuideBoardLoader::Condition::OnEnable;
  });
  world.Frame(0.02);
  world.Frame(0.02);
  EXPECT_EQ(told, "show add show ");
}

TEST_F(LoadersTest, TheCameraGlidesToTheModel) {
  engine::SceneObject& scene = world.CreateObject("Creation");
  engine::SceneObject& model = world.CreateObject("Archer", &scene.GetTransform());
  model.GetTransform().SetPosition({8, 0, 0});
  auto& creation = scene.AddComponent<CharacterCreation>();
  engine::Transform& camera = world.CreateObject("Camera").GetTransform();
  creation.cameraRoot = &camera;
  // No model has this name, so the camera must stay where it is through half a second.
  core::Messenger::Broadcast(MessengerEvents::ON_CHARACTER_CREATION_LOOK_POS, "Nobody");
  world.Frame(0.5);
  EXPECT_EQ(camera.GetPosition().x, 0);
  core::Messenger::Broadcast(MessengerEvents::ON_CHARACTER_CREATION_LOOK_POS, "Archer");
  std::vector<float> way;
  for (int i = 0; i < 5; ++i) {
    world.Frame(0.25);
    way.push_back(camera.GetPosition().x);
  }
  // Equal steps of 2 in each quarter second reach the model at 8 in the fourth frame; the fifth
  // shows that the camera stops there.
  EXPECT_THAT(way, ElementsAre(2, 4, 6, 8, 8));
}

}  // namespace battle
