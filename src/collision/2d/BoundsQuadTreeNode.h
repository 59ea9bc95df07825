// One square of a quadtree with the objects that stand in it, and the four below it once it is split.
#pragma once

#include "collision/2d/ColliderProxy.h"

namespace Lockstep::Collision2D {

// Quarters are numbered by halves: bit 0 for the upper half in x, bit 1 in y.
struct QuadTreeSquare {
  LVector2 Center;
  LFloat BaseLength;

  // The square enlarged, in which its objects lie.
  LRect GetBounds(LFloat looseness) const;
  // Points on a centre line belong to the lower half.
  size_t BestFitChild(LVector2 point) const {
    return (point.x > Center.x ? 1u : 0u) + (point.y > Center.y ? 2u : 0u);
  }
  QuadTreeSquare Child(size_t index) const;
  // Twice as large, with this one as the quarter away from the point.
  QuadTreeSquare GrownTo(LVector2 point) const;
};

class BoundsQuadTreeNode {
 public:
  static constexpr size_t NUM_OBJECTS_ALLOWED = 6;
  static constexpr size_t NUM_CHILDREN = 4;

  struct OctreeObject {
    ColliderProxy* Obj;
    // As last added or updated.
    LRect Bounds;
  };

  // Splits only while half its side is at least `minimum`.
  BoundsQuadTreeNode(BoundsQuadTreeNode* above, const QuadTreeSquare& place, LFloat minimum, LFloat loose);
  ~BoundsQuadTreeNode();
  BoundsQuadTreeNode(const BoundsQuadTreeNode&) = delete;
  BoundsQuadTreeNode& operator=(const BoundsQuadTreeNode&) = delete;

  const QuadTreeSquare& GetSquare() const { return square_; }
  bool ContainBound(const LRect& bound) const { return bounds_.Encapsulates(bound); }
  bool HasChildren() const { return children_[0] != nullptr; }
  bool HasAnyObjects() const;

  // Puts it into the deepest square that contains it and has been split so far.
  void SubAdd(ColliderProxy& obj, const LRect& objBounds);
  // Into this very node, wherever it lies.
  void Hold(ColliderProxy& obj, const LRect& objBounds);
  // It stands in this node.
  void Remove(const ColliderProxy& obj);
  void SetBounds(const ColliderProxy& obj, const LRect& objBounds);

  void Split();
  // Makes `child`, a root so far, one of the four.
  void Adopt(std::unique_ptr<BoundsQuadTreeNode> child);
  // A smaller root that holds everything; null when this one has to stay.
  std::unique_ptr<BoundsQuadTreeNode> ShrinkIfPossible();

  // Calls test(object) for those whose bounds overlap, each node before its children, until it answers true.
  // The tree may not change meanwhile.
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
  // Lowers `t` to the nearest object hit before it.
  bool Raycast(const Ray2D& checkRay, LFloat& t, int32_t& id) const;

 private:
  std::vector<OctreeObject>::iterator Find(const ColliderProxy& obj);
  // The child that would take it, or null.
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
  // All or none.
  std::array<std::unique_ptr<BoundsQuadTreeNode>, NUM_CHILDREN> children_;
};

}  // namespace Lockstep::Collision2D
