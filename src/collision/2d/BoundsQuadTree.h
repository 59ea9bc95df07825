// A loose quadtree over the bounds of 2D colliders. It grows towards objects outside and shrinks again.
// It keeps plain pointers: a proxy is in one tree at a time and leaves it before its own end.
#pragma once

#include "collision/2d/BoundsQuadTreeNode.h"

namespace Lockstep::Collision2D {

class BoundsQuadTree {
 public:
  // Never smaller than the initial size. The looseness goes from 1 to 2.
  BoundsQuadTree(LFloat initialWorldSize, LVector2 initialWorldPos, LFloat minNodeSize, LFloat loosenessVal);

  int32_t Count() const { return count_; }
  LRect GetMaxBounds() const { return rootNode_->GetSquare().GetBounds(looseness_); }

  // False when it lies too far away to grow there: then it stays in the root, where only Remove finds it.
  bool Add(ColliderProxy& obj, const LRect& objBounds);
  bool Remove(ColliderProxy& obj);
  // Keeps its node and its place there while that node still contains it.
  void UpdateObj(ColliderProxy& obj, const LRect& bound);

  // Whether the bounds of any but `obj` overlap.
  bool IsColliding(const ColliderProxy& obj, const LRect& checkBounds) const;
  // Appends the ids of all whose bounds overlap.
  void GetColliding(std::vector<int32_t>& collidingWith, const LRect& checkBounds) const;
  // The nearest bounds hit within maxDistance; else `t` is maxDistance and `id` the largest number.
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
