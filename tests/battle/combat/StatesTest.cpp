/*
 * Puts fighters and players into single states and checks what those states do to them: when they
 * finish, whether the body can be touched or seen, which layer it is on and which messages go out.
 * Most tests enter a state by name, tick the arena and read the fighter, often leaving the state
 * early to see that its effects are undone. The later ones cover how shared states are joined to a
 * character and how a faulty table of states is loaded. Times are in seconds and become ticks at
 * 20 a second.
 */
#include "VTPackSystem/ConfigLoader.h"
#include "VTPackSystem/Types.h"
#include "battle/combat/states/CharacterStatesManager.h"
#include "battle/combat/states/EnableState.h"
#include "battle/combat/states/HitBaseState.h"
#include "battle/combat/states/LifeStates.h"
#include "battle/combat/states/PlainStates.h"
#include "battle/combat/triggers/StateTriggers.h"
#include "battle/fighters/CharacterCommonStates.h"
#include "battle/fighters/FactionManager.h"
#include "battle/fighters/FighterEvents.h"
#include "battle/fighters/VTMoveAgentAI.h"
#include "engine/scene/SceneTypes.h"
#include "engine/scene/animation/LayeredAnimation.h"
#include "engine/scene/animation/LegacyAnimation.h"
#include "tests/battle/Arena.h"

namespace battle {
namespace {

using testing::ElementsAre;

// Keeps one fighter with a looping idle state as the place to return to. The scene types are
// registered first, because tests add animations and other engine components. The fixture ticks
// once so that the fighter has started before a test acts on it.
class States : public Arena {
 protected:
  States() {
    engine::RegisterSceneTypes();
    fighter = &AddFighter("Goblin", V(0, 0, 0), 1);
    AddState<ArenaIdle>(*fighter, "Idle", 20, "Loop");
    Tick();
  }
  // Ticks until the state has finished.
  int32_t Run(const GameObjectBaseState& state) {
    // Enters the state afresh and returns the number of ticks until it has finished. The limit of
    // 200 ends the loop for a state that doesn't finish, and the comparison in the test then fails
    // instead of hanging.
    Enter(*fighter, state.name);
    int32_t ticks = 0;
    while (!state.isFinished && ticks < 200) {
      Tick();
      ++ticks;
    }
    return ticks;
  }
  bool Touches() const { return fighter->GetComponent<VTColliderProxy>()->IsEnabled(); }

