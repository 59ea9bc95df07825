// Random stages, played in the same frames by a device that draws and by one that doesn't. The first one also
// shows entrances, cutscenes, effects and pages, animates the stage and loads it twice. Both must simulate
// the same. With STAGES=5000 in the environment the test plays that many, with STAGES=13-13 only the 13th.
#include <gmock/gmock.h>

#include "battle/actors/states/MoveToState.h"
#include "battle/bots/AIStates.h"
#include "battle/data/MonsterDataManager.h"
#include "battle/room/InMatch.h"
#include "battle/stage/Gate.h"
#include "battle/stage/RoomCommandHandler.h"
#include "battle/stage/TransferPlatform.h"
#include "battle/stage/Types.h"
#include "battle/stage/behaviors/ShowNodes.h"
#include "battle/stage/behaviors/StageNodes.h"
#include "battle/stage/conditions/MonsterConditions.h"
#include "battle/stage/conditions/RadiusConditions.h"
#include "battle/stage/conditions/StageConditions.h"
#include "battle/stage/events/EventTrigger.h"
#include "battle/stage/loot/TreasureBox.h"
#include "collision/SimulatedPose.h"
#include "core/MessengerEvents.h"
#include "core/ScriptTypes.h"
#include "engine/scene/SceneTypes.h"
#include "engine/scene/animation/LegacyAnimation.h"
#include "lockstep/states/TimerTriggers.h"
#include "script_bridge/characters/CharacterHelper.h"
#include "script_bridge/framework/SceneObjectSwitch.h"
#include "script_slots/LuaFunctionHelper.h"
#include "tests/VTPackSystem/BundleFixture.h"
#include "tests/app/TwoDevices.h"
#include "tests/battle/RoomArena.h"
#include "tests/support/Seeds.h"
#include "view/BattleView.h"
#include "view/Types.h"
#include "view/camera/RoomCamera.h"
#include "view/camera/RoomWinCamera.h"

namespace battle {
namespace {

using engine::Format;
using engine::SceneObject;
using engine::Transform;
using script_slots::LuaFunctionHelper;
using VTPackSystem::ResourceType;

// One seed fixes both the stage and what happens in its ticks. A Device builds content, script
// slots and stage in its constructor. Play then loads the match, sends a frame per turn and lets a
// tick handler meddle with the room and write its state down as text. Shared events and
// device-only decorations draw from separate random generators, so that extra drawing can't shift
// the common course. The two devices of a seed run one after the other, and the test compares
// their texts.
constexpr int32_t kTicks = 200;
constexpr int32_t kParts = 24;
constexpr int32_t kNames = kParts + 4;  // of parts, also of those in another configuration

class Device final : public RoomArena {
 public:
  // design_ and events_ start from the same seed but advance apart, so Meddle can't change which
  // stage is built. Component types are registered before the content, whose JSON names them.
  // DesignStage comes last.
  Device(uint32_t seed, bool draws)
      : draws_(draws),
        design_(seed),
        events_(seed),
        own_(seed + 1),
        clock_(1'700'000'000'000),
        replace_(clock_) {
    engine::RegisterSceneTypes();
    RegisterStageTypes();
    RegisterViewTypes();
    core::RegisterScriptTypes();
    engine::AddTypes<PatrolPointStateEx, FindAIMoveTargetState, AIMoveTarget, TimerTrigger,
                     script_bridge::CharacterHelper>();
    if (draws_) BattleView::Install();
    AddContent();
    AddSlots();
    loop_ = &AddLoop();
    loop_->SetReplicator(connection_);
    DesignStage();
  }
  // The second device of a seed starts in the same process once this one is gone, so everything
  // static that the constructor filled is emptied here. The exit message goes out while the room
  // still exists, and the room is destroyed before the view that may show it is uninstalled.
  ~Device() override {
    core::Messenger::Broadcast(MessengerEvents::ON_EXIT_STAGE);
    if (room) world.DestroyNow(room->GetSceneObject());
    if (draws_) BattleView::Uninstall();
    LuaFunctionHelper::Clear();
    MonsterDataManager::Clear();
    if (loop_) world.DestroyNow(loop_->GetSceneObject());
  }
  // Needed because googletest's Test leaves this method pure virtual, while here a Device is
  // created directly with make_unique instead of through TEST_F.
  void TestBody() override {}

