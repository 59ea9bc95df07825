// A loose quadtree over the bounds of 2D colliders. Its root grows to include new objects and shrinks again.
// It stores plain pointers: a proxy belongs to one tree at a time and must be removed before it is destroyed.
#pragma once

#include "collision/2d/BoundsQuadTreeNode.h"

namespace Lockstep::Collision2D {

class BoundsQuadTree {
 public:
  // The tree never becomes smaller than `initialWorldSize`. `loosenessVal` is 1 to 2.
  BoundsQuadTree(LFloat initialWorldSize, LVector2 initialWorldPos, LFloat minNodeSize, LFloat loosenessVal);

  int32_t Count() const { return count_; }
  LRect GetMaxBounds() const { return rootNode_->GetSquare().GetBounds(looseness_); }

  // False if the object is too far away for the tree to grow there. It is then stored in the root, where only
  // Remove finds it.
  bool Add(ColliderProxy& obj, const LRect& objBounds);
  bool Remove(ColliderProxy& obj);
  // Changes the object's bounds. The object stays in its node as long as the node contains the new bounds.
  void UpdateObj(ColliderProxy& obj, const LRect& bound);

  // Whether `checkBounds` overlaps the bounds of any object except `obj`.
  bool IsColliding(const ColliderProxy& obj, const LRect& checkBounds) const;
  // Appends the ids of all objects whose bounds overlap `checkBounds`.
  void GetColliding(std::vector<int32_t>& collidingWith, const LRect& checkBounds) const;
  // Finds the nearest bounds hit within maxDistance. Without a hit `t` is maxDistance and `id` is INT32_MAX.
  bool Raycast(const Ray2D& checkRay, LFloat maxDistance, LFloat& t, int32_t& id) const;

 private:
  static constexpr int32_t kMostGrowths = 20;

  bool CanGrowTo(const LRect& objBounds) const;
  void Grow(LVector2 towards);
  void Shrink();

  LFloat initialSize_;
  LFloat minSize_;
  LFloat looseness_;
  std::unique_ptr<BoundsQuadTreeNode> rootNode_;
  int32_t count_ = 0;
};

}  // namespace Lockstep::Collision2D
