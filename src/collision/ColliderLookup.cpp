/*
 * Picks one collider to stand for an object and derives radii and anchor positions from it.
 * GetVTCollider serves the simulated side: its result gives the radius in LFloat and the height at
 * which ResetFloatingPivot places an anchor. The float radii start from engine colliders instead
 * and apply the object's scale themselves.
 */
#include "collision/ColliderLookup.h"

#include "collision/DesignedPose.h"
#include "core/OnlyShown.h"
#include "core/UtilExTools.h"

namespace UtilEx {

VTColliderProxy* GetVTCollider(const engine::SceneObject& go) {
  return ChooseCollider<VTColliderProxy>(go,
                                         [](const VTColliderProxy& collider) { return collider.IsTrigger; });
}

engine::Transform& GetFloatingPivot(engine::Transform& root, const std::string& name,
                                    engine::Vector3 posOffset) {
  // A pivot that exists is returned where it is and the offset is ignored; ResetFloatingPivot has
  // to be called to move it.
  if (engine::Transform* const found = root.Find(name)) return *found;
  engine::Transform& pivot = engine::Service<engine::World>().CreateObject(name, &root).GetTransform();
  ResetFloatingPivot(pivot, posOffset);
  return pivot;
}

engine::Transform& GetFloatingPivot(engine::Transform& root, const std::string& name, float heightOffset) {
  return GetFloatingPivot(root, name, {0, heightOffset, 0});
}

void ResetFloatingPivot(engine::Transform& pivot, engine::Vector3 posOffset) {
  // Without a parent there is no collider whose height to add, and no scale.
  if (!pivot.GetParent()) return pivot.SetLocalPosition(posOffset);
  const engine::Transform& parent = *pivot.GetParent();
  const VTColliderProxy* const collider = GetVTCollider(parent.GetSceneObject());
  if (collider) posOffset.y += collider->Height().ToFloat();
  const engine::Vector3 scale = engine::GetPoseForScripts(parent).scale;
  // The parent's scale will multiply the local position, so it is divided out first. With a height
  // of 2, an offset of 0.5 and a y scale of 2, the local y is 1.25, which ends up 2.5 above the
  // parent.
  pivot.SetLocalPosition({posOffset.x / scale.x, posOffset.y / scale.y, posOffset.z / scale.z});
}

}  // namespace UtilEx

namespace CommonExtern {

Lockstep::Math::LFloat GetVTColliderRadius(const engine::SceneObject& go) {
  const auto* const collider = UtilEx::GetVTCollider(go);
  return collider ? collider->radius() : Lockstep::Math::LFloat::zero;
}

float GetColliderRadius(const engine::EngineCollider* collider) {
  if (!collider) return 0;
  const engine::Transform& object = collider->GetTransform();
  // Null for an object without a simulated pose, whose scale then comes from DesignedPose.
  const auto* const pose = Lockstep::Collision::VTTransform::Of(object);
  return collider->GetReach() *
         (pose ? pose->scale().x.ToFloat() : Lockstep::Collision::DesignedPose::GetLocal(object).scale.x);
}

float GetColliderRadius(const engine::SceneObject& go) {
  return GetColliderRadius(engine::FindCollider(go, [](const engine::Transform& child) {
    return Lockstep::Collision::DesignedPose::IsPlace(child) && !child.GetComponent<core::OnlyShown>();
  }));
}

}  // namespace CommonExtern
