// Unused: battles cast rays with VTCollisionSystem.
// A tree of bounding boxes for casting rays at many static shapes. It is built by the surface-area heuristic
// and stored depth-first: a node's first child follows it.
#pragma once

#include <array>
#include <span>
#include <vector>

#include "collision/AABB.h"
#include "collision/Ray.h"

namespace Lockstep::Collision {

struct BVHShapeInfo {
  int32_t ShapeNumber;
  AABB bounds;
  LVector3 centroid;
};

struct LinearBVHNode {
  AABB bounds;
  // In a leaf: index of its first shape.
  int32_t ShapesOffset = 0;
  int32_t secondChildOffset = 0;
  // Number of shapes in a leaf; 0 for an inner node.
  uint8_t nShapes = 0;
  uint8_t axis = 0;
};

class BVH {
 public:
  // The shapes must outlive the tree and not move. A leaf holds at most `mp` shapes, and never more than 255.
  // Only spheres, boxes and capsules: throws NotImplementedError for shapes without bounds.
  void InitBVHAccel(std::span<const BaseShape* const> p, int32_t mp = 4);

  // Whether the ray, whose direction has unit length, hits a shape; `isect` is the nearest hit's parameter.
  bool Intersect(const Ray& ray, LFloat& isect) const;
  // Whether the ray hits any shape between the parameters `tmin` and `tmax`.
  bool IntersectP(const Ray& ray, LFloat tmin, LFloat tmax) const;
  // Whether the ray hits the box between `mint` and `maxt`. `invDir` contains the reciprocals of its
  // direction, `dirIsNeg` their signs.
  static bool IntersectP(const AABB& bounds, const Ray& ray, const LVector3& invDir,
                         const std::array<int32_t, 3>& dirIsNeg, LFloat mint, LFloat maxt);

  const std::vector<LinearBVHNode>& nodes() const { return nodes_; }
  // All shapes in the order of the leaves.
  const std::vector<const BaseShape*>& Shapes() const { return shapes_; }

 private:
  struct Walk;

  void recursiveBuild(std::span<const BaseShape* const> p, std::span<BVHShapeInfo> buildData, int32_t start,
                      int32_t end);
  // Index at which to split the range, or `end` to make it a leaf.
  int32_t FindCut(std::span<BVHShapeInfo> buildData, int32_t start, int32_t end, const AABB& bounds,
                  int32_t& dim) const;
  void Visit(int32_t index, Walk& walk) const;

  int32_t maxPrimsInNode_ = 4;
  std::vector<LinearBVHNode> nodes_;
  std::vector<const BaseShape*> shapes_;
};

}  // namespace Lockstep::Collision
