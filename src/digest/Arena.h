// A battle without players or rendering: fighters walk, dash and rest among crates, and flinch when they
// touch. Digests and benchmarks run it with the real tick.
#pragma once

#include "collision/VTPhysicsManager.h"
#include "core/MathHelper.h"
#include "core/MessengerEvents.h"
#include "engine/Instantiate.h"
#include "engine/World.h"
#include "lockstep/loop/LockstepManager.h"
#include "lockstep/objects/NetObject.h"
#include "lockstep/states/CooldownBaseState.h"
#include "lockstep/states/TimerTriggers.h"

namespace digest {

using namespace battle;
using Lockstep::Collision::ColliderInfo;
using Lockstep::Collision::ECollisionEvent;
using Lockstep::Collision::EColType;
using Lockstep::Math::MathHelper;

// Has a clip for whatever name is asked, so states work without animation data. The clip's value
// is true only for "Run". Speeds are ignored and read as 1.
class ArenaClips final : public AnimationClips {
 public:
  static void Describe(engine::TypeBuilder<ArenaClips>& type) {
    type.Name("Arena.Clips").Base<AnimationClips>();
  }
  std::optional<Clip> FindClip(std::string_view name, int32_t) const override { return Clip{name == "Run"}; }
  void SetTime(std::string_view, int32_t, float) override {}
  void SetSpeed(std::string_view, int32_t, float) override {}
  float GetSpeed(std::string_view, int32_t) const override { return 1; }
};

// Takes the calls about animation states and does nothing, because nothing is rendered.
class ArenaReceiver final : public LayeredAnimationReceiver {
 public:
  static void Describe(engine::TypeBuilder<ArenaReceiver>& type) {
    type.Name("Arena.Receiver").Base<LayeredAnimationReceiver>();
  }
  void OnAnimationState(const AIAnimationState&) override {}
  void OnAnimationState(std::span<const engine::Ref<AIAnimationState>>) override {}
};

// Moves a fighter forward at the state's speed, in a random direction; far from the arena's centre, towards
// it.
class ArenaState final : public CooldownBaseState {
 public:
  static void Describe(engine::TypeBuilder<ArenaState>& type) {
    type.Name("Arena.State").Base<CooldownBaseState>();
  }
  void Init(AIBehaviors& fsm, const InitParam* param) override {
    CooldownBaseState::Init(fsm, param);
    auto& pose = *fsm.GetComponent<VTTransform>();
    // Drawn even if it isn't used, so the number of draws doesn't depend on where the fighter
    // stands.
    const LVector3 way = MathHelper::LRandomForward();
    // Beyond 15 units the way leads back through the centre: from (16, 0, 0) the fighter looks
    // along (-16, 0, 0). This vector can't be zero here.
    const bool far = pose.position().magnitude() > 15;
    pose.LookRotation(far ? -pose.position() : way);
  }
  void DoAction(AIBehaviors& fsm) override {
    CooldownBaseState::DoAction(fsm);
    auto& pose = *fsm.GetComponent<VTTransform>();
    // A negative speed moves the fighter backwards without turning it, as in "Hit".
    pose.position(pose.position() + pose.forward() * (movementSpeed * kTick));
  }
};

// Fires once the current state is finished. The cast is unchecked, so each state of the machine
// must be an `ArenaState`, as `AddState` ensures.
class ArenaDone final : public BaseTrigger {
 public:
  static void Describe(engine::TypeBuilder<ArenaDone>& type) { type.Name("Arena.Done").Base<BaseTrigger>(); }
  bool Evaluate(AIBehaviors& fsm) override {
    return static_cast<ArenaState*>(fsm.GetCurrentState())->isFinished;
  }
};

class ArenaFighter final : public NetObject {
 public:
  static void Describe(engine::TypeBuilder<ArenaFighter>& type) {
    type.Name("Arena.Fighter").Base<NetObject>();
  }
  void OnCreated() override {
    NetObject::OnCreated();
    auto& collider = *GetComponent<VTColliderProxy>();
    Listen(collider.OnTriggerEvent, &ArenaFighter::OnContact);
    // Needs the manager that Arena's constructor creates before it makes any fighter.
    collision::VTPhysicsManager::instance->AddCollider(collider);
  }
  int32_t contacts = 0;

 private:
  void OnContact(VTColliderProxy&, ECollisionEvent event) {
    // Only the start of a contact counts. Otherwise a lasting overlap could count again and
    // restart "Hit". The other collider isn't examined.
    if (event != ECollisionEvent::Enter) return;
    ++contacts;
    ChangeStateByName("Hit");
  }
};

// Registers itself as the current battle, so only one arena may exist at a time. The constructor
// fills the world, and each `Tick` then runs one frame of the lockstep loop.
class Arena final : public Battle {
 public:
  Arena(int32_t fighters, int32_t crates) {
    current = this;
    // Must come before the fighters and crates, which add their colliders to this manager.
    collision::VTPhysicsManager::New().Clear();
    engine::SceneObject& fighter = MakeFighter();
    for (int32_t i = 0; i < fighters; ++i) {
      // Rows of five, 4 units apart. Fighter 7 stands at x = 2 * 4 - 8 = 0 and z = 1 * 4 - 8 = -4.
      const engine::Vector3 place{static_cast<float>(i % 5 * 4 - 8), 0, static_cast<float>(i / 5 * 4 - 8)};
      fighters_.push_back(engine::Instantiate(fighter, place, {}).GetComponent<ArenaFighter>());
    }
    for (int32_t i = 0; i < crates; ++i) MakeCrate(i);
    core::Messenger::Broadcast(MessengerEvents::ON_STAGE_START);
  }
  // The message goes out while the world and its objects still exist, since members are destroyed
  // after this body.
  ~Arena() override {
    core::Messenger::Broadcast(MessengerEvents::ON_STAGE_COMPLETE);
    current = nullptr;
  }