  // Returns the state after each tick.
  std::vector<std::string> Play(SharedFrames& frames) {
    std::vector<std::string> course;
    // Kept in a named variable because Remove gets the same delegate that Add got. It refers to
    // the local course, so it must be removed before Play returns. Meddle runs before Describe, so
    // an entry contains what the tick's own event did. A room that is over is still described but
    // no longer meddled with.
    const engine::Delegate<void(int32_t)> onTick = [&](int32_t) {
      if (!room->IsOver()) Meddle();
      course.push_back(Describe());
    };
    // Loading comes before the handler is added, because the handler reads room and because the
    // extra frames that a drawing device shows while loading must not add entries to the course.
    Load();
    LockstepManager::onTick.Add(onTick);
    // At most 200 turns of 0.05 s, that is 10 s of play. A stage that ends earlier gives a shorter
    // course, and then both courses must stop at the same entry.
    for (int32_t tick = 0; tick < kTicks && !room->IsOver(); ++tick) {
      frames.Send(*connection_, tick);
      Show(0.05f);
    }
    LockstepManager::onTick.Remove(onTick);
    return course;
  }

 private:
  // ---- Content

  void AddContent() {
    const std::string body = R"({"type": "Lockstep.Collision.VTTransform"},
      {"type": "Lockstep.Collision.VTColliderProxy", "fields": {"allColliderInfos": [{"colType": "Sphere"}]}},
      {"type": "SCharacterController"}, {"type": "VTCharacterMoveAgent"}, {"type": "Test.ArenaClips"},
      {"type": "Test.ArenaReceiver"}, {"type": "TimerTrigger"},
      {"type": "AIBehaviors", "fields": {"states": ["."], "triggers": ["."]}})";
    // The shared body goes in as an argument, not as part of the format, so its braces aren't
    // doubled. Both characters get a state named "Dead", but of different types. ShowAvatar relies
    // on the one of Twin.
    const auto add = [&](const char* name, const char* state, const char* type) {
      const std::string own =
          Format(R"({{"type": "{0}", "fields": {{"name": "Dead"}}}}, {{"type": "{1}"}})", state, type);
      bundles_.Add(ResourceType::Character, name,
                   Format(R"({{"name": "{0}", "components": [{1}, {2}]}})", name, body, own));
    };
    add("Boar", "Test.ArenaIdle", "Monster");
    add("Twin", "DeadStateEx", "Player");
    // An effect has parts that are named like those of the stage.
    std::string parts;
    // For i = 3 this appends a child Part3 at (3, 0, 1). A lookup by name that took it for the
    // stage's Part3 would thus find another place, and the courses would differ.
    for (int32_t i = 0; i < kNames; ++i) {
      parts += Format(R"({0}{{"name": "Part{1}", "position": [{1}, 0, 1]}})", i == 0 ? "" : ", ", i);
    }
    bundles_.Add(ResourceType::Effect, "Sparks", R"({"name": "Sparks", "children": [)" + parts + "]}");
    // ID 7 is the monster that the reply in AddSlots asks for, and the prefab is the Boar bundle
    // added above. Changing one of them means changing the others.
    MonsterDataManager::InitMonsterData(Table("{{monsterID = 7, tag = 'A', prefab = 'Boar'}}"));
    MonsterDataManager::InitMonsterDataHP(Table("{{tag = 'A', level1 = 100}}"));
    roar_.name = "Roar";
    roar_.length = 1;
  }

