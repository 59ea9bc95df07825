/*
 * Gathers an object's components once at creation and passes later calls on to them. A tick runs
 * the attack controller and then the state machine, while calls that show, hide, carry or enable
 * the object loop over the gathered lists. Spawning switches the parts on, and despawning ends the
 * states before it clears what they left behind. `OnCreated` must come first, as other methods use
 * the transform without a check.
 */
#include "lockstep/objects/GameplayObject.h"

#include <algorithm>

#include "collision/VTPhysicsManager.h"
#include "core/OnlyShown.h"
#include "lockstep/loop/LockstepManager.h"
#include "lockstep/loop/Tick.h"

namespace battle {
namespace {

// Overwrites the list instead of adding to it, so a repeated call drops parts that are gone.
template <class T>
void Collect(const engine::SceneObject& object, std::vector<engine::Ref<T>>& parts) {
  const std::vector<T*> found = object.GetComponentsInChildren<T>();
  parts.assign(found.begin(), found.end());
}

template <class T>
void EnableAll(const std::vector<engine::Ref<T>>& parts, bool enabled) {
  // Loops by index, as callbacks may change the list.
  for (size_t i = 0; i < parts.size(); ++i) {
    if (parts[i]) parts[i]->SetEnabled(enabled);
  }
}

}  // namespace

void GameplayObject::Describe(engine::TypeBuilder<GameplayObject>& type) {
  engine::AddTypes<core::OnlyShown, MarkScope, AIBehaviors, AttackController, Renderer, EngineCollider,
                   VTTransform, VTColliderProxy>();
  type.Base<ResourceOwner>();
}

// ---- Start and end

void GameplayObject::OnCreated() {
  isOnlyShown_ = core::OnlyShown::Covers(*this);
  // An object that is only shown keeps 0 and leaves the counter alone, so it doesn't shift the
  // numbers of the simulated objects.
  if (!isOnlyShown_) objID_ = battleValues.globalObjID++;
  engine::SceneObject& object = GetSceneObject();
  Collect(object, renderers_);
  Collect(object, colliders_);
  Collect(object, vtColliders_);
  fsm_ = object.GetComponent<AIBehaviors>();
  transform3D_ = &object.GetOrAddComponent<VTTransform>();
  attackController_ = object.GetComponent<AttackController>();
  if (attackController_) attackController_->Reset();
  if (attackController_) attackController_->DoAwake();
  visible_ = isShown_ = true;
}

void GameplayObject::OnSpawned(engine::ObjectPool&) {
  EnableRender(true);
  EnableCollider(true);
  // The initial state is entered in the first step, when the object has been set up.
  if (fsm_) fsm_->SetActive(true);
}

void GameplayObject::OnDespawned(engine::ObjectPool&) {
  // Must come before the clearing below: leaving a state may enter another one, and the effects,
  // actions and marks that this adds have to go too.
  if (fsm_) fsm_->Retire();
  LeaveCollisionWorld();
  ClearFXs();
  ClearStateGlobalAction();
  // World marks stay, as other objects share them.
  stateLocalMarks_.clear();
}

void GameplayObject::OnDestroyed() {
  ResourceOwner::OnDestroyed();
  // Needed for an object that is destroyed without returning to its pool first.
  LeaveCollisionWorld();
}

void GameplayObject::LeaveCollisionWorld() {
  for (const auto& collider : vtColliders_) {
    if (collider && collision::VTPhysicsManager::instance)
      collision::VTPhysicsManager::instance->RemoveCollider(*collider);
  }
  // Otherwise a reused object would start its next life by asking for its removal.
  IsDestroy = false;
}

// ---- Parts

void GameplayObject::OnFixedUpdate() {
  if (attackController_) attackController_->DoUpdate(kTick);
  if (fsm_) fsm_->OnFixedUpdate();
}

// The flags differ after `ShowOnScreen` alone. With `visible_` true and `isShown_` false, an
// online match gets true, the value that doesn't depend on the device; offline or without a
// manager the result is false.
bool GameplayObject::IsVisible() const {
  if (visible_ == isShown_) return visible_;
  const LockstepManager* const loop = LockstepManager::Instance.Get();
  return loop && loop->IsOnline() ? visible_ : isShown_;
}

void GameplayObject::EnableRender(bool enabled) {
  visible_ = enabled;
  ShowOnScreen(enabled);
}

void GameplayObject::ShowOnScreen(bool shown) {
  isShown_ = shown;
  EnableAll(renderers_, shown);
}

void GameplayObject::EnableCollider(bool enabled) {
  EnableAll(colliders_, enabled);
  EnableAll(vtColliders_, enabled);
}

// `vtColliders_` is filled in `OnCreated` alone, so a collider added to the object later isn't
// marked.
void GameplayObject::IsCarried(bool carried) {
  isCarried_ = transform3D_->isSeated = carried;
  for (const auto& collider : vtColliders_) {
    if (collider) collider->isCarried = carried;
  }
}

// Builds the list anew, so inactive renderers that `AddRenderers` had put there drop out.
void GameplayObject::OnRendererUpdated() {
  Collect(GetSceneObject(), renderers_);
  EnableAll(renderers_, isShown_);
}

void GameplayObject::AddRenderers(const engine::SceneObject& part) {
  std::erase(renderers_, nullptr);  // those of earlier parts
  for (Renderer* const renderer : part.GetComponentsInChildren<Renderer>(true)) {
    // Follows `isShown_` and not `visible_`, so a new part matches what this device shows.
    renderer->SetEnabled(isShown_);
    renderers_.emplace_back(renderer);
  }
}

// ---- Global actions and marks

void GameplayObject::RegisterStateGlobalAction(std::shared_ptr<GlobalAction> action) {
  const std::string& name = action->GetActionName();
  if (!name.empty() && !ContainsStateGlobalAction(name)) stateGlobalActions_.push_back(std::move(action));
}

void GameplayObject::UnregisterStateGlobalAction(std::string_view name) {
  const auto found = std::ranges::find(stateGlobalActions_, name, &GlobalAction::GetActionName);
  if (found == stateGlobalActions_.end()) return;
  // Out of the list before `Stop` runs, so that `Stop` may change the list; the local pointer
  // keeps the action alive meanwhile.
  const auto action = std::move(*found);
  stateGlobalActions_.erase(found);
  action->Stop();
}

void GameplayObject::ClearStateGlobalAction() {
  // The member is empty before the first `Stop`, so an action registered meanwhile goes into the
  // new list and isn't stopped here.
  for (const auto& action : std::exchange(stateGlobalActions_, {})) action->Stop();
}

bool GameplayObject::ContainsStateGlobalAction(std::string_view name) const {
  return std::ranges::find(stateGlobalActions_, name, &GlobalAction::GetActionName) !=
         stateGlobalActions_.end();
}

void GameplayObject::RemoveStateGlobalMark(std::string_view mark, MarkScope scope) {
  std::vector<std::string>& marks = Marks(scope);
  const auto found = std::ranges::find(marks, mark);
  // Erases one entry only: after a, b, a loses one a, the mark a is still set.
  if (found != marks.end()) marks.erase(found);
}

bool GameplayObject::ContainsStateGlobalMark(std::string_view mark, MarkScope scope) const {
  const auto& marks = scope == MarkScope::World ? stateWorldMarks : stateLocalMarks_;
  return std::ranges::find(marks, mark) != marks.end();
}

// ---- Dumps

void GameplayObject::Dump(engine::JsonObject& json) {
  if (IsProjectile()) json.Set("objID", objID_);
  const LVector3 position = transform3D_->position();
  // Raw fixed-point integers avoid rounding, so equal numbers mean equal positions.
  json.Set("x", position.x.RawValue());
  json.Set("y", position.y.RawValue());
  json.Set("z", position.z.RawValue());
  if (fsm_) fsm_->Dump(json);
}

void GameplayObject::DumpBuffer(std::string& text) {
  // `AIBehaviors::DumpBuffer` sets its change count back to 0, so a second call in the same tick
  // writes different text for a projectile.
  if (IsProjectile() && fsm_) fsm_->DumpBuffer(text);
  const LVector3 position = transform3D_->position();
  const auto rotation = transform3D_->rotation();
  text += engine::Format("pos:({0},{1},{2}) ", position.x.RawValue(), position.y.RawValue(),
                         position.z.RawValue());
  text += engine::Format("rot:({0},{1},{2}) ", rotation.x, rotation.y, rotation.z);
}

}  // namespace battle
