// A square of a quadtree with its objects, and its four child squares once it is split.
#pragma once

#include "collision/2d/ColliderProxy.h"

namespace Lockstep::Collision2D {

// The index of a quarter: bit 0 is set for the upper half in x, bit 1 in y.
struct QuadTreeSquare {
  LVector2 Center;
  LFloat BaseLength;

  // The square enlarged by the looseness; contains the bounds of the node's objects.
  LRect GetBounds(LFloat looseness) const;
  // Points on a centre line belong to the lower half.
  size_t BestFitChild(LVector2 point) const {
    return (point.x > Center.x ? 1u : 0u) + (point.y > Center.y ? 2u : 0u);
  }
  QuadTreeSquare Child(size_t index) const;
  // A square of twice the size that extends towards `point`; this square is its opposite quarter.
  QuadTreeSquare GrownTo(LVector2 point) const;
};

class BoundsQuadTreeNode {
 public:
  static constexpr size_t NUM_OBJECTS_ALLOWED = 6;
  static constexpr size_t NUM_CHILDREN = 4;

  struct OctreeObject {
    ColliderProxy* Obj;
    // the object's bounds when it was last added or updated
    LRect Bounds;
  };

  // The node splits only while half its side is at least `minimum`.
  BoundsQuadTreeNode(BoundsQuadTreeNode* above, const QuadTreeSquare& place, LFloat minimum, LFloat loose);
  ~BoundsQuadTreeNode();
  BoundsQuadTreeNode(const BoundsQuadTreeNode&) = delete;
  BoundsQuadTreeNode& operator=(const BoundsQuadTreeNode&) = delete;

  const QuadTreeSquare& GetSquare() const { return square_; }
  bool ContainBound(const LRect& bound) const { return bounds_.Encapsulates(bound); }
  bool HasChildren() const { return children_[0] != nullptr; }
  bool HasAnyObjects() const;

  // Adds the object to the deepest existing square that contains it.
  void SubAdd(ColliderProxy& obj, const LRect& objBounds);
  // Adds the object to this node, even if it is outside.
  void Hold(ColliderProxy& obj, const LRect& objBounds);
  // The object must be in this node itself.
  void Remove(const ColliderProxy& obj);
  void SetBounds(const ColliderProxy& obj, const LRect& objBounds);

  void Split();
  // Makes `child`, which was the root, one of the four children.
  void Adopt(std::unique_ptr<BoundsQuadTreeNode> child);
  // Returns a smaller root that contains everything; null if the tree still needs this one.
  std::unique_ptr<BoundsQuadTreeNode> ShrinkIfPossible();

  // Calls test(object) for each object whose bounds overlap `checkBounds`, until it returns true. A node's
  // own objects come before those of its children. `test` must not change the tree.
  template <class F>
  bool AnyOverlap(const LRect& checkBounds, F&& test) const {
    if (!bounds_.Overlaps(checkBounds)) return false;
    for (const OctreeObject& object : objects_) {
      if (object.Bounds.Overlaps(checkBounds) && test(*object.Obj)) return true;
    }
    for (const auto& child : children_) {
      if (child && child->AnyOverlap(checkBounds, test)) return true;
    }
    return false;
  }
  // If the ray hits an object closer than `t`, sets `t` and `id` to the closest hit and returns true.
  bool Raycast(const Ray2D& checkRay, LFloat& t, int32_t& id) const;

 private:
  std::vector<OctreeObject>::iterator Find(const ColliderProxy& obj);
  // The child that would contain the bounds, or null.
  BoundsQuadTreeNode* ChildFor(const LRect& objBounds) const;
  void SetSquare(const QuadTreeSquare& place);
  bool ShouldMerge() const;
  void Merge();

  BoundsQuadTreeNode* parent_;
  QuadTreeSquare square_;
  LFloat minSize_;
  LFloat looseness_;
  LRect bounds_;
  std::vector<OctreeObject> objects_;
  // All four are null or none is.
  std::array<std::unique_ptr<BoundsQuadTreeNode>, NUM_CHILDREN> children_;
};

}  // namespace Lockstep::Collision2D
