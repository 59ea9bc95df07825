// Copies of one template must behave alike on all clients, though each client preloads others, and earlier
// copies have changed in their battles.
#include "battle/actors/CharacterCustomization.h"
#include "battle/actors/PlayerResourceCache.h"
#include "battle/actors/loaders/ExternalAILoader.h"
#include "battle/bots/RobotAI.h"
#include "battle/bots/Types.h"
#include "engine/ObjectPool.h"
#include "engine/scene/SceneTypes.h"
#include "engine/scene/animation/Animator.h"
#include "engine/scene/rendering/Renderer.h"
#include "lockstep/objects/AnimCurveManager.h"
#include "tests/battle/RoomArena.h"
#include "view/Types.h"
#include "view/scene/DissolveDelay.h"

namespace battle {
namespace {

// Builds templates of players, a bot and an effect, spawns copies of them from an object pool and
// compares how the copies look at first. The fixture makes a player whose AI comes from a second
// template, and sums up the player's state, its list of states, its curves and its body mesh in
// one line of text. The test changes a copy and gives it back before it spawns the next, so
// whatever is left from an earlier life shows in the next line.
class PooledLives : public RoomArena {
 protected:
  PooledLives() {
    engine::RegisterSceneTypes();
    RegisterBotTypes();
    RegisterViewTypes();
    // The curve that Describe() asks for. The AI template carries it, while the player starts with
    // the empty `none_`, so "steps" in a description shows that the curves came along with the
    // loaded AI.
    curves_.curveItems = {{"Step", {V(0, 0, 0), V(0, 0, 1)}}};
    clip_.length = 1;
    controller_.layers.resize(1);
    controller_.layers[0].states.resize(1);
    controller_.layers[0].states[0].name = "Burst";
    controller_.layers[0].states[0].motions = {{&clip_, {}}};
  }
  // The cache is static, so the coat that Change() registers would otherwise stay in it after this
  // fixture is gone.
  ~PooledLives() override { PlayerResourceCache::ClearAll(); }

  engine::SceneObject& MakeAI(const std::string& state) {
    engine::SceneObject& object = world.CreateBlank(state + "AI");
    auto& animation = object.AddComponent<AIAnimationState>();
    animation.name = "Loop";
    animation.length = LFloat::one;
    auto& own = object.AddComponent<ArenaIdle>();
    own.name = state;
    own.animationStates = {&animation};
    auto& machine = object.AddComponent<AIBehaviors>();
    machine.statesGameObject = &object;
    machine.initialState = &own;
    object.AddComponent<AnimCurveLoader>().animCurve = &curves_;
    return object;
  }
  // A player with the state "Idle", who loads the AI template with `state` when created.
  engine::SceneObject& MakePlayer(const std::string& state) {
    Player& player = MakeFighter<Player, VTMoveAgentAI>("Hero");
    engine::SceneObject& object = player.GetSceneObject();
    AddState<ArenaIdle>(player, "Idle", 20, "Loop");
    object.GetComponent<AIBehaviors>()->statesGameObject = &object;
    auto& layers = object.AddComponent<engine::LayeredAnimation>();
    layers.m_Layers.resize(1);
    layers.m_PlayAutomatically = false;
    object.AddComponent<AnimCurveManager>().lCurveItemsJsonData = &none_;
    object.AddComponent<AIBehaviorManager>();
    object.AddComponent<ExternalAILoader>().exclusiveAIProvider = &MakeAI(state);
    engine::SceneObject& body = world.CreateBlank("Body", &object.GetTransform());
    body.AddComponent<engine::SkinnedMeshRenderer>().sharedMesh = &skin_;
    object.AddComponent<CharacterCustomization>().bodyNode = &body;
    return object;
  }
  static Player& Join(engine::SceneObject& object, const char* data) {
    Player& player = *object.GetComponent<Player>();
    player.Initialize(Table(data), {});
    return player;
  }
  std::string Describe(Player& player) {
    // One tick runs first, so the text shows the state after the start. With the AI template
    // "Stand" it reads "Stand: Idle Stand steps bare": the current state, then the states of the
    // machine, with the player's own "Idle" before the loaded one.
    player.OnFixedUpdate();
    LVector3 way;
    std::string text = player.GetCurrentStateName() + ":";
    for (const auto& state : player.fsm()->states) text += " " + state->name;
    if (player.GetComponent<AnimCurveManager>()->GetDeltaMoveByNormalizedTime("Step", LFloat::zero,
                                                                              LFloat::one, way))
      text += " steps";
    const auto* const body = player.GetSceneObject().GetComponentInChildren<engine::SkinnedMeshRenderer>();
    return text + (body->sharedMesh == &skin_ ? " bare" : " dressed");
  }
  // Changes a player as scripts and battles do.
  void Change(Player& player) {
    // Loads a further AI on top of the first. Its state comes last in the list, on which the check
    // at the end of this function relies.
    player.GetComponent<ExternalAILoader>()->LoadMultiCoopAI(std::vector{engine::Ref(&MakeAI("Learned"))},
                                                             {});
    CustomizationData data;
    data.body.prefab = &world.CreateBlank("Coat");
    data.body.prefab->AddComponent<engine::SkinnedMeshRenderer>().sharedMesh = &coat_;
    data.body.resName = "Coat";
    // The coat has to be in the cache before the next call, which passes its name and not the
    // prefab.
    PlayerResourceCache::RegisterCache(-1, data);
    player.SetupComstomization({"", "Coat", "", {}, 0}, {});
    EXPECT_THAT(Describe(player), testing::EndsWith("Learned steps dressed"));
  }

