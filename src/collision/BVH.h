// A tree of boxes over shapes that do not move, for casting rays at many of them. Built by the surface-area
// heuristic and stored depth-first: a node's first child follows it.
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
  // Of a leaf: its first shape.
  int32_t ShapesOffset = 0;
  int32_t secondChildOffset = 0;
  // 0 for an inner node.
  uint8_t nShapes = 0;
  uint8_t axis = 0;
};

class BVH {
 public:
  // The shapes stay where they are as long as the tree is asked. A leaf holds at most `mp` of them, and never
  // more than 255. Spheres, boxes and capsules only: throws NotImplementedError for a kind without bounds.
  void InitBVHAccel(std::span<const BaseShape* const> p, int32_t mp = 4);

  // Whether the ray, whose direction has unit length, hits a shape; `isect` is the nearest hit's parameter.
  bool Intersect(const Ray& ray, LFloat& isect) const;
  // Whether it hits any within the interval.
  bool IntersectP(const Ray& ray, LFloat tmin, LFloat tmax) const;
  // Whether it meets the box there. `invDir` holds the reciprocals of its direction, `dirIsNeg` their signs.
  static bool IntersectP(const AABB& bounds, const Ray& ray, const LVector3& invDir,
                         const std::array<int32_t, 3>& dirIsNeg, LFloat mint, LFloat maxt);

  const std::vector<LinearBVHNode>& nodes() const { return nodes_; }
  // In the order of the leaves.
  const std::vector<const BaseShape*>& Shapes() const { return shapes_; }

 private:
  struct Walk;

  void recursiveBuild(std::span<const BaseShape* const> p, std::span<BVHShapeInfo> buildData, int32_t start,
                      int32_t end);
  // Where to cut the range in two, or `end` to make a leaf of it.
  int32_t FindCut(std::span<BVHShapeInfo> buildData, int32_t start, int32_t end, const AABB& bounds,
                  int32_t& dim) const;
  void Visit(int32_t index, Walk& walk) const;

  int32_t maxPrimsInNode_ = 4;
  std::vector<LinearBVHNode> nodes_;
  std::vector<const BaseShape*> shapes_;
};

}  // namespace Lockstep::Collision