  // Fills the slots that scripts fill in the game. Without a picture the screen needn't turn dark.
  void AddSlots() {
    // Plays the server and answers within the call itself. For Point0 the text becomes {handlerID
    // = 'Point0', commandType = 1, monsterData = {monsterInfos = {...}}} with the boar twice in
    // the inner list. Lua accepts the comma left after the second one.
    LuaFunctionHelper::StrictlyMonitorNetRequest = [this](std::string, std::string handlerID, int32_t) {
      const std::string boar = "{monsterID = 7, level = 1},";
      room->OnReceiveRoomCommand(
          Table(Format("{{handlerID = '{0}', commandType = 1, monsterData = {{monsterInfos = {{{1}{1}}}}}}}",
                       handlerID, boar)));
    };
    // With a view, whatever waits for the dark screen goes on at once, in the same call, so no
    // fade has to be timed. The action passed for fading out is dropped.
    if (draws_) {
      LuaFunctionHelper::FadeInBlackScreen = [](const LuaFunctionHelper::Action& dark) { dark(); };
      LuaFunctionHelper::FadeOutBlackScreen = [](const LuaFunctionHelper::Action&) {};
      core::Messenger::AddListener(MessengerEvents::ON_STAGE_FAIL,
                                   core::Callback<>([this] { room->PlayWinCamera({}); }));
    }
    core::Messenger::AddListener(
        MessengerEvents::TUTORIAL_EVENT,
        core::Callback<std::string>([this](const std::string&) { room->PlayCutscene(); }));
    // The lambda takes the first value and swallows the rest, so it fits callbacks with one and
    // with two arguments. Trigger 3 adds "enters 3, " to told_. As Describe prints told_, the
    // order of these messages is compared too.
    const auto note = [this](const char* what) {
      return [this, what](auto value, auto&&...) { told_ += Format("{0} {1}, ", what, value); };
    };
    core::Messenger::AddListener(MessengerEvents::ON_TRIGGER_ENTER, core::Callback<int32_t>(note("enters")));
    core::Messenger::AddListener(MessengerEvents::ON_TRIGGER_EXIT, core::Callback<int32_t>(note("leaves")));
    core::Messenger::AddListener(MessengerEvents::ON_PLAYER_CAPTURE_CENTER,
                                 core::Callback<int32_t, bool>(note("holds")));
  }

  // ---- The stage. It is the same on both devices.

  SceneObject& AddHome(const std::string& name, Transform& parent) {
    // The new object also joins homes_, so later homes that draw their parent, and parts, can end
    // up below it. Callers may use homes_.back() for the object just added.
    SceneObject& home = world.CreateBlank(name, &parent);
    home.GetTransform().SetLocalPosition(design_.Place());
    homes_.push_back(&home.GetTransform());
    return home;
  }

  // Both devices must make the same draws from design_ in the same order, so nothing here may
  // depend on draws_. Homes and cameras come before parts, which pick from them, and the links
  // between nodes come last.
  void DesignStage() {
    Transform& top = stage->GetTransform();
    homes_.push_back(&top);
    for (const char* const name : {"Yard", "Hall"}) AddHome(name, top);
    // The last home at this point is the Hall, so in about half of the stages everything below it
    // starts inactive.
    if (design_.Pick(2) == 0) homes_.back()->GetSceneObject().SetActive(false);
    for (const char* const name : {"Entrance", "Door"}) {
      SceneObject& entrance = AddHome(name, *design_.Of(homes_));
      auto& animation = entrance.AddComponent<engine::LegacyAnimation>();
      animation.playAutomatically = false;
      animation.clips = {&roar_};
      cameras_.push_back(&entrance.AddComponent<RoomCamera>());
    }
    AddHome("Victory", top).AddComponent<RoomWinCamera>();
    AddHome("CutsceneRoot", top).AddComponent<engine::CutscenePlayer>().clip = &roar_;
    SceneObject& places = world.CreateBlank("Places", &top);
    places.AddComponent<RoomPlayerPlacer>();
    for (int32_t i = 0; i < 2; ++i) {
      SceneObject& place = world.CreateBlank("Place", &places.GetTransform());
      place.GetTransform().SetPosition(design_.Place());
      place.AddComponent<VTTransform>();
    }
    for (int32_t i = 0; i < kParts; ++i) AddPart(i);
    // A configuration that isn't played has parts of the same names, and more.
    SceneObject& other = world.CreateBlank("Other", top.GetParent());
    // Part24 to Part27 exist in this configuration but not in the stage. A lookup limited to the
    // stage must miss them, and must also miss a number whose part sits on a home, since no object
    // of that name was made there.
    for (int32_t i = 0; i < kNames; ++i) {
      world.CreateBlank(NameOf(i), &other.GetTransform()).GetTransform().SetPosition(design_.Place());
    }
    // Runs after all parts exist, so a node can activate a later one, itself, or one that leads
    // back to it. The list is chosen before the target, since C++17 evaluates the object of a call
    // before its arguments, so the draws keep their order with any compiler.
    for (RoomBehavior* const node : nodes_) {
      if (design_.Pick(2) == 0) {
        (design_.Pick(2) == 0 ? node->actionsOnActivated : node->actionsOnFinished)
            .push_back({RoomBehavior::Action::Type::Activate, {design_.Of(nodes_)}});
      }
    }
  }

