// Writes the collision world as text, for comparing clients after a desync. Fixed-point numbers are written
// as raw values.
#include "collision/AttackBoxOwner.h"
#include "collision/VTCollisionSystem.h"
#include "engine/base/Format.h"

namespace Lockstep::Collision {
namespace {

using engine::Format;

const std::string& NameOf(const engine::Component& component) {
  return component.GetSceneObject().GetName();
}

// Names with an l are local values, the others are in world space. The y of both positions is left
// out.
void DumpPose(std::string& sb, const VTTransform& pose) {
  const LVector3 position = pose.position();
  const LVector3 local = pose.localPosition();
  sb += Format("[x:{0} lx:{1} z:{2} lz:{3}] ", position.x._val, local.x._val, position.z._val, local.z._val);
  const LQuaternion rotation = pose.rotation();
  const LQuaternion& turn = pose.localRotation();
  sb += Format("[rx:{0} ry:{1} rz:{2} lrx:{3} lry:{4} lrz:{5}] ", rotation.x._val, rotation.y._val,
               rotation.z._val, turn.x._val, turn.y._val, turn.z._val);
}

// `place` is the collider's rank among the occupied slots, not its slot index. Owner details come
// first if an AttackBoxOwner on the same object reports a state.
void DumpCollider(std::string& sb, const VTColliderProxy& proxy, int32_t place) {
  const auto* const box = proxy.GetComponent<AttackBoxOwner>();
  const auto owner = box ? box->GetOwnerState() : std::nullopt;
  if (owner) sb += Format("[{0}:{1}:{2},", owner->owner, owner->className, owner->name);
  sb += Format("{0}:{1}:{2}] ", place, proxy.ID(), NameOf(proxy));
  const VTTransform* const pose = proxy.VTTransform();
  // The entry ends after the names if there is no pose, and after its own pose if there is no
  // parent.
  if (!pose) return;
  DumpPose(sb, *pose);
  const VTTransform* const parent = pose->VTParent();
  if (!parent) return;
  sb += Format("parent:{0} ", NameOf(*parent));
  DumpPose(sb, *parent);
}

}  // namespace

// Not a pure read: it empties the move list, so calling it a second time gives a different text.
void VTCollisionSystem::DumpBuffer(std::string& sb) {
  sb += Format("vtProxyList: maxID:{0} ", maxID_);
  int32_t place = 0;
  for (const Slot& slot : slots_) {
    // The place advances just for occupied slots, so gaps between them leave no holes in the
    // numbering.
    if (slot.proxy) DumpCollider(sb, *slot.proxy, place++);
  }
  sb += "\ncheckMove: ";
  for (const auto& proxy : moveList_) {
    // An entry can be empty by now and is then skipped.
    if (proxy) sb += Format("[{0}:{1}] ", proxy->ID(), NameOf(*proxy));
  }
  // Cleared once written, so the next dump doesn't repeat these moves.
  moveList_.clear();
  sb += "\ncurPairs: ";
  for (const int64_t key : curPairs_) {
    // The key is written before the lookup, so a pair still shows up when one of its colliders can
    // no longer be found; just the names are missing then.
    sb += Format("{0} ", key);
    const VTColliderProxy* const a = GetCollider(FirstOf(key));
    const VTColliderProxy* const b = GetCollider(SecondOf(key));
    if (!a || !b) continue;
    sb += Format("aID:{0} aname:{1} bID:{2} bname:{3} ", a->ID(), NameOf(*a), b->ID(), NameOf(*b));
  }
  sb += "\nprePairs: ";
  // Pairs of the previous round are written as bare keys, without looking up their colliders.
  for (const int64_t key : prePairs_) sb += Format("{0} ", key);
}

}  // namespace Lockstep::Collision