  engine::Ref<ArenaFighter> fighter;
};

}  // namespace

TEST_F(States, TheDeadLieAsLongAsAnimationAndDurationAsk) {
  const struct {
    double duration;
    // The longer of animation and duration counts: 20 frames end after 21 ticks, and two seconds
    // take 40. A negative duration ends the state on the first tick, whatever the animation.
    int32_t ticks;
  } cases[] = {{0, 21}, {2, 40}, {-1, 1}};
  for (const auto& [duration, ticks] : cases) {
    auto& dead = AddState<DeadStateEx>(*fighter, engine::Format("Dead{0}", duration), 20);
    dead.duration = F(duration);
    // A push through walls, which ends with its life, must not give back a body to the dead.
    fighter->moveAgent()->Move(V(1, 0, 0), LFloat::one, true);
    Tick();
    engine::LogCapture log;
    EXPECT_EQ(Run(dead), ticks) << duration;
    EXPECT_TRUE(log.Contains("Cannot find root bone [Bip001] for dead state of [Goblin]"));
    EXPECT_TRUE(fighter->isDead);
    EXPECT_EQ(fighter->curHP(), 0);
    EXPECT_FALSE(Touches());
    // Takes the notes out as it compares them, so that the next round starts with an empty list.
    // The fighter is then brought back to life by hand for the same reason.
    EXPECT_THAT(std::exchange(fighter->notes, {}), ElementsAre("dead state", "dead state over"));
    fighter->isDead = false;
    fighter->curHP(100);
  }
}

TEST_F(States, WhoDiesBeforeItsFirstStepStaysDead) {
  ArenaFighter& late = AddFighter("Late", V(9, 0, 0), 1);
  AddState<ArenaIdle>(late, "Idle", 20, "Loop");
  AddState<DeadStateEx>(late, "Dead", 20);
  // Kills the fighter before its first tick, when it hasn't settled into a state yet. The first
  // tick must lead to "Dead" and not to "Idle", and the notes must show a single death.
  late.Kill(false);
  Tick();
  EXPECT_EQ(StateOf(late), "Dead");
  Tick(30);
  EXPECT_THAT(late.notes, ElementsAre("dead state", "dead state over"));
}

TEST_F(States, WhoIsBornIsTouchedLater) {
  auto& born = AddState<BornState>(*fighter, "Born", 20);
  // The body is switched off on entry and comes back at frame 10, so it is still off after 9
  // ticks.
  born.enableColliderFromFrame = 10;
  Enter(*fighter, "Born");
  Tick(9);
  EXPECT_FALSE(Touches());
  Tick();
  EXPECT_TRUE(Touches());
  Enter(*fighter, "Born");
  EXPECT_FALSE(Touches());
  // Leaves the birth before frame 10. The body has to come back on the way out, or the fighter
  // could no longer be touched.
  Enter(*fighter, "Idle");
  EXPECT_TRUE(Touches());
}

TEST_F(States, DestructionWaitsForItsTimeOrItsAnimation) {
  using Mode = DestroyState::ExecutionMode;
  auto& state = AddState<DestroyState>(*fighter, "Destroy", 20);
  state.delayTime = F(0.5);
  // In this mode the animation decides: 20 frames take 21 ticks, and the delay of half a second is
  // ignored. In the modes below the delay decides, with 10 ticks.
  EXPECT_EQ(Run(state), 21);
  state.executionMode = Mode::Delay;
  EXPECT_EQ(Run(state), 10);
  EXPECT_TRUE(Touches());
  state.executionMode = Mode::DisableAndDelay;
  // The push lasts 0.2 seconds, 4 ticks, and so ends while the state still runs. Its end must not
  // give back the body that the state has taken away.
  fighter->moveAgent()->Move(V(1, 0, 0), F(0.2), true);
  Tick();
  EXPECT_EQ(Run(state), 10);
  EXPECT_FALSE(Touches());
  EXPECT_FALSE(fighter->IsVisible());
  EXPECT_THAT(fighter->notes, ElementsAre("dead state over", "dead state over", "dead state over"));
}

TEST_F(States, AHiddenPlayerIsSeenAndFoundOnceRevived) {
  Player& player = AddPlayer("Player", V(3, 0, 0), 2);
  AddState<ArenaIdle>(player, "Idle", 20, "Loop");
  // This mode hides the body and takes away its collider when the player dies. Reviving has to
  // undo that, and the search for opponents has to find the player again.
  AddState<DestroyState>(player, "Dead", 20).executionMode = DestroyState::ExecutionMode::DisableAndDelay;
  Tick();
  player.Kill(false);
  Enter(player, "Dead");
  Tick(30);
  player.RelivePlayer(false);
  Tick();
  EXPECT_TRUE(player.GetSceneObject().IsActiveSelf() && player.IsVisible());
  EXPECT_EQ(FactionManager::Instance->FindLOpponent(fighter.Get(), {}, {}, CharacterFindMode::Closest),
            &player);
}

TEST_F(States, AStateOpensItsSpeechBubbleAtItsFrame) {
  std::vector<std::string> said;
  const core::Callback<OpenDialogueEventArgs> hear = [&](const OpenDialogueEventArgs& args) {
    said.push_back(args.text);
  };
  core::Messenger::AddListener(MessengerEvents::ON_OPEN_DIALOGUE3D, hear);
  auto& roar = AddState<ArenaIdle>(*fighter, "Roar", 20);
  roar.dialogue3D.dialogueID = "growl";
  // After one tick the frame is still short of 3, so nothing is said. Ten more ticks pass it, and
  // the list must hold the bubble once, not once a tick.
  roar.dialogue3D.delayFrame = 3;
  Enter(*fighter, "Roar");
  Tick();
  EXPECT_THAT(said, testing::IsEmpty());
  Tick(10);
  EXPECT_THAT(said, ElementsAre("growl"));
}

TEST_F(States, AStateAndAnEffectBothHideFromAttacks) {
  constexpr auto kIgnored = CharacterStatusMask::IgnoreAttackDetection;
  // Applies from the moment the state is entered, as this test runs no ticks.
  AddState<ArenaIdle>(*fighter, "Dodge", 20, "Loop").ignoreAttackDetectionInfos = {{0, 0}};
  // Two sources hold the same status, and they end in either order. It has to last until both are
  // gone, so the end of one must not take away what the other still needs.
  for (const bool dodgeEndsFirst : {true, false}) {
    Enter(*fighter, "Dodge");
    fighter->AddStatus(kIgnored);
    dodgeEndsFirst ? Enter(*fighter, "Idle") : fighter->RemoveStatus(kIgnored);
    EXPECT_TRUE(fighter->ContainsStatus(kIgnored)) << dodgeEndsFirst;
    dodgeEndsFirst ? fighter->RemoveStatus(kIgnored) : Enter(*fighter, "Idle");
    EXPECT_FALSE(fighter->ContainsStatus(kIgnored)) << dodgeEndsFirst;
  }
}

// Nothing has created a template.
TEST_F(States, TemplatesTellWhatTheirStatesWillShow) {
  auto& wolf = MakeFighter<ArenaFighter>("Wolf");
  AddState<ArenaIdle>(wolf, "Idle", 20).stateFXs.emplace_back().stateFXName = "Howl";
  Character::FXNames names;
  wolf.CollectPreloadFXInfos(names);
  EXPECT_THAT(names, ElementsAre("Howl"));

  // The template of common states has an Idle of its own, which the wolf doesn't get.
  auto& common = MakeFighter<ArenaFighter>("Common");
  AddState<ArenaIdle>(common, "Idle", 20).stateFXs.emplace_back().stateFXName = "Yawn";
  AddState<ArenaIdle>(common, "Dodge", 20).stateFXs.emplace_back().stateFXName = "Dust";
  wolf.GetSceneObject().AddComponent<CharacterCommonStates>().commonStatesPrefab = &common.GetSceneObject();
  // The names are kept from the first call, yet "Howl" appears once. "Dust" joins them from the
  // shared state, and "Yawn" stays out because the wolf's own "Idle" takes precedence.
  wolf.CollectPreloadFXInfos(names);
  EXPECT_THAT(names, ElementsAre("Dust", "Howl"));
}

TEST_F(States, ReactionsToHitsEndOnTheOldLayer) {
  const VTColliderProxy& body = *fighter->GetComponent<VTColliderProxy>();
  auto& hit = AddState<HitBaseState>(*fighter, "Hit", 40);
  // Tries two layers, so that a fixed layer to return to would fail in one of them. The body
  // floats during the hit and goes back as it lands, or when the state is left before that.
  for (const int32_t layer : {GameLayer::ID::Default(), GameLayer::ID::Monster()}) {
    fighter->GetSceneObject().SetLayer(layer);
    Enter(*fighter, "Hit");
    Tick();
    EXPECT_EQ(body.Layer(), GameLayer::ID::Float());
    hit.isOnGround = true;
    Tick();
    EXPECT_EQ(body.Layer(), layer);
    Enter(*fighter, "Hit");
    Enter(*fighter, "Idle");
    EXPECT_EQ(body.Layer(), layer);
  }
  EXPECT_EQ(Run(hit), 21);
}

TEST_F(States, WithoutAControllerAFighterStands) {
  const engine::LogCapture log;
  auto& statue = MakeFighter<ArenaFighter, VTMoveAgentAI>("Statue");
  // Takes the controller away before the fighter is placed, so that it starts without one and logs
  // the error.
  world.DestroyNow(*statue.GetComponent<SCharacterController>());
  world.Place(statue.GetSceneObject());
  EXPECT_TRUE(log.Contains("SCharacterController is needed for character [Statue]"));
  statue.InitController();
  auto& agent = *statue.moveAgent();
  // Of these calls the teleport alone may change the position. The walks, the push and the path
  // have no controller to work with and must neither move the statue nor crash.
  agent.TeleportAnyway(V(3, 0, 0));
  agent.LookTo(V(1, 0, 0));
  agent.Move(V(1, 0, 0));
  agent.Move(V(1, 0, 0), LFloat::one, true);
  agent.MoveTo(V(9, 0, 0), LFloat::one, LFloat::one, {});
  agent.OverrideCollider(LFloat::two);
  statue.OnFixedUpdate();
  EXPECT_EQ(At(statue), V(3, 0, 0));
}

TEST_F(States, SwitchesApplyOnAnyExit) {
  auto& state = AddState<CharacterEnableState>(*fighter, "Off", 20);
  state.changeAtStart = state.changeAtEnd = true;
  state.startOption.colliderMode = EnableState::EnableMode::Disable;
  state.endOption.colliderMode = EnableState::EnableMode::Enable;
  // A push through walls that ends meanwhile doesn't bring it back.
  fighter->moveAgent()->Move(V(1, 0, 0), F(0.2), true);
  Tick();
  Enter(*fighter, "Off");
  Tick(10);
  EXPECT_FALSE(Touches());
  EXPECT_TRUE(fighter->IsVisible());
  // Leaves after 10 of the 20 frames. The end options must apply on this early exit too, not just
  // when the state has finished.
  Enter(*fighter, "Idle");
  EXPECT_TRUE(Touches());
}

TEST_F(States, EventsTellOnlyOfAStateThatHasRunItsCourse) {
  int32_t heard = 0;
  core::Messenger::AddListener(core::Message<>{"OnShown"}, core::Callback<>([&] { ++heard; }));
  auto& state = AddState<SendEventState>(*fighter, "Show", 5);
  state.eventName = "OnShown";
  Enter(*fighter, "Show");
  Tick(3);
  // Leaves after 3 of 5 frames, so the event must not go out. The full run after it sends the
  // event once.
  Enter(*fighter, "Idle");
  EXPECT_EQ(heard, 0);
  Run(state);
  EXPECT_EQ(heard, 1);
}

// The character's own states come before the shared ones, also for those that lead to them.
TEST_F(States, SharedStatesJoinACharacter) {
  // Builds a template by hand: "Wait" leads to "Idle" through a trigger whose sub-trigger points
  // to "Jump". These links inside the template have to be turned into links within the fighter's
  // own machine.
  engine::SceneObject& common = world.CreateBlank("Common");
  auto& machine = common.AddComponent<AIBehaviors>();
  machine.statesGameObject = &world.CreateBlank("States", &common.GetTransform());
  engine::SceneObject& holder = *machine.statesGameObject;
  const auto add = [&](const std::string& name) -> PlaceholderState& {
    auto& state = holder.AddComponent<PlaceholderState>();
    state.name = name;
    return state;
  };
  PlaceholderState& idle = add("Idle");
  PlaceholderState& wait = add("Wait");
  PlaceholderState& jump = add("Jump");
  auto& toIdle = holder.AddComponent<StateEndTrigger>();
  auto& toJump = holder.AddComponent<StateEndTrigger>();
  toIdle.transitionState = &idle;
  toIdle.subTriggers = {&toJump};
  toJump.transitionState = &jump;
  wait.triggers = {&toIdle};

  engine::AnimationClip clip;
  clip.name = "wait";
  common.AddComponent<engine::LegacyAnimation>().clips = {&clip};

  engine::SceneObject& object = fighter->GetSceneObject();
  // The layer is added in the callback that sets up the new component, so the animation already
  // has one when the shared clips are joined to it.
  auto& animation = static_cast<engine::LayeredAnimation&>(object.AddComponent(
      engine::TypeOf<engine::LayeredAnimation>(),
      [](engine::Component& made) { static_cast<engine::LayeredAnimation&>(made).m_Layers.resize(1); }));
  // The template is handed over in the same way. No tick follows, so the states have to be joined
  // as the component is added.
  object.AddComponent(engine::TypeOf<CharacterCommonStates>(), [&](engine::Component& added) {
    static_cast<CharacterCommonStates&>(added).commonStatesPrefab = &common;
  });
  const AIBehaviors& own = *fighter->fsm();
  // The fighter's own "Idle" plus the shared "Wait" and "Jump" make three; the template's "Idle"
  // is left out.
  ASSERT_EQ(own.states.size(), 3u);
  const BaseState& joined = *own.GetStateByName("Wait");
  // State and trigger must be copies on the fighter's own object, not the components of the
  // template.
  EXPECT_EQ(&joined.GetSceneObject(), &object);
  const BaseTrigger& leaves = *joined.triggers.front();
  EXPECT_EQ(&leaves.GetSceneObject(), &object);
  // The copied trigger leads to the fighter's own "Idle", which came first, and its sub-trigger to
  // the joined "Jump". A link left on the template would lead out of the machine.
  EXPECT_EQ(leaves.transitionState, own.states.front());
  EXPECT_EQ(leaves.subTriggers.front()->transitionState, own.GetStateByName("Jump"));
  EXPECT_TRUE(animation.FindClip("wait", 0)) << "where states look for it";
}

TEST_F(States, ScriptsGoOnAfterAMalformedConfiguration) {
  VTPackSystem::RegisterTypes();
  world.CreateObject("Config").AddComponent<VTPackSystem::ConfigLoader>();
  // Returns whether the callback ran and whether an error was logged. The loader is cleared first
  // because the same name is loaded again with other content, and the log is captured after
  // loading, so it holds what reading the states adds.
  const auto load = [](const std::string& content) {
    engine::TextAsset text("text", VTPackSystem::ConfigHolder::Scramble(content));
    VTPackSystem::ConfigHolder holder;
    holder.fileInfos.push_back({"states", VTPackSystem::ConfigFileType::Json, &text});
    VTPackSystem::ConfigLoader::Clear();
    VTPackSystem::ConfigLoader::Load(holder);
    engine::LogCapture log;
    bool loaded = false;
    CharacterStatesManager::LoadStatesSetConfig("states", [&] { loaded = true; });
    return std::pair(loaded, log.Contains("States of [states]"));
  };
  EXPECT_EQ(load(R"({"states": [{"stateName": "Nap", "stateIndex": 77}]})"), std::pair(true, false));
  EXPECT_EQ(CharacterStatesManager::GetStateNameByIndex(77), "Nap");
  // An index may be text, a list, or a number too large for an integer. In these cases the error
  // is logged and the callback still runs, so a script that waits for it goes on.
  for (const char* const index : {R"("many")", R"([])", "1e99"}) {
    EXPECT_EQ(load(R"({"states": [{"stateName": "Run", "stateIndex": )" + std::string(index) + "}]}"),
              std::pair(true, true))
        << index;
  }
  // The loader's data is static, so it is emptied for the tests that follow.
  VTPackSystem::ConfigLoader::Clear();
}

}  // namespace battle
