/*
 * Stores objects in nested loose squares and searches them along a ray. An object goes down while
 * the child picked by its centre contains its bounds, and otherwise stays, so it sits in one node
 * and its proxy's `node_` points there. Full leaves split, and removals merge upwards along
 * `parent_`. Code that moves an object or a node must keep both pointers right, because removal
 * relies on them.
 */
#include "collision/2d/BoundsQuadTreeNode.h"

#include <algorithm>

namespace Lockstep::Collision2D {

LRect QuadTreeSquare::GetBounds(LFloat looseness) const {
  // A BaseLength of 8 with looseness 1.25 gives a side of 10, 1 beyond the square on each side.
  // Neighbours then overlap, so a small object on a border can still fit into a child.
  const LFloat side = BaseLength * looseness;
  return {Center - LVector2(side / 2, side / 2), {side, side}};
}

QuadTreeSquare QuadTreeSquare::Child(size_t index) const {
  const LFloat quarter = BaseLength / 4;
  return {Center + LVector2(index & 1 ? quarter : -quarter, index & 2 ? quarter : -quarter), BaseLength / 2};
}

QuadTreeSquare QuadTreeSquare::GrownTo(LVector2 point) const {
  // Growing a square of 10 at (0, 0) towards (-20, 3) gives one of 20 at (-5, 5), with the old
  // square as child 1.
  const LFloat half = BaseLength / 2;
  return {Center + LVector2(point.x < Center.x ? -half : half, point.y < Center.y ? -half : half),
          BaseLength * 2};
}

BoundsQuadTreeNode::BoundsQuadTreeNode(BoundsQuadTreeNode* above, const QuadTreeSquare& place, LFloat minimum,
                                       LFloat loose)
    : parent_(above), minSize_(minimum), looseness_(loose) {
  SetSquare(place);
}

BoundsQuadTreeNode::~BoundsQuadTreeNode() {
  // A proxy can outlive the node, so it must not keep pointing to it.
  for (const OctreeObject& object : objects_) object.Obj->node_ = nullptr;
}

void BoundsQuadTreeNode::SetSquare(const QuadTreeSquare& place) {
  square_ = place;
  bounds_ = place.GetBounds(looseness_);
}

bool BoundsQuadTreeNode::HasAnyObjects() const {
  return !objects_.empty() || std::any_of(children_.begin(), children_.end(),
                                          [](const auto& child) { return child && child->HasAnyObjects(); });
}

BoundsQuadTreeNode* BoundsQuadTreeNode::ChildFor(const LRect& objBounds) const {
  BoundsQuadTreeNode* const child = children_[square_.BestFitChild(objBounds.center())].get();
  return child && child->ContainBound(objBounds) ? child : nullptr;
}

void BoundsQuadTreeNode::Hold(ColliderProxy& obj, const LRect& objBounds) {
  objects_.push_back({&obj, objBounds});
  obj.node_ = this;
}

void BoundsQuadTreeNode::SubAdd(ColliderProxy& obj, const LRect& objBounds) {
  // The seventh object splits a leaf, unless the children would be smaller than minSize_. A node
  // with children doesn't split again, so it may hold more than six objects that fit no child.
  if (!HasChildren() && objects_.size() >= NUM_OBJECTS_ALLOWED && square_.BaseLength / 2 >= minSize_) {
    Split();
    // Loops backwards, which determines the order of the objects in the children.
    for (size_t i = objects_.size(); i-- > 0;) {
      const OctreeObject object = objects_[i];
      BoundsQuadTreeNode* const child = ChildFor(object.Bounds);
      if (!child) continue;
      child->SubAdd(*object.Obj, object.Bounds);
      // Going backwards, the erase shifts only entries that were already visited.
      objects_.erase(objects_.begin() + static_cast<std::ptrdiff_t>(i));
    }
  }
  if (BoundsQuadTreeNode* const child = ChildFor(objBounds)) {
    child->SubAdd(obj, objBounds);
  } else {
    Hold(obj, objBounds);
  }
}

std::vector<BoundsQuadTreeNode::OctreeObject>::iterator BoundsQuadTreeNode::Find(const ColliderProxy& obj) {
  return std::find_if(objects_.begin(), objects_.end(),
                      [&](const OctreeObject& object) { return object.Obj == &obj; });
}

void BoundsQuadTreeNode::SetBounds(const ColliderProxy& obj, const LRect& objBounds) {
  Find(obj)->Bounds = objBounds;
}

void BoundsQuadTreeNode::Remove(const ColliderProxy& obj) {
  const auto found = Find(obj);
  found->Obj->node_ = nullptr;
  objects_.erase(found);
  // A merge in the parent destroys this node, so from there on the loop may use `node` but no
  // members of its own.
  for (BoundsQuadTreeNode* node = this; node; node = node->parent_) {
    if (node->ShouldMerge()) node->Merge();
  }
}

void BoundsQuadTreeNode::Split() {
  for (size_t i = 0; i < NUM_CHILDREN; ++i) {
    children_[i] = std::make_unique<BoundsQuadTreeNode>(this, square_.Child(i), minSize_, looseness_);
  }
}

void BoundsQuadTreeNode::Adopt(std::unique_ptr<BoundsQuadTreeNode> child) {
  child->parent_ = this;
  Split();
  // Replaces the empty child that Split made for the quarter where the old root lies.
  children_[square_.BestFitChild(child->square_.Center)] = std::move(child);
}

bool BoundsQuadTreeNode::ShouldMerge() const {
  if (!HasChildren()) return false;
  size_t total = objects_.size();
  for (const auto& child : children_) {
    if (child->HasChildren()) return false;
    total += child->objects_.size();
  }
  // Own objects and those of the four leaves count together: 2 + 1 + 0 + 3 + 0 is 6 and merges, 7
  // would not.
  return total <= NUM_OBJECTS_ALLOWED;
}

void BoundsQuadTreeNode::Merge() {
  for (auto& child : children_) {
    for (size_t i = child->objects_.size(); i-- > 0;)
      Hold(*child->objects_[i].Obj, child->objects_[i].Bounds);
    // Hold has just pointed each `node_` here; without emptying the list, the child's destructor
    // would set them to null.
    child->objects_.clear();
    child.reset();
  }
}

std::unique_ptr<BoundsQuadTreeNode> BoundsQuadTreeNode::ShrinkIfPossible() {
  if (HasChildren()) {
    const auto filled = [](const auto& child) { return child->HasAnyObjects(); };
    if (!objects_.empty() || std::count_if(children_.begin(), children_.end(), filled) != 1) return nullptr;
    std::unique_ptr<BoundsQuadTreeNode> child =
        std::move(*std::find_if(children_.begin(), children_.end(), filled));
    child->parent_ = nullptr;
    return child;
  }
  if (objects_.empty()) return nullptr;
  // A root without children shrinks in place, so null is returned even if its square halves. One
  // quarter must be the best fit for every object and contain it.
  const size_t best = square_.BestFitChild(objects_[0].Bounds.center());
  const QuadTreeSquare quarter = square_.Child(best);
  const LRect childBounds = quarter.GetBounds(looseness_);
  for (const OctreeObject& object : objects_) {
    if (square_.BestFitChild(object.Bounds.center()) != best || !childBounds.Encapsulates(object.Bounds)) {
      return nullptr;
    }
  }
  SetSquare({childBounds.center(), quarter.BaseLength});
  return nullptr;
}

bool BoundsQuadTreeNode::Raycast(const Ray2D& checkRay, LFloat& t, int32_t& id) const {
  LFloat distance;
  // `t` falls with each hit, so squares that the ray enters farther away are skipped. Among
  // equally near objects the first one found stays, and a hit at exactly the initial `t` doesn't
  // count.
  if (!bounds_.IntersectRay(checkRay, distance) || distance > t) return false;
  bool hit = false;
  for (const OctreeObject& object : objects_) {
    if (!object.Bounds.IntersectRay(checkRay, distance) || distance >= t) continue;
    t = distance;
    id = object.Obj->Id;
    hit = true;
  }
  for (const auto& child : children_) {
    if (child && child->Raycast(checkRay, t, id)) hit = true;
  }
  return hit;
}

}  // namespace Lockstep::Collision2D