  static std::string NameOf(int32_t part) { return "Part" + std::to_string(part); }

  void AddPart(int32_t number) {
    Transform& home = *design_.Of(homes_);
    // Some parts are on the object of a camera or group itself.
    const bool isOnHome = &home != &stage->GetTransform() && design_.Pick(4) == 0;
    SceneObject& object = isOnHome ? home.GetSceneObject() : world.CreateBlank(NameOf(number), &home);
    if (!isOnHome) {
      object.GetTransform().SetPosition(design_.Place());
      if (design_.Pick(8) == 0) object.SetActive(false);
    }
    // Must come before AddNode, which picks from objects_: for the first part the list would still
    // be empty. A node may therefore also aim at its own object, and a home that carries several
    // parts is listed several times.
    objects_.push_back(&object);
    // Of eight draws one gives a move target, two give a body and five give a node.
    const int32_t kind = design_.Pick(8);
    if (kind == 0) return void(object.AddComponent<AIMoveTarget>());
    if (kind < 3) return AddBody(object);
    AddNode(object);
  }

  // Things that players see or touch.
  void AddBody(SceneObject& object) {
    // A home may carry several parts. It keeps its first VTTransform, and a second body is dropped
    // at the collider check below, before any further draw.
    object.GetOrAddComponent<VTTransform>();
    if (object.GetComponent<VTColliderProxy>()) return;
    // Kind 0 is a solid static wall. The others are triggers: 1 grass, 2 a capture center, 3 an
    // event trigger with an engine collider of the same radius 2, 4 a gate, 5 a treasure box.
    const int32_t kind = design_.Pick(6);
    auto& collider = object.AddComponent<VTColliderProxy>();
    collider.allColliderInfos = {Lockstep::Collision::SphereInfo(LFloat::two)};
    collider.IsTrigger = kind != 0;
    collider.IsStatic(kind == 0);
    if (kind == 0) object.SetLayer(GameLayer::ID::Wall());
    if (kind == 1) object.AddComponent<CloakGrass>();
    if (kind == 2) object.AddComponent<CaptureCenter>().detectionRadius = LFloat::three;
    if (kind == 3) {
      object.AddComponent<engine::SphereCollider>().radius = 2;
      object.AddComponent<EventTrigger>().triggerID = ++triggers_;
    }
    if (kind >= 4) AddMachine(object, kind == 4);
  }
  void AddMachine(SceneObject& object, bool isGate) {
    auto& machine = object.AddComponent<AIBehaviors>();
    object.AddComponent<ArenaClips>();
    machine.animationCallbackComponent = &object.AddComponent<ArenaReceiver>();
    // Gates and boxes get the same five states, which differ in name alone. "Closed" is first and
    // so becomes the initial state. Describe prints the current name, which shows how far a
    // machine has got.
    for (const char* const name : {"Closed", "Opening", "Opened", "Closing", "Open"}) {
      auto& state = object.AddComponent<ArenaIdle>();
      state.name = name;
      machine.states.emplace_back(&state);
    }
    machine.initialState = machine.states.front();
    machines_.push_back(&machine);
    if (isGate) {
      object.AddComponent<Gate>();
    } else {
      object.AddComponent<TreasureBox>().activeRadius = 3;
    }
  }

