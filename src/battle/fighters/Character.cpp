/*
 * Carries a character through its life in the simulation: creation, ticks, return to the pool or
 * destruction. Creation gathers the components that later steps use, and each tick passes from the
 * base class to movement, status effects and resilience. On the way out, status effects end before
 * the state machine is left, because they may still act on it. Locks, layers and the links between
 * superior and followers are shared state that other code changes through the methods here.
 */
#include "battle/fighters/Character.h"

#include "battle/data/GameGlobalSettings.h"
#include "battle/data/GameLayer.h"
#include "battle/fighters/CharacterColliderComponent.h"
#include "battle/fighters/Player.h"
#include "battle/fighters/ports/Battlefield.h"
#include "collision/ColliderLookup.h"
#include "core/FixedPointFields.h"
#include "core/SceneOperations.h"
#include "engine/As.h"
#include "engine/Instantiate.h"
#include "engine/ObjectPool.h"
#include "engine/World.h"
#include "engine/base/Log.h"
#include "lockstep/loop/Battle.h"
#include "lockstep/loop/Tick.h"
#include "lockstep/states/AnimationBasedState.h"

namespace battle {

void Character::Describe(engine::TypeBuilder<Character>& type) {
  using Self = Character;
  engine::Registry::Add<CharacterColliderComponent>();
  type.Base<NetObject>();
  type.Fields<&Self::resilience, &Self::breakResilienceState, &Self::shadowPrefab, &Self::attackRangePrefab,
              &Self::shadowOffset, &Self::shadowScale, &Self::enablePlanarShadow,
              &Self::projectileLaunchPoint>()
      .InertFields<&Self::characterColliders, &Self::characterDefenceColliders, &Self::skillRangePrefab>();
}

// ---- Creation and end

void Character::OnCreated() {
  NetObject::OnCreated();
  fxScale_ = engine::Vector3::One();
  engine::SceneObject& object = GetSceneObject();
  // `bodyRadius` is the float copy of the fixed-point `bodyLRadius`.
  bodyLRadius = CommonExtern::GetVTColliderRadius(object);
  bodyRadius = bodyLRadius.ToFloat();
  if (EffectTemplates::current) {
    effectRepository_ = EffectTemplates::current->BuildRepository(object, effectRepositoryFlag());
  }
  statusController_ = object.GetComponent<StatusHolder>();
  faceController_ = object.GetComponentInChildren<FaceAnimation>(true);
  moveAgent_ = object.GetComponent<VTCharacterMoveAgent>();
  if (moveAgent_) moveAgent_->DoAwake();
  // Tested after `DoAwake`. A missing controller is only logged, and the creation goes on.
  if (moveAgent_ && !moveAgent_->controller()) {
    engine::Log::Error("{0} is needed for character [{1}] to move", "SCharacterController", object.GetName());
  }
  CreateShadowAndRanges();
  if (statusController_) statusController_->owner = this;
  // The configured resilience is the full value to which `ResetResilience` returns.
  maxResilience = resilience;
  superior_ = this;  // a character that follows nobody is its own superior
}

void Character::CreateShadowAndRanges() {
  // The copied shadow is the alternative to the planar one, so a character gets at most one of
  // them here.
  if (!enablePlanarShadow && shadowPrefab) {
    shadow_ = AttachCopy(shadowPrefab.Get())->GetComponent<CharacterShadow>();
    if (shadow_) shadow_->Setup(*this, shadowOffset, shadowScale);
  }
  // Ranges start hidden. Without an original the reference stays empty.
  const auto makeRange = [&](const engine::Ref<engine::SceneObject>& original) {
    engine::SceneObject* const range = AttachCopy(original.Get());
    if (range) range->SetActive(false);
    return engine::Ref<engine::SceneObject>(range);
  };
  atkRange = makeRange(attackRangePrefab);
  sklRange = makeRange(skillRangePrefab);
}

engine::SceneObject* Character::AttachCopy(const engine::SceneObject* original) {
  if (!original) return nullptr;
  engine::SceneObject& copy = engine::Instantiate(*original);
  CommonExtern::AttachToParent(copy.GetTransform(), GetTransform(), core::AttachScaleMode::Identify);
  return &copy;
}

void Character::OnStarted() {
  NetObject::OnStarted();
  // The layer itself doesn't change here, but parts on layer 0 take over the body's. This must
  // precede `ShareLayer`, which picks colliders by comparing their object's layer with the body's.
  MoveToLayer(GetSceneObject().GetLayer());
  ShareLayer(GetSceneObject());
}

void Character::OnSpawned(engine::ObjectPool& pool) {
  NetObject::OnSpawned(pool);
  // `Release` uses this key to give the object back; an empty one makes it destroy the object
  // instead.
  inPoolName = pool.GetKey();
  onSpawned();
}

void Character::OnDespawned(engine::ObjectPool& pool) {
  UnintUI();
  // Remove status effects first: when they end, they may still change the character's state.
  if (statusController_) statusController_->RemoveAllStatuses();
  NetObject::OnDespawned(pool);
  // Scripts may have given orders when they heard of the last states.
  orders.Drop();
  // Also makes this character its own superior again.
  if (superior_ && superior_ != this) superior_->RemoveSubordinate(this);
  // The list is emptied before the followers are told. One that has joined another superior
  // meanwhile keeps it.
  for (const auto& follower : std::exchange(subordinates, {})) {
    if (follower && follower->superior_ == this) follower->SetSuperior(nullptr);
  }
}

void Character::OnDestroyed() {
  UnintUI();
  if (statusController_) statusController_->RemoveAllStatuses();
  NetObject::OnDestroyed();
}

void Character::Release() {
  // Comes before the choice below, so the weapons go whether the character is pooled or destroyed.
  if (auto* const assembly = GetComponent<ModelAssembly>()) assembly->DestroyWeapons();
  if (!inPoolName.empty()) {
    engine::ObjectPool::Release(inPoolName, GetSceneObject());
    return;
  }
  // Leave the state, as it may hold opponents or have claimed pickups. Remove status effects first: when they
  // end, they may still change the character's state.
  if (statusController_) statusController_->RemoveAllStatuses();
  if (fsm()) fsm()->Retire();
  engine::Service<engine::World>().Destroy(GetSceneObject());
}

// ---- A tick

// Checks `Lives` after each step, since a state or effect that ends may release the character. The first
// check skips a character that was released earlier in the same tick.
void Character::OnFixedUpdate() {
  if (!Lives()) return;
  // Record the position in the first tick: earlier positions differ between clients.
  if (!initialPosition) initialPosition = transform3D()->position();
  NetObject::OnFixedUpdate();
  if (!Lives()) return;
  if (moveAgent_) moveAgent_->DoUpdate(kTick);
  if (statusController_) statusController_->OnFixedUpdate();
  if (!Lives()) return;
  CheckResilienceRevertInterval();
  // A locked character still gets the steps above; only its forward movement is left out.
  if (!locked && simulateMove) SimulateMove();
}

void Character::SimulateMove() {
  if (moveAgent_) moveAgent_->Move(transform3D()->forward() * (movementSpeed * kTick));
}

engine::Vector3 Character::SimulatedPosition() const {
  return transform3D()->FloatPosition();
}

// A lock that lasts beyond the end of the match doesn't count.
bool Character::IsHeldIdle() const {
  return locked && !IsMatchOver();
}

// Locks are counted: after two locks and one unlock the count is 1 and the character stays locked.
// It can't fall below 0, so a surplus unlock doesn't cancel a later lock.
void Character::LockCharacter(bool lock) {
  freezeCount = std::max(0, freezeCount + (lock ? 1 : -1));
  UpdateLock();
}

// A flag, not a count: one call with false ends this lock, however often it was set. Locks counted
// in `freezeCount` remain.
void Character::LockCharacterAI(bool lock) {
  isHeldByRoom = lock;
  UpdateLock();
}

// Either source is enough to lock. `OnLocked` or `OnUnlocked` runs on each call, not only when
// `locked` changes, so both must bear repetition.
void Character::UpdateLock() {
  locked = isHeldByRoom || freezeCount > 0;
  if (moveAgent_) moveAgent_->Stop();
  if (locked) {
    OnLocked();
  } else {
    OnUnlocked();
  }
}

// ---- Layers

void Character::OverrideLayer(std::optional<int32_t> layer) {
  auto* const body = GetComponent<VTColliderProxy>();
  if (!body) return;
  const bool hasFloated = body->Layer() == GameLayer::ID::Float();
  // Without a given layer the body returns to `ownLayer`.
  body->Layer(layer ? layer : ownLayer);
  // Trigger areas don't notice a body that enters them on the layer "Float". When the body leaves that layer,
  // mark it as moved, so that the areas report it.
  if (hasFloated && body->Layer() != GameLayer::ID::Float()) body->IsMoved(true);
}

void Character::KeepLayer() {
  // Only the first call records the layer; later ones must not overwrite it with a layer set
  // since.
  if (ownLayer) return;
  ownLayer = GetSceneObject().GetLayer();
  OverrideLayer({});
  ShareLayer(GetSceneObject());
}

// Covers the colliders below the body that are on the body's object layer. The body's own collider
// is left to `OverrideLayer`, and parts on other layers keep theirs.
void Character::ShareLayer(engine::SceneObject& part) {
  for (auto* const collider : part.GetComponentsInChildren<VTColliderProxy>(true)) {
    const engine::SceneObject& object = collider->GetSceneObject();
    if (&object != &GetSceneObject() && object.GetLayer() == GetSceneObject().GetLayer()) {
      collider->Layer(ownLayer);
    }
  }
}

void Character::MoveToLayer(int32_t layer) {
  // Read before the move, which changes the body first.
  const int32_t old = GetSceneObject().GetLayer();
  const auto move = [=](const auto& self, engine::SceneObject& object) -> void {
    object.SetLayer(layer);
    for (const engine::Transform* const child : object.GetTransform().GetChildren()) {
      engine::SceneObject& below = child->GetSceneObject();
      // Moving from layer 8 to 9 takes along children on 8 and 0. A child on 5 stays, and so does
      // everything below it, as the descent stops there.
      if (below.GetLayer() == old || below.GetLayer() == 0) self(self, below);
    }
  };
  move(move, GetSceneObject());
}

// ---- Resilience

void Character::CheckResilienceRevertInterval() {
  // Broken resilience doesn't recover with time; it returns when the character leaves the broken
  // state, see `OnStateChanged`.
  if (resilience <= 0) return;
  revertResilienceTime += kTick.ToFloat();
  const GameGlobalSettings* const settings = GameGlobalSettings::Instance.Get();
  // Time adds up over the ticks. With an interval of 3, resilience is refilled in the first tick
  // at which the sum reaches 3, and the sum starts again.
  if (!settings || revertResilienceTime < settings->battleFormulaOptions.revertResilienceInterval) return;
  ResetResilienceRevertTime();
  ResetResilience();
}

void Character::ResetResilience() {
  resilience = maxResilience;
  OnResilienceChanged(0);
}

void Character::RestoreResilience() {
  canGoOnResilienceState = true;
  ResetResilience();
}

void Character::StratChangeResilienceState(float factor) {
  resilienceChangeFactor = factor;
  inChangeResilienceState = true;
  resilience *= factor;
  maxResilience *= factor;
}

// Scales back what is left: if 90 of 150 has dropped to 60, the result is 40 of 100. Call it only
// during a change, since the factor is 0 afterwards.
void Character::EndChangeResilienceState() {
  inChangeResilienceState = false;
  resilience /= resilienceChangeFactor;
  maxResilience /= resilienceChangeFactor;
  resilienceChangeFactor = 0;
}

void Character::ExitChangeResilienceState() {
  canGoOnResilienceState = false;
  if (inChangeResilienceState) EndChangeResilienceState();
}

void Character::OnStateChanged(BaseState* newState, BaseState* previousState) {
  NetObject::OnStateChanged(newState, previousState);
  // Characters without a `breakResilienceState` use "Injury".
  const std::string_view broken =
      breakResilienceState.empty() ? "Injury" : std::string_view(breakResilienceState);
  // Restores on leaving the broken state, not on entering it. There may be no previous state.
  if (previousState && previousState->name == broken) RestoreResilience();
}

// ---- Followers

void Character::SetSuperior(Character* character) {
  superior_ = character ? character : this;
}

void Character::AddSubordinate(Character* character) {
  if (!character || std::ranges::find(subordinates, character) != subordinates.end()) return;
  subordinates.push_back(character);
  character->SetSuperior(this);
}

void Character::RemoveSubordinate(Character* character) {
  if (!character) return;
  const auto found = std::ranges::find(subordinates, character);
  if (found != subordinates.end()) subordinates.erase(found);
  // A character that follows someone else by now keeps that superior.
  if (character->GetSuperior() == this) character->SetSuperior(nullptr);
}

void Character::SendCharacterCommand(const CharacterCommand& command) {
  // A copy, so that each receiver gets the same text whatever the handlers do to the command.
  const std::string text = command.command;
  if (command.target == CharacterCommand::Target::Superior) {
    if (superior_) superior_->onCharacterCommand(text);
    return;
  }
  // Goes by index and reads the size anew, because a handler may change the list, which would
  // invalidate iterators. References to vanished followers are removed on the way.
  for (size_t i = 0; i < subordinates.size();) {
    if (!subordinates[i]) {
      subordinates.erase(subordinates.begin() + static_cast<std::ptrdiff_t>(i));
    } else {
      subordinates[i++]->onCharacterCommand(text);
    }
  }
}

int32_t Character::GetCurrentStateAnimationFrameDiff() const {
  const auto* const state = engine::As<AnimationBasedState>(GetCurrentState());
  // States that aren't based on an animation have no difference, hence 0.
  return state ? state->animFrameDiff : 0;
}

}  // namespace battle