  void Tick() { manager_.ExecuteOneDefaultFrame(); }
  std::span<ArenaFighter* const> GetFighters() const { return fighters_; }

  int32_t GetRealPlayerCount() const override { return 0; }
  bool ApplyInputs(int32_t, std::span<const LockstepInput>) override { return false; }
  void OnFixedUpdate() override {}
  // The other lists stay empty, because there are only fighters here.
  void GetObjects(BattleList list, std::vector<BattleObjectRef>& objects) const override {
    if (list != BattleList::Fighters) return;
    for (ArenaFighter* fighter : fighters_) objects.emplace_back(*fighter);
  }

 private:
  struct Types {
    Types() {
      engine::AddTypes<LockstepManager, ArenaClips, ArenaReceiver, ArenaState, ArenaDone, ArenaFighter,
                       DelayTrigger, TimerTrigger>();
    }
  };

  // Builds the template that the constructor copies for each fighter. All states, animations and
  // triggers are components of this one object.
  engine::SceneObject& MakeFighter() {
    engine::SceneObject& object = world_.CreateBlank("Fighter");
    auto& fsm = object.AddComponent<AIBehaviors>();
    object.AddComponent<ArenaClips>();
    fsm.animationCallbackComponent = &object.AddComponent<ArenaReceiver>();
    ArenaState& rest = AddState(fsm, "Rest", 1.0f, 0);
    ArenaState& run = AddState(fsm, "Run", 0.8f, 3);
    ArenaState& dash = AddState(fsm, "Dash", 0.5f, 9);
    ArenaState& hit = AddState(fsm, "Hit", 0.4f, -2);
    dash.cooldownable = true;
    dash.cooldownTime = LFloat::two;
    fsm.initialState = &rest;

    // Rest, dash and hit end with their state. "Run" has no such trigger: it leads to a dash after
    // a varying time or to a rest after a delay. No trigger leads to "Hit"; only `OnContact`
    // enters it.
    AddTrigger<ArenaDone>(rest, run);
    AddTrigger<ArenaDone>(dash, run);
    AddTrigger<ArenaDone>(hit, rest);
    auto& timer = AddTrigger<TimerTrigger>(run, dash);
    timer.duration = LFloat::two;
    timer.plusOrMinusDuration = LFloat::one;
    AddTrigger<DelayTrigger>(run, rest).delayTime = LFloat::four;

    object.AddComponent<VTTransform>();
    auto& collider = object.AddComponent<VTColliderProxy>();
    collider.allColliderInfos = {{LVector3::up, LFloat::half, {}, LFloat::two, EColType::Capsule}};
    // Comes after the collider, which `OnCreated` uses without a check.
    object.AddComponent<ArenaFighter>();
    return object;
  }

  // State and animation share the name. `ChangeStateByName` in `OnContact` relies on it, so
  // renaming "Hit" needs a change there too.
  static ArenaState& AddState(AIBehaviors& fsm, const char* name, float length, int32_t speed) {
    engine::SceneObject& object = fsm.GetSceneObject();
    auto& state = object.AddComponent<ArenaState>();
    auto& animation = object.AddComponent<AIAnimationState>();
    state.name = animation.name = name;
    animation.length = length;
    state.animationStates = {&animation};
    state.movementSpeed = LFloat(speed);
    fsm.states.emplace_back(&state);
    return state;
  }

  // Returns the trigger so that the caller can set its times.
  template <class T>
  static T& AddTrigger(ArenaState& from, ArenaState& to) {
    auto& trigger = from.GetSceneObject().AddComponent<T>();
    trigger.transitionState = &to;
    from.triggers.emplace_back(&trigger);
    return trigger;
  }

  void MakeCrate(int32_t number) {
    engine::SceneObject& object = world_.CreateObject("Crate");
    // The factor runs from 4 to 19 and then repeats: crate 17 gets 5. The position is set before
    // the collider is added to the manager.
    object.AddComponent<VTTransform>().position(MathHelper::LRandomForward() * LFloat(4 + number % 16));
    auto& collider = object.AddComponent<VTColliderProxy>();
    // Even numbers get boxes aligned to the axes, odd ones boxes that can be rotated, so both
    // kinds are tested.
    collider.allColliderInfos = {
        {{}, {}, LVector3::one, {}, number % 2 == 0 ? EColType::AABB : EColType::OBB}};
    collider.IsStatic(true);
    collision::VTPhysicsManager::instance->AddCollider(collider);
  }

  // The order of these members matters: the types must be registered before the world creates the
  // manager's component. The pointers in `fighters_` refer to objects of `world_`.
  Types types_;
  engine::World world_;
  LockstepManager& manager_ = world_.CreateObject("Lockstep").AddComponent<LockstepManager>();
  std::vector<ArenaFighter*> fighters_;
};

}  // namespace digest