  template <class Node>
  Node& Add(SceneObject& object) {
    // Nodes must be added through here: DesignStage links, and Describe prints, what is in nodes_.
    auto& node = object.AddComponent<Node>();
    nodes_.push_back(&node);
    return node;
  }
  void AddNode(SceneObject& object) {
    switch (design_.Pick(9)) {
      case 0:
      case 1: {
        Add<RoomCommandBehavoir>(object).maxExecutionTimes = 1 + design_.Pick(2);
        // Two command nodes on one home share a handler. The later one then renames it, for
        // instance from Point0 to Point1, and points_ holds it twice.
        auto& point = object.GetOrAddComponent<RoomCommandHandler>();
        point.handlerID = "Point" + std::to_string(points_.size());
        world.CreateBlank("Spawn", &object.GetTransform()).GetTransform().SetLocalPosition(design_.Place());
        points_.push_back(&point);
        break;
      }
      case 2: {
        Add<RoomTransferBehaviour>(object);
        SceneObject& platform = world.CreateBlank("Platform", &object.GetTransform());
        platform.AddComponent<TransferPlatform>();
        for (int32_t i = 0; i < 2; ++i) {
          world.CreateBlank("Place", &platform.GetTransform())
              .GetTransform()
              .SetLocalPosition(design_.Place());
        }
        break;
      }
      case 3: {
        auto& node = Add<RoomEnableObjectBehavior>(object);
        node.mode = design_.Pick(3) == 0 ? RoomEnableObjectBehavior::Mode::Disable
                                         : RoomEnableObjectBehavior::Mode::Enable;
        node.objects = {design_.Of(objects_)};
        break;
      }
      case 4: {
        auto& node = Add<RoomPlayMonsterEnterCameraBehavoir>(object);
        // The same name as that of roar_, the clip on both entrances. cameras_ was filled before
        // the first part, so a pick from it finds one.
        node.cameraAnimName = "Roar";
        node.roomCamera = design_.Of(cameras_);
        break;
      }
      case 5:
        // The listener in AddSlots ignores the ID and plays the cutscene for any tutorial event.
        Add<RoomTutorialEventBehavior>(object).eventID = "Story";
        break;
      case 6:
        Add<RoomGateBehavoir>(object);
        break;
      case 7:
        Add<RoomFinishBehavoir>(object).finishType =
            design_.Pick(4) == 0 ? RoomFinishBehavoir::Type::Success : RoomFinishBehavoir::Type::Fail;
        break;
      default:
        Add<RoomMoveCameraBehavior>(object).target = &design_.Of(objects_)->GetTransform();
    }
    AddCondition(object);
  }
  void AddCondition(SceneObject& object) {
    // A node with nothing added here runs when another node's action activates it. Draw 1 needs a
    // point whose monsters can die. While there is none it falls through to a radius, which is 2
    // to 5. AddNode adds a command's point first, so that node may wait for its own monsters.
    switch (design_.Pick(4)) {
      case 0:
        return;  // waits for another node
      case 1:
        if (!points_.empty()) {
          auto& death = object.AddComponent<RbcMonsterDeath>();
          death.checkMode = RbcMonsterDeath::CheckMode::AllDead;
          death.handlers = {design_.Of(points_)};
          return;
        }
        [[fallthrough]];
      default:
        object.AddComponent<RbcRadius>().activeRadius = static_cast<float>(2 + design_.Pick(4));
    }
  }

  // Returns the name of a part, or sometimes that of a camera or group.
  std::string PickName(Chance& chance) const {
    // Starts at 1 to leave out homes_[0], the stage itself. With the seven homes of DesignStage
    // the draw gives 1 to 28, and 1 to 6 name a home, so about one name in five isn't that of a
    // part.
    const int32_t home = 1 + chance.Pick(4 * static_cast<int32_t>(homes_.size()));
    return home < std::ssize(homes_) ? homes_[static_cast<size_t>(home)]->GetSceneObject().GetName()
                                     : NameOf(chance.Pick(kNames));
  }

