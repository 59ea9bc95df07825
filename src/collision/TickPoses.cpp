/*
 * Reads and changes the poses of objects that take part in the simulation, and returns nothing or
 * false for others. `KindOf` makes that choice first. A change is applied to the local pose below
 * the parent's simulated pose, then written to the engine's transform, to `DesignedPose` and, if
 * position or rotation are affected, to the object's own `VTTransform`. `SetParent` follows the
 * same path but needs the poses below both parents.
 */
#include "collision/TickPoses.h"

#include <cmath>

#include "collision/DesignedPose.h"
#include "collision/SimulatedPose.h"
#include "core/OnlyShown.h"
#include "engine/ScaleWithoutZeros.h"
#include "engine/scene/rendering/Camera.h"
#include "math/LMathExtension.h"

namespace Lockstep::Collision {

using engine::LocalPose;
using engine::Matrix;
using engine::Quaternion;
using engine::ScriptedPose;
using engine::Transform;
using engine::Vector3;
using engine::WorldPose;
using Math::LMathExtension;

namespace {

enum class Kind { Simulated, Shown, Elsewhere };

// Walks up to the root, and the first camera, stage part or `OnlyShown` decides. A `VTTransform`
// is only noted on the way, because an `OnlyShown` or a camera farther up still makes the object
// `Shown`.
Kind KindOf(const Transform& object) {
  bool isSimulated = false;
  for (const Transform* at = &object; at; at = at->GetParent()) {
    if (at->GetComponent<engine::Camera>()) return Kind::Shown;
    // Parts of a stage below the object of a `RoomCamera` take part in the match.
    if (DesignedPose::BelongsToStage(at->GetSceneObject())) return Kind::Simulated;
    if (at->GetComponent<core::OnlyShown>()) return Kind::Shown;
    isSimulated |= at->GetComponent<VTTransform>() != nullptr;
  }
  return isSimulated ? Kind::Simulated : Kind::Elsewhere;
}

WorldPose PoseOf(const Transform* object) {
  if (!object) return {};
  const SimulatedPose pose(*object);
  return {pose.GetLocalToWorld(), pose.GetFloatRotation().Normalized(), pose.GetFloatScale()};
}

// Returns `otherwise` below a parent that is scaled to 0, which has no inverse.
Vector3 ToLocal(const WorldPose& parent, Vector3 point, Vector3 otherwise) {
  const Vector3 local = parent.toWorld.Inverse().Point(point);
  return std::isfinite(local.x) && std::isfinite(local.y) && std::isfinite(local.z) ? local : otherwise;
}

Quaternion ToLocal(const WorldPose& parent, Quaternion rotation) {
  return (parent.rotation.Inverse() * rotation).Normalized();
}

// Position and rotation are derived from the simulated world pose, but the scale is read directly,
// which avoids dividing by a parent's scale that may be 0.
LocalPose LocalPoseOf(const Transform& object, const WorldPose& parent) {
  const VTTransform* const own = VTTransform::Of(object);
  if (!own) return DesignedPose::GetLocal(object);
  const SimulatedPose pose(object);
  return {ToLocal(parent, pose.GetFloatPosition(), {}), ToLocal(parent, pose.GetFloatRotation()),
          LMathExtension::ToVector3(own->scale())};
}

// The order matters. Growth multiplies the new scale, if one is given: scale 2 and growth 3 make
// 6. A given rotation replaces the turned one, and a target overrides both. The position is set
// before that, as the direction to the target starts from it.
LocalPose Change(LocalPose pose, const WorldPose& parent, const ScriptedPose& change) {
  pose.scale = change.scale.value_or(pose.scale) * change.growth.value_or(1);
  if (change.turn) pose.rotation = pose.rotation * *change.turn;
  if (change.position)
    pose.position = change.inWorld ? ToLocal(parent, *change.position, pose.position) : *change.position;
  if (change.rotation) pose.rotation = change.inWorld ? ToLocal(parent, *change.rotation) : *change.rotation;
  if (change.target) {
    const Vector3 way = *change.target - parent.toWorld.Point(pose.position);
    pose.rotation = ToLocal(parent, Quaternion::LookRotation(way));
  }
  return pose;
}

void PlaceInWorld(VTTransform& own, const LVector3& position, const LQuaternion& rotation) {
  const VTTransform* const parent = own.VTParent();
  if (!parent) {
    own.rotation(rotation);
    return own.position(position);
  }
  // Rotate first: the offset below is turned back by the object's own world rotation.
  LQuaternion turn = LQuaternion::Inverse(parent->rotation()) * rotation;
  turn.Normalize();
  own.localRotation(turn);
  // The second step makes up for rounded products: an object that turns in each tick would creep away.
  const LVector3 scale = own.globalScale();
  // The way still to go is turned into the object's axes and divided by its scale: without
  // rotation and with scale 2, a way of 4 along x adds 2.
  LVector3 offset;
  for (int32_t step = 0; step < 2; ++step) {
    own.localPosition(offset);
    const LVector3 way = position - own.position();
    offset +=
        LQuaternion::Inverse(own.rotation()) * LVector3(way.x / scale.x, way.y / scale.y, way.z / scale.z);
  }
  own.localPosition(offset);
}

}  // namespace

const TickPoses TickPoses::instance{};

std::optional<WorldPose> TickPoses::GetInWorld(const Transform& object) const {
  return KindOf(object) == Kind::Simulated ? std::optional(PoseOf(&object)) : std::nullopt;
}

std::optional<LocalPose> TickPoses::GetLocal(const Transform& object) const {
  if (KindOf(object) != Kind::Simulated) return std::nullopt;
  return LocalPoseOf(object, PoseOf(object.GetParent()));
}

bool TickPoses::Place(Transform& object, const ScriptedPose& change) const {
  if (KindOf(object) != Kind::Simulated) return false;
  const WorldPose parent = PoseOf(object.GetParent());
  const LocalPose pose = Change(LocalPoseOf(object, parent), parent, change);
  // Leave the other parts to the animation that may move them.
  const bool turns = change.rotation || change.turn || change.target;
  if (change.position) object.SetLocalPosition(pose.position);
  if (turns) object.SetLocalRotation(pose.rotation);
  if (change.scale || change.growth) object.SetLocalScale(pose.scale);
  DesignedPose::Set(object, pose);
  if (VTTransform* const own = VTTransform::Of(object); own && (change.position || turns)) {
    const Vector3 place =
        change.inWorld && change.position ? *change.position : parent.toWorld.Point(pose.position);
    // A part that didn't change keeps its fixed-point value; a detour through floats could alter
    // its last digits.
    PlaceInWorld(*own, change.position ? LMathExtension::ToLVector3(place) : own->position(),
                 turns ? LMathExtension::ToLQuaternion(parent.rotation * pose.rotation) : own->rotation());
  }
  return true;
}

bool TickPoses::SetParent(Transform& object, Transform* parent, bool keepWorldPose) const {
  const Kind kind = KindOf(object);
  const Kind above = parent ? KindOf(*parent) : Kind::Elsewhere;
  if (kind == Kind::Shown || above == Kind::Shown) return false;
  if (kind != Kind::Simulated && above != Kind::Simulated) return false;
  // `Transform::SetParent` knows what to do with these.
  if (parent == object.GetParent() || (parent && (!parent->IsAlive() || parent->IsChildOf(object))))
    return false;

  // Read the old poses before anything is written, as the steps below change what they are
  // computed from.
  const SimulatedPose before(object);
  const WorldPose from = PoseOf(object.GetParent());
  const WorldPose to = PoseOf(parent);
  LocalPose pose = LocalPoseOf(object, from);
  if (keepWorldPose) {
    pose.position = ToLocal(to, before.GetFloatPosition(), pose.position);
    pose.rotation = ToLocal(to, before.GetFloatRotation());
    pose.scale = engine::KeepSize(pose.scale, engine::ScaleWithoutZeros(from.scale),
                                  engine::ScaleWithoutZeros(to.scale));
  }
  if (VTTransform* const own = VTTransform::Of(object)) {
    // The local pose stays, so the object moves with the change of parent: at 2 below an unrotated
    // parent of scale 1 at 30, it goes to 32.
    if (!keepWorldPose) {
      PlaceInWorld(*own, LMathExtension::ToLVector3(to.toWorld.Point(pose.position)),
                   LMathExtension::ToLQuaternion(to.rotation * pose.rotation));
    } else if (own->isSeated) {
      // For a rider, `before` is the mount's pose, so this leaves the rider where the mount is.
      PlaceInWorld(*own, before.GetPosition(), before.GetRotation());
    }
  }
  // The new parent is passed explicitly, because `object` still has the old one here.
  DesignedPose::Set(object, parent, pose);
  // Place the object first: components that are activated below the parent read its pose only once.
  object.SetLocalPosition(pose.position);
  object.SetLocalRotation(pose.rotation);
  object.SetLocalScale(pose.scale);
  // `pose` is already relative to the new parent, hence `false`: the engine must not convert it
  // again.
  object.SetParent(parent, false);
  return true;
}

void TickPoses::Follow(const Transform& object, const ScriptedPose& change) {
  // Below a new parent this is the drawn pose, which is changed already.
  LocalPose pose = DesignedPose::GetLocal(object);
  // Applying a change twice would double its relative parts: a turn by 90 degrees would become
  // 180.
  if (DesignedPose::IsKept(object)) pose = Change(pose, PoseOf(object.GetParent()), change);
  DesignedPose::Set(object, object.GetParent(), pose);
}

}  // namespace Lockstep::Collision