  // Templates hold the addresses of these members, and Describe() tells bare from dressed by the
  // address, so it doesn't matter that both meshes are empty.
  engine::Mesh skin_, coat_;
  engine::AnimationClip clip_;
  engine::AnimatorController controller_;
  std::unique_ptr<engine::Material> material_ = engine::Material::Make(nullptr);
  LCurveItems none_, curves_;
};

TEST_F(PooledLives, AreAlikeWhateverWasPreloadedOrLivedBefore) {
  Open();
  engine::SceneObject& bot = MakePlayer("RobotBorn");
  bot.AddComponent<RobotAI>();
  engine::SceneObject& effect = world.CreateBlank("Effect");
  effect.AddComponent<engine::MeshRenderer>().SetMaterials({material_.get()});
  // Longer than the first frame of 0.5 s and shorter than the 2 s of the whole use: the material's
  // value is still 0 in the first description, while the animator already stands at 0.5.
  effect.AddComponent<DissolveDelay>().delay = 1;
  effect.AddComponent<engine::Animator>().SetController(&controller_);

  // Each function uses a spawned object and returns what showed at first.
  using Use = std::function<std::string(engine::SceneObject&)>;
  const std::tuple<const char*, engine::SceneObject*, Use, const char*> cases[] = {
      {"character", &MakePlayer("Stand"),
       [&](engine::SceneObject& object) {
         Player& player = Join(object, "{playerID = 7}");
         const std::string first = Describe(player);
         Change(player);
         return first;
       },
       "Stand: Idle Stand steps bare"},
      {"mount", &MakePlayer("Trot"),
       [&](engine::SceneObject& object) {
         Player& player = Join(object, "{playerID = 8}");
         player.isMount = true;
         const std::string first = Describe(player);
         // Leaves the copy in another state than the one in which the next life must begin.
         player.ChangeStateByName("Idle");
         return first;
       },
       "Trot: Idle Trot steps bare"},
      {"bot", &bot,
       [&](engine::SceneObject& object) {
         Player& player = Join(object, "{playerID = 9, aiEnabled = true, isRobot = true}");
         object.GetComponent<RobotAI>()->StartRobotAI();  // as a bot's own states do
         const std::string first = Describe(player) + (player.robotAI() ? " bound" : "");
         // Gives the bot back with its AI off; the next life must be found bound all the same.
         player.EnableAI(false);
         return first;
       },
       "RobotBorn: Idle RobotBorn steps bare bound"},
      {"effect", &effect,
       [&](engine::SceneObject& object) {
         world.Frame(0.5);
         const auto describe = [&] {
           return engine::Format(
               "{0} {1}", object.GetComponent<engine::MeshRenderer>()->GetMaterial()->GetFloat("_Progress"),
               object.GetComponent<engine::Animator>()->GetPlayable()->GetSamples(0)[0].time);
         };
         const std::string first = describe();
         // Goes on to 0.5 + 3 * 0.5 = 2 s. The check after it makes sure that the copy really has
         // changed, as otherwise the next life would prove nothing.
         for (int i = 0; i < 3; ++i) world.Frame(0.5);
         EXPECT_NE(describe(), first);
         return first;
       },
       "0 0.5"}};
  for (const auto& [name, original, use, expected] : cases) {
    for (const bool preloaded : {false, true}) {
      engine::ObjectPool& pool = engine::ObjectPool::Create("Lives");
      // Three lives are one more than the preloaded copies, so even a pool that hands out unused
      // copies first can come to a used one.
      if (preloaded) pool.Preload(original, 2);
      for (int life = 1; life <= 3; ++life) {
        engine::SceneObject& object = *pool.Spawn(original);
        EXPECT_EQ(use(object), expected) << name << (preloaded ? ", preloaded, life " : ", life ") << life;
        pool.Despawn(object);
      }
    }
  }
}

}  // namespace
}  // namespace battle
