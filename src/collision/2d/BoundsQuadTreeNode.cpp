#include "collision/2d/BoundsQuadTreeNode.h"

#include <algorithm>

namespace Lockstep::Collision2D {

LRect QuadTreeSquare::GetBounds(LFloat looseness) const {
  const LFloat side = BaseLength * looseness;
  return {Center - LVector2(side / 2, side / 2), {side, side}};
}

QuadTreeSquare QuadTreeSquare::Child(size_t index) const {
  const LFloat quarter = BaseLength / 4;
  return {Center + LVector2(index & 1 ? quarter : -quarter, index & 2 ? quarter : -quarter), BaseLength / 2};
}

QuadTreeSquare QuadTreeSquare::GrownTo(LVector2 point) const {
  const LFloat half = BaseLength / 2;
  return {Center + LVector2(point.x < Center.x ? -half : half, point.y < Center.y ? -half : half),
          BaseLength * 2};
}

BoundsQuadTreeNode::BoundsQuadTreeNode(BoundsQuadTreeNode* above, const QuadTreeSquare& place, LFloat minimum,
                                       LFloat loose)
    : parent(above), minSize(minimum), looseness(loose) {
  SetSquare(place);
}

BoundsQuadTreeNode::~BoundsQuadTreeNode() {
  for (const OctreeObject& object : objects) object.Obj->node_ = nullptr;
}

void BoundsQuadTreeNode::SetSquare(const QuadTreeSquare& place) {
  square = place;
  bounds = place.GetBounds(looseness);
}

bool BoundsQuadTreeNode::HasAnyObjects() const {
  return !objects.empty() || std::any_of(children.begin(), children.end(),
                                         [](const auto& child) { return child && child->HasAnyObjects(); });
}

BoundsQuadTreeNode* BoundsQuadTreeNode::ChildFor(const LRect& objBounds) const {
  BoundsQuadTreeNode* const child = children[square.BestFitChild(objBounds.center())].get();
  return child && child->ContainBound(objBounds) ? child : nullptr;
}

void BoundsQuadTreeNode::Hold(ColliderProxy& obj, const LRect& objBounds) {
  objects.push_back({&obj, objBounds});
  obj.node_ = this;
}

void BoundsQuadTreeNode::SubAdd(ColliderProxy& obj, const LRect& objBounds) {
  if (!HasChildren() && objects.size() >= NUM_OBJECTS_ALLOWED && square.BaseLength / 2 >= minSize) {
    Split();
    // From the last to the first: this is the order in which the children hold them.
    for (size_t i = objects.size(); i-- > 0;) {
      const OctreeObject object = objects[i];
      BoundsQuadTreeNode* const child = ChildFor(object.Bounds);
      if (!child) continue;
      child->SubAdd(*object.Obj, object.Bounds);
      objects.erase(objects.begin() + static_cast<std::ptrdiff_t>(i));
    }
  }
  if (BoundsQuadTreeNode* const child = ChildFor(objBounds)) {
    child->SubAdd(obj, objBounds);
  } else {
    Hold(obj, objBounds);
  }
}

std::vector<BoundsQuadTreeNode::OctreeObject>::iterator BoundsQuadTreeNode::Find(const ColliderProxy& obj) {
  return std::find_if(objects.begin(), objects.end(),
                      [&](const OctreeObject& object) { return object.Obj == &obj; });
}

void BoundsQuadTreeNode::SetBounds(const ColliderProxy& obj, const LRect& objBounds) {
  Find(obj)->Bounds = objBounds;
}

void BoundsQuadTreeNode::Remove(const ColliderProxy& obj) {
  const auto found = Find(obj);
  found->Obj->node_ = nullptr;
  objects.erase(found);
  for (BoundsQuadTreeNode* node = this; node; node = node->parent) {
    if (node->ShouldMerge()) node->Merge();
  }
}

void BoundsQuadTreeNode::Split() {
  for (size_t i = 0; i < NUM_CHILDREN; ++i) {
    children[i] = std::make_unique<BoundsQuadTreeNode>(this, square.Child(i), minSize, looseness);
  }
}

void BoundsQuadTreeNode::Adopt(std::unique_ptr<BoundsQuadTreeNode> child) {
  child->parent = this;
  Split();
  children[square.BestFitChild(child->square.Center)] = std::move(child);
}

bool BoundsQuadTreeNode::ShouldMerge() const {
  if (!HasChildren()) return false;
  size_t total = objects.size();
  for (const auto& child : children) {
    if (child->HasChildren()) return false;
    total += child->objects.size();
  }
  return total <= NUM_OBJECTS_ALLOWED;
}

void BoundsQuadTreeNode::Merge() {
  for (auto& child : children) {
    for (size_t i = child->objects.size(); i-- > 0;) Hold(*child->objects[i].Obj, child->objects[i].Bounds);
    child->objects.clear();
    child.reset();
  }
}

std::unique_ptr<BoundsQuadTreeNode> BoundsQuadTreeNode::ShrinkIfPossible() {
  if (HasChildren()) {
    const auto filled = [](const auto& child) { return child->HasAnyObjects(); };
    if (!objects.empty() || std::count_if(children.begin(), children.end(), filled) != 1) return nullptr;
    std::unique_ptr<BoundsQuadTreeNode> child =
        std::move(*std::find_if(children.begin(), children.end(), filled));
    child->parent = nullptr;
    return child;
  }
  if (objects.empty()) return nullptr;
  const size_t best = square.BestFitChild(objects[0].Bounds.center());
  const QuadTreeSquare quarter = square.Child(best);
  const LRect childBounds = quarter.GetBounds(looseness);
  for (const OctreeObject& object : objects) {
    if (square.BestFitChild(object.Bounds.center()) != best || !childBounds.Encapsulates(object.Bounds)) {
      return nullptr;
    }
  }
  SetSquare({childBounds.center(), quarter.BaseLength});
  return nullptr;
}

bool BoundsQuadTreeNode::Raycast(const Ray2D& checkRay, LFloat& t, int32_t& id) const {
  LFloat distance;
  if (!bounds.IntersectRay(checkRay, distance) || distance > t) return false;
  bool hit = false;
  for (const OctreeObject& object : objects) {
    if (!object.Bounds.IntersectRay(checkRay, distance) || distance >= t) continue;
    t = distance;
    id = object.Obj->Id;
    hit = true;
  }
  for (const auto& child : children) {
    if (child && child->Raycast(checkRay, t, id)) hit = true;
  }
  return hit;
}

}  // namespace Lockstep::Collision2D
