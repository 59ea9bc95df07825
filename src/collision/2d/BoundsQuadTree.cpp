/*
 * Manages the root of the quadtree and the object count, and leaves placement and searches to the
 * nodes. Add first makes the root large enough, then passes the object down. Remove goes straight
 * to the node recorded in the proxy and afterwards lets the root shrink. As `node_` is the link
 * between proxy and tree, a proxy must be removed through the tree that holds it.
 */
#include "collision/2d/BoundsQuadTree.h"

#include "core/Logging.h"

namespace Lockstep::Collision2D {

using Logging::Debug;

BoundsQuadTree::BoundsQuadTree(LFloat initialWorldSize, LVector2 initialWorldPos, LFloat minNodeSize,
                               LFloat loosenessVal)
    : initialSize_(initialWorldSize),
      minSize_(LMath::Min(minNodeSize, initialWorldSize)),
      looseness_(LMath::Clamp(loosenessVal, LFloat::one, LFloat::two)) {
  if (minNodeSize > minSize_) Debug::Log("The minimum node size {0} becomes {1}", minNodeSize, minSize_);
  rootNode_ = std::make_unique<BoundsQuadTreeNode>(nullptr, QuadTreeSquare{initialWorldPos, initialSize_},
                                                   minSize_, looseness_);
}

bool BoundsQuadTree::CanGrowTo(const LRect& objBounds) const {
  QuadTreeSquare square = rootNode_->GetSquare();
  // Tries the present square and then 20 doublings without touching the tree, so a failed Add
  // leaves the root's size alone. A root of 10 could reach 10 * 2^20.
  for (int32_t i = 0; i <= kMostGrowths; ++i) {
    if (square.GetBounds(looseness_).Encapsulates(objBounds)) return true;
    square = square.GrownTo(objBounds.center());
  }
  return false;
}

bool BoundsQuadTree::Add(ColliderProxy& obj, const LRect& objBounds) {
  Debug::TraceFormat("ColliderProxy Add {0} objBounds  {1}", obj.Id, objBounds);
  // Counts rejected objects too, as the root still holds them and Remove will subtract them.
  ++count_;
  if (!CanGrowTo(objBounds)) {
    Debug::LogError(
        "Aborted Add operation as it seemed to be going on forever ({0}) attempts at growing the octree.",
        kMostGrowths);
    rootNode_->Hold(obj, objBounds);
    return false;
  }
  // Ends because CanGrowTo went through the same squares; both must use GrownTo with the same
  // point.
  while (!rootNode_->ContainBound(objBounds)) {
    Debug::LogError("Grow");
    Grow(objBounds.center());
  }
  rootNode_->SubAdd(obj, objBounds);
  return true;
}

void BoundsQuadTree::Grow(LVector2 towards) {
  Debug::TraceFormat("Grow");
  auto grown = std::make_unique<BoundsQuadTreeNode>(nullptr, rootNode_->GetSquare().GrownTo(towards),
                                                    minSize_, looseness_);
  // An empty root is just replaced, so the new one starts without children.
  if (rootNode_->HasAnyObjects()) grown->Adopt(std::move(rootNode_));
  rootNode_ = std::move(grown);
}

bool BoundsQuadTree::Remove(ColliderProxy& obj) {
  Debug::TraceFormat("ColliderProxy Remove {0} ", obj.Id);
  if (!obj.node_) return false;
  obj.node_->Remove(obj);
  --count_;
  Shrink();
  return true;
}

void BoundsQuadTree::Shrink() {
  Debug::TraceFormat("Shrink");
  // With an initial size of 10 a root of 20 may halve, one of 10 may not. Each removal drops at
  // most one level.
  if (rootNode_->GetSquare().BaseLength < initialSize_ * 2) return;
  if (auto smaller = rootNode_->ShrinkIfPossible()) rootNode_ = std::move(smaller);
}

void BoundsQuadTree::UpdateObj(ColliderProxy& obj, const LRect& bound) {
  Debug::TraceFormat("ColliderProxy UpdateObj {0} objBounds  {1}", obj.Id, bound);
  if (obj.node_ && obj.node_->ContainBound(bound)) {
    obj.node_->SetBounds(obj, bound);
    return;
  }
  // The proxy has to leave its old node first, since Add overwrites `node_`.
  if (obj.node_) Remove(obj);
  Add(obj, bound);
}

bool BoundsQuadTree::IsColliding(const ColliderProxy& obj, const LRect& checkBounds) const {
  return rootNode_->AnyOverlap(checkBounds, [&](const ColliderProxy& other) { return &other != &obj; });
}

void BoundsQuadTree::GetColliding(std::vector<int32_t>& collidingWith, const LRect& checkBounds) const {
  rootNode_->AnyOverlap(checkBounds, [&](const ColliderProxy& other) {
    collidingWith.push_back(other.Id);
    return false;
  });
}

bool BoundsQuadTree::Raycast(const Ray2D& checkRay, LFloat maxDistance, LFloat& t, int32_t& id) const {
  t = maxDistance;
  id = INT32_MAX;
  return rootNode_->Raycast(checkRay, t, id);
}

}  // namespace Lockstep::Collision2D