  // ---- The match

  void Load() {
    for (const char* const name : {"Ann", "Ben"}) {
      Player& player = AddPlayer<VTMoveAgentAI>(name, V(0, 0, 0), static_cast<int32_t>(players.size()) + 1);
      player.statusEffectOnRelive.clear();
      // Meddle enters states by these names and casts the one called "Walk" to PatrolPointStateEx
      // without a check, so name and type must stay together.
      AddState<ArenaIdle>(player, "Idle", 20);
      AddState<PatrolPointStateEx>(player, "Walk", 20, "Loop", LFloat::two);
      AddState<FindAIMoveTargetState>(player, "Find", 20, "Loop", LFloat::two);
      AddState<PlayerMoveToState>(player, "MoveTo", 20, "Loop", LFloat::two);
    }
    // The devices belong to different players, so a simulation that treats the local player in a
    // special way shows up as a difference.
    battleValues.selfPlayerID = draws_ ? 1 : 2;
    Open([this] {
      if (!draws_) return;
      // The connection breaks while the device loads.
      for (int32_t i = own_.Pick(4); i > 0; --i) Decorate();
      Show(0.3f);
      room->InitRoom(Table("{battleConfig = 'Stage'}"));
      Show(0.1f);
    });
  }

  // Runs frames for so many seconds.
  void Show(float seconds) {
    // A drawing device cuts the same time into one to four frames. With 0.05 s and three frames
    // the world gets the full time, but the clock gains 3 times 16 ms, 48 in all, as the division
    // drops the rest. The other device makes no draw from own_.
    const int32_t count = draws_ ? 1 + own_.Pick(4) : 1;
    for (int32_t i = 0; i < count; ++i) {
      clock_.Advance(std::chrono::milliseconds(static_cast<int32_t>(seconds * 1000) / count));
      world.Frame(seconds / static_cast<float>(count));
      if (!draws_) continue;
      BattleView::UpdateEffects();
      BattleView::UpdateCamera(false);
      if (own_.Pick(6) == 0) Decorate();
    }
  }

