/*
 * Runs the timed parts of one effect. Init resets the clock and works out when the effect ends,
 * then each DoUpdate passes the frame time to Step, which creates, places, shows and later hides
 * each part. DestroyReal hides the copies but keeps them, so the next Init and its updates reuse
 * them.
 */
#include "view/effects/EffectSequencer.h"

#include "battle/data/GameLayer.h"
#include "collision/VTPhysicsManager.h"
#include "core/SceneOperations.h"
#include "engine/Instantiate.h"
#include "math/LVector3.h"

namespace battle {

using Lockstep::Math::LFloat;
using Lockstep::Math::LVector3;

namespace {

constexpr float kAboveGround = 0.2f;

// Accepts a null object, and does nothing if the state already fits. Step relies on this, as it
// hides an expired part again in every later frame.
void SetActive(const engine::Ref<engine::SceneObject>& object, bool active) {
  if (object && object->IsActiveSelf() != active) object->SetActive(active);
}

}  // namespace

void EffectSequencer::ExplosionPart::Describe(engine::TypeBuilder<ExplosionPart>& type) {
  using P = ExplosionPart;
  type.Fields<&P::gameObject, &P::delay, &P::lifeTime, &P::loop, &P::offset, &P::rotation>();
}

void EffectSequencer::Describe(engine::TypeBuilder<EffectSequencer>& type) {
  using S = EffectSequencer;
  // `placeOnGround` isn't registered here: FXManager sets it before each Init.
  type.Base<Component>().Fields<&S::noneParticleEffects, &S::keepScaleOnCreate, &S::cloaking>();
}

void EffectSequencer::Init() {
  // A repeated call changes nothing until DestroyReal or OnDestroyed clears the flag, so a running
  // effect keeps its clock.
  if (std::exchange(inited_, true)) return;
  loop_ = false;
  time_ = 0;
  lifeTime_ = DEFAULT_EXTRA_LIFETIME;
  for (ExplosionPart& part : noneParticleEffects) {
    SetActive(part.effect, false);
    part.time = 0;
    part.init = false;
    loop_ |= part.loop;
    const float end = part.delay + part.lifeTime;
    // Parts that end at 1.0 and then 3.0 seconds raise the value from 0.2 to 1.2 and then to 3.2.
    if (end > lifeTime_) lifeTime_ = end + DEFAULT_EXTRA_LIFETIME;
  }
}

bool EffectSequencer::DoUpdate(float delta) {
  if (!inited_) return true;
  for (ExplosionPart& part : noneParticleEffects) Step(part, delta);
  time_ += delta;
  return time_ < lifeTime_ || loop_;
}

void EffectSequencer::Step(ExplosionPart& part, float delta) {
  part.time += delta;
  if (part.lifeTime <= 0) return;
  if (part.init) {
    // `time` was set back to 0 when the part appeared, so the lifetime excludes the delay. With a
    // delay of 0.5 and a lifetime of 1, the part hides about 1.5 seconds after the start.
    if (part.time >= part.lifeTime && !part.loop) SetActive(part.effect, false);
  } else if (part.time >= part.delay) {
    if (!part.effect) part.effect = CreateEffect(part, false);
    if (part.effect) Place(part);
    SetActive(part.effect, true);
    part.time = 0;
    // Set even if there is no template, so creation isn't tried again in every frame.
    part.init = true;
  }
}

engine::SceneObject* EffectSequencer::CreateEffect(const ExplosionPart& part, bool preload) {
  if (!part.gameObject) return nullptr;
  engine::SceneObject& effect = engine::Instantiate(*part.gameObject);
  engine::Transform& transform = effect.GetTransform();
  // Read before the change of parent, so that the copy can get its template's local scale back
  // afterwards.
  const engine::Vector3 scale = transform.GetLocalScale();
  transform.SetParent(&GetTransform());
  CommonExtern::SetLayerIncludeChildren(effect, GetSceneObject().GetLayer());
  if (keepScaleOnCreate) transform.SetLocalScale(scale);
  if (preload) {
    // The part may have a sequencer of its own, whose parts are then created too.
    if (auto* const own = effect.GetComponent<EffectSequencer>()) own->PreloadFXs();
  }
  return &effect;
}

void EffectSequencer::Place(const ExplosionPart& part) const {
  engine::Transform& transform = part.effect->GetTransform();
  transform.SetLocalPosition(part.offset);
  transform.SetLocalEulerAngles(part.rotation);
  if (placeOnGround) DropToGround(transform);
}

void EffectSequencer::DropToGround(engine::Transform& effect) const {
  if (!collision::VTPhysicsManager::instance) return;
  // The ray starts above this object, not above the part. The part's `offset` therefore doesn't
  // change which ground is found.
  const engine::Vector3 at = GetTransform().GetPosition();
  const LVector3 from{LFloat(at.x), LFloat(10), LFloat(at.z)};
  LVector3 ground;
  if (!collision::VTPhysicsManager::instance->Raycast(from, LVector3::down, ground, LFloat(100),
                                                      GameLayer::ID::Ground()))
    return;
  engine::Vector3 place = effect.GetPosition();
  // Replaces only the height: ground at 1.5 puts the part at 1.7. If the ray hits nothing, the
  // part stays where `offset` put it.
  place.y = ground.y.ToFloat() + kAboveGround;
  effect.SetPosition(place);
}

void EffectSequencer::PreloadFXs() {
  for (ExplosionPart& part : noneParticleEffects) {
    part.time = 0;
    part.init = false;
    if (!part.effect) part.effect = CreateEffect(part, true);
    SetActive(part.effect, false);
  }
}

void EffectSequencer::Preload(const engine::SceneObject& original) {
  engine::SceneObject& copy = engine::Instantiate(original);
  if (auto* const sequencer = copy.GetComponent<EffectSequencer>()) sequencer->PreloadFXs();
  engine::Service<engine::World>().DestroyNow(copy);
}

void EffectSequencer::DestroyReal() {
  inited_ = false;
  for (ExplosionPart& part : noneParticleEffects) {
    SetActive(part.effect, false);
    part.init = false;
  }
}

}  // namespace battle