  // Does what scripts, fights and the server do in a tick, on all devices alike.
  void Meddle() {
    // Player, name and place are drawn before the event is chosen, even if it doesn't need them.
    // Of 20 draws, the last three do nothing.
    Player& player = *events_.Of(players);
    const std::string part = PickName(events_);
    const engine::Vector3 place = events_.Place();
    switch (events_.Pick(20)) {
      case 0:
        static_cast<PatrolPointStateEx&>(*player.GetStateByName("Walk")).targetName = part;
        // Goes by way of Idle, so that a player who is already in "Walk" leaves it and enters it
        // again with the new target.
        Enter(player, "Idle");
        return Enter(player, "Walk");
      case 1:
        return Enter(player, "Find");
      case 2:
        return Run("CharacterHelper.SetTransform(CharacterHelper.GetPlayerObjByID({0}), '{1}')", player,
                   part);
      case 3:
        return Run("CharacterHelper.MoveToNPC(CharacterHelper.GetPlayerObjNameByID({0}), '{1}', nil)", player,
                   part);
      case 4:
        return script_bridge::EnableSceneObject(part, events_.Pick(3) != 0);
      case 5:
        return player.PlayFX("Sparks");
      case 6:
      case 7:
      case 8:
        return KillOne();
      case 9:
      case 10:
      case 11:
      case 12:
        return player.moveAgent()->TeleportAnyway(Lockstep::Math::LMathExtension::ToLVector3(place));
      case 13:
      case 14:
      case 15:
      case 16:
        return AskForPlaces(player.GetTransform(), events_.Of(objects_)->GetTransform(), place);
      default:
        return;
    }
  }
  // Has a script put the part somewhere, or the hero there, and ask where it is now.
  void AskForPlaces(Transform& hero, Transform& part, engine::Vector3 place) {
    // The last four change the parent. What stands below a camera's object never begins to take part.
    const int32_t deed = events_.Pick(CanTakePart(part.GetSceneObject()) ? 9 : 5);
    // The order is that of the parameters of the Lua function below. Lua counts from 1, so deed 0
    // is sent as 1 and picks the first entry of deeds.
    const engine::Value arguments[] = {engine::Value::Of(&hero), engine::Value::Of(&part),
                                       engine::Value::Of(&stage->GetTransform()), engine::Value::Of(place),
                                       engine::Value::Of(static_cast<double>(1 + deed))};
    // What the script reads back joins told_, so both devices must also give scripts the same
    // answers. Nine significant digits are enough to tell any two 32-bit floats apart.
    told_ += lua.DoString(R"(
      local function Text(v) return (' %.9g %.9g %.9g'):format(v.x, v.y, v.z) end
      local deeds = {
        function(hero, part) part.position = hero.position end,
        function(hero, part, _, place) part.localPosition = place end,
        function(hero, part) part.eulerAngles = hero.eulerAngles end,
        function(hero, part) part:LookAt(hero.position) end,
        function(hero, part) hero.position = part.position end,
        function(hero, part) part:SetParent(hero) end,
        function(hero, part) part:SetParent(hero, false) end,
        function(hero, part, stage) part.parent = stage end,
        function(hero, part) RoomStatic.AttachToScene(part.gameObject, '') end,
      }
      return function(hero, part, stage, place, deed)
        deeds[deed](hero, part, stage, place)
        return part.gameObject.name .. Text(part.position) .. Text(part.eulerAngles) .. Text(part.forward) ..
          Text(part.localPosition) .. Text(hero.position) .. ', '
      end)",
                          "stages")
                 .at(0)
                 .To<engine::ScriptFunction>()
                 .CallOne(arguments)
                 .ToText();
  }
  void Run(const char* script, const Player& player, const std::string& part) {
    lua.DoString(Format(script, player.playerID(), part), "stages");
  }
  void KillOne() {
    // Takes the first living monster, so the room must list its characters in the same order on
    // both devices. Without such a monster nothing happens.
    const auto fighters = room->GetFightableCharacters();
    const auto found = std::ranges::find_if(
        fighters, [](const auto& fighter) { return fighter && fighter->isMonster() && !fighter->isDead; });
    if (found != fighters.end()) (*found)->Kill(false);
  }

  // Shows things on this device alone.
  void Decorate() {
    // Draws from own_ alone: one draw from events_ here would shift all later events of this
    // device. Nothing done below may show in Describe.
    SceneObject& object = *own_.Of(objects_);
    const std::string part = PickName(own_);
    switch (own_.Pick(6)) {
      case 0: {  // an animation
        // Moves just objects without a VTTransform, as an animation of plain scenery would.
        if (object.GetComponent<VTTransform>()) return;
        object.GetTransform().SetLocalPosition(own_.Place());
        return;
      }
      case 1: {
        // Bears the name of a part or home and hangs below an object of the stage, so lookups by
        // name in the simulation must pass over it.
        SceneObject& sign = world.CreateBlank(part);
        sign.GetTransform().SetPosition(own_.Place());
        world.Place(sign, &object.GetTransform());
        return;
      }
      case 2: {
        SceneObject& lamp = world.CreateBlank(part);
        // An engine collider that follows a player. It must not set off the event triggers, which
        // have engine colliders as well.
        lamp.AddComponent<engine::SphereCollider>().radius = 3;
        world.Place(lamp, &own_.Of(players)->GetTransform());
        return;
      }
      case 3:  // before the match, scripts switch objects of the stage on all devices
        if (loop_->HasStarted()) script_bridge::EnableSceneObject(part, own_.Pick(2) == 0);
        return;
      default:
        ShowAvatar(object.GetTransform());
    }
  }
  void ShowAvatar(Transform& place) {
    // The avatar gets the ID of one of the two real players and then enters "Dead". If the
    // simulation took it for that player, the courses would part.
    const engine::Value arguments[] = {engine::Value::Of(&place),
                                       engine::Value::Of(static_cast<double>(1 + own_.Pick(2)))};
    lua.DoString(R"(return function(place, id)
        CharacterHelper.CreateUIAvatar(place, 'Twin', 0, function(avatar)
          CharacterHelper.SetPlayerInfoByCharacter(avatar, {playerID = id, maxHP = 50, faction = 2}, {})
          CharacterHelper.ChangeStateByNameByCharacter(avatar, 'Dead')
        end)
      end)",
                 "stages")
        .at(0)
        .To<engine::ScriptFunction>()
        .CallOne(arguments);
  }

  std::string Describe() {
    // told_ is never emptied, so a message that differs once shows in all later entries too.
    std::string text = "told: " + told_ + '\n';
    for (const auto& player : players) {
      const Interactive* const near = player->GetCurrentInteractiveObject().Get();
      text += Format("in {0} grasses, near {1}\n", player->GetInGrassCount(), near ? near->ClassName() : "");
    }
    for (const SceneObject* const object : objects_) {
      // Asks for the simulated pose, since Decorate may have moved the scene transform on this
      // device. Raw fixed-point values keep rounding from hiding a small difference.
      const LVector3 at = Lockstep::Collision::SimulatedPose(object->GetTransform()).GetPosition();
      text += Format("{0} at {1}, {2}\n", object->GetName(), at.x.RawValue(), at.z.RawValue());
    }
    for (const RoomBehavior* const node : nodes_) {
      text += Format("{0} of {1}: {2}{3}\n", node->GetType().GetShortName(), node->GetSceneObject().GetName(),
                     node->IsRunning() ? "runs " : "", node->IsActivated() ? "acts" : "");
    }
    for (const RoomCommandHandler* const point : points_) {
      text += Format("{0}: {1} {2}\n", point->handlerID, point->GetRequestCount(),
                     point->isFinished() ? "finished" : "");
    }
    for (const AIBehaviors* const machine : machines_) {
      const BaseState* const state = machine->GetCurrentState();
      text += Format("{0}: {1}\n", machine->GetSceneObject().GetName(), state ? state->name : "");
    }
    return text + loop_->GetBattleText();
  }

  const bool draws_;
  Chance design_;  // of the stage
  Chance events_;  // in ticks
  Chance own_;     // on this device alone
  // Must stay declared before replace_, which is constructed from it and so has to be destroyed
  // first.
  engine::SteppedClock clock_;
  const engine::ServiceStandIn<engine::Clock> replace_;
  VTPackSystem::BattleBundles bundles_{world};
  engine::AnimationClip roar_;
  std::shared_ptr<TestConnection> connection_ = std::make_shared<TestConnection>();
  engine::Ref<LockstepManager> loop_;
  std::string told_;  // what the stage has told scripts

  // These lists don't own what they point to: the objects and components were created in the
  // world.
  std::vector<Transform*> homes_;
  std::vector<SceneObject*> objects_;
  std::vector<RoomCamera*> cameras_;
  std::vector<RoomBehavior*> nodes_;
  std::vector<RoomCommandHandler*> points_;
  std::vector<AIBehaviors*> machines_;
  int32_t triggers_ = 0;
};

}  // namespace

// The Device made in play is a temporary, destroyed when the lambda returns, so the first is torn
// down before the second is built. They share the SharedFrames object and nothing else made here
// but the log. A failure names the seed, which STAGES can then replay alone.
TEST(RandomStages, PlayAlikeWithAndWithoutAPicture) {
  ForEachSeed("STAGES", 20, [](int32_t seed) {
    engine::LogCapture log;
    SharedFrames frames;
    const auto play = [&](bool draws) {
      return std::make_unique<Device>(static_cast<uint32_t>(seed), draws)->Play(frames);
    };
    // Either device may be the one whose changes arrive first.
    const bool leads = seed % 2 == 0;
    const std::vector<std::string> course = play(leads);
    EXPECT_EQ(Compare(course, play(!leads)), "") << "stage " << seed;
  });
}

}  // namespace battle
