/*
 * Builds a tree of bounding boxes over shapes and casts rays at it. InitBVHAccel computes a box
 * per shape; recursiveBuild then lets FindCut reorder and split each range, and appends nodes and
 * leaf shapes to two flat arrays. Both ray queries descend through these arrays with Visit and
 * share a Walk, whose `maxt` shrinks with each hit. Boxes are computed only during the build, so a
 * shape that changes later needs a new build.
 */
#include "collision/unused/BVH.h"

#include <algorithm>

#include "collision/Capsule.h"
#include "collision/ClosestPoints.h"
#include "collision/Intersections.h"
#include "collision/NotImplementedError.h"
#include "collision/unused/Algorithm.h"

namespace Lockstep::Collision {

namespace {

constexpr int32_t kBuckets = 12;
// The largest count that fits into the 8 bits of `nShapes`.
constexpr int32_t kMaxPrimsInLeaf = 255;

AABB Around(const LVector3& center, const LVector3& reach) {
  return {center - reach, center + reach};
}

AABB WorldBox(const BaseShape& shape) {
  switch (shape.ColType()) {
    case EColType::Sphere: {
      const auto& sphere = static_cast<const Sphere&>(shape);
      return Around(sphere.c, {sphere.r, sphere.r, sphere.r});
    }
    case EColType::AABB:
      return static_cast<const AABB&>(shape);
    case EColType::Capsule: {
      const auto& capsule = static_cast<const Capsule&>(shape);
      const LFloat r = capsule.r;
      // An hDir of (0, -2, 0) and a radius of 1 give a reach of (1, 3, 1).
      return Around(capsule.c, capsule.hDir().abs() + LVector3(r, r, r));
    }
    case EColType::OBB: {
      const auto& box = static_cast<const OBB&>(shape);
      // One raw unit is added for each of the three roundings.
      LVector3 reach = LVector3::FromRaw(3, 3, 3);
      // Summing the absolute axis vectors covers every corner: two axes at 45 degrees to x, each
      // with extent 1, reach about 0.71 + 0.71 = 1.41 along x.
      for (int32_t i = 0; i < 3; ++i) reach += (box.u[i] * box.e[i]).abs();
      return Around(box.c, reach);
    }
    default:
      throw NotImplementedError("A shape without bounds cannot be in a BVH");
  }
}

// `t` is the ray's parameter for every kind.
bool HitShape(const BaseShape& shape, const Ray& ray, LFloat& t) {
  LVector3 p;
  switch (shape.ColType()) {
    case EColType::Sphere:
      return Utils::IntersectRaySphere(ray.o, ray.d, static_cast<const Sphere&>(shape), t, p);
    case EColType::AABB:
      return Utils::IntersectRayAABB(ray.o, ray.d, static_cast<const AABB&>(shape), t, p);
    case EColType::OBB: {
      const auto& box = static_cast<const OBB&>(shape);
      // The ray is moved into the box's frame. A rotation keeps lengths, so `t` also holds for the
      // original ray; `p` would not, but it is dropped.
      return Utils::IntersectRayAABB(box.ToFrame(ray.o), box.u.WorldToLocal(ray.d), box.ToAABB(), t, p);
    }
    default:
      // Capsules have no ray test.
      return false;
  }
}

// The bounds must have an extent along `dim`, which is the divisor. Between 0 and 6, a centroid at
// 3 falls into bucket 6; one at 6 would give 12 and is clamped to 11.
int32_t BucketOf(const BVHShapeInfo& info, int32_t dim, const AABB& centroidBounds) {
  const LFloat offset = info.centroid[dim] - centroidBounds.min[dim];
  const LFloat part = offset / (centroidBounds.max[dim] - centroidBounds.min[dim]);
  return LMath::Clamp((part * kBuckets).ToInt(), 0, kBuckets - 1);
}

struct BucketInfo {
  int32_t count = 0;
  AABB bounds;

  void Add(const BucketInfo& other) {
    if (other.count == 0) return;
    count += other.count;
    bounds = Utils::Union(bounds, other.bounds);
  }
  LFloat Cost() const { return bounds.SurfaceArea() * count; }
};

}  // namespace

void BVH::InitBVHAccel(std::span<const BaseShape* const> p, int32_t mp) {
  std::vector<BVHShapeInfo> buildData;
  buildData.reserve(p.size());
  for (const BaseShape* shape : p) {
    const AABB bounds = WorldBox(*shape);
    // Stores the index into `p`, because the build reorders buildData but not `p`.
    buildData.push_back({static_cast<int32_t>(buildData.size()), bounds, bounds.c()});
  }
  // The members change only after all boxes exist, so if WorldBox throws, the previous tree
  // remains.
  maxPrimsInNode_ = std::min(mp, kMaxPrimsInLeaf);
  nodes_.clear();
  shapes_.clear();
  shapes_.reserve(p.size());
  if (!p.empty()) recursiveBuild(p, buildData, 0, static_cast<int32_t>(p.size()));
}

void BVH::recursiveBuild(std::span<const BaseShape* const> p, std::span<BVHShapeInfo> buildData,
                         int32_t start, int32_t end) {
  LinearBVHNode node;
  node.bounds = buildData[start].bounds;
  for (int32_t i = start + 1; i < end; ++i) node.bounds = Utils::Union(node.bounds, buildData[i].bounds);

  int32_t dim = 0;
  // A single shape becomes a leaf whatever the limit is. Longer ranges end here only if they fit
  // into maxPrimsInNode_, which keeps the cast to 8 bits lossless.
  const int32_t cut = end - start == 1 ? end : FindCut(buildData, start, end, node.bounds, dim);
  if (cut == end) {
    node.ShapesOffset = static_cast<int32_t>(shapes_.size());
    node.nShapes = static_cast<uint8_t>(end - start);
    for (int32_t i = start; i < end; ++i) shapes_.push_back(p[buildData[i].ShapeNumber]);
    nodes_.push_back(node);
    return;
  }
  node.axis = static_cast<uint8_t>(dim);
  const size_t index = nodes_.size();
  nodes_.push_back(node);
  recursiveBuild(p, buildData, start, cut);
  // Known only once the whole first subtree is appended. The node is reached by index because the
  // recursion may reallocate nodes_. Three shapes in separate leaves give root 0, leaf 1, inner
  // node 2 and leaves 3 and 4; the root stores 2 here.
  nodes_[index].secondChildOffset = static_cast<int32_t>(nodes_.size());
  recursiveBuild(p, buildData, cut, end);
}

int32_t BVH::FindCut(std::span<BVHShapeInfo> buildData, int32_t start, int32_t end, const AABB& bounds,
                     int32_t& dim) const {
  AABB centroidBounds = buildData[start].bounds;
  for (int32_t i = start; i < end; ++i) {
    centroidBounds = Utils::Union(centroidBounds, buildData[i].centroid);
  }
  dim = centroidBounds.MaximumExtent();
  const int32_t count = end - start;
  const int32_t mid = start + count / 2;
  // Without an extent BucketOf would divide by zero, so a range too long for a leaf is simply
  // halved.
  if (centroidBounds.max[dim] == centroidBounds.min[dim]) return count > maxPrimsInNode_ ? mid : end;

  // Small ranges skip the buckets and are split at the median, even if they would fit into one
  // leaf.
  if (count <= 4) {
    Algorithm::NthElement(buildData, start, mid, end, [dim](const BVHShapeInfo& a, const BVHShapeInfo& b) {
      return a.centroid[dim].CompareTo(b.centroid[dim]);
    });
    return mid;
  }

  std::array<BucketInfo, kBuckets> buckets;
  for (int32_t i = start; i < end; ++i) {
    BucketInfo& bucket = buckets[BucketOf(buildData[i], dim, centroidBounds)];
    bucket.bounds =
        bucket.count == 0 ? buildData[i].bounds : Utils::Union(bucket.bounds, buildData[i].bounds);
    ++bucket.count;
  }
  LFloat minCost = LFloat::FLT_MAX;
  int32_t splitBucket = 0;
  for (int32_t split = 0; split < kBuckets - 1; ++split) {
    BucketInfo sides[2];
    for (int32_t i = 0; i < kBuckets; ++i) sides[i <= split ? 0 : 1].Add(buckets[i]);
    // Expected cost, where testing one shape counts 1 and the extra node 1/8. With an area of 100,
    // sides of 40 with 3 shapes and 50 with 5 cost 0.125 + (120 + 250) / 100 = 3.825, less than
    // the 8 of a leaf.
    const LFloat cost = LFloat::one / 8 + (sides[0].Cost() + sides[1].Cost()) / bounds.SurfaceArea();
    if (cost < minCost) {
      minCost = cost;
      splitBucket = split;
    }
  }
  if (count <= maxPrimsInNode_ && minCost >= count) return end;

  // Has to use the same buckets as the cost estimate, or the sides would differ from those that
  // were compared.
  const int32_t cut = Algorithm::Partition(buildData, start, end, [&](const BVHShapeInfo& info) {
    return BucketOf(info, dim, centroidBounds) <= splitBucket;
  });
  // All shapes are in one bucket; split the range in the middle.
  return cut == start || cut == end ? mid : cut;
}

// State of one query.
struct BVH::Walk {
  const Ray& ray;
  LFloat maxt;
  bool stopAtFirst;
  bool hit = false;
  LVector3 invDir{1 / ray.d.x, 1 / ray.d.y, 1 / ray.d.z};
  std::array<int32_t, 3> dirIsNeg{invDir.x < LFloat::zero, invDir.y < LFloat::zero, invDir.z < LFloat::zero};
};

void BVH::Visit(int32_t index, Walk& walk) const {
  const LinearBVHNode& node = nodes_[index];
  // `maxt` is the nearest hit so far, so boxes that begin beyond it are skipped with all their
  // contents.
  if (!IntersectP(node.bounds, walk.ray, walk.invDir, walk.dirIsNeg, LFloat::zero, walk.maxt)) return;
  for (int32_t i = 0; i < node.nShapes; ++i) {
    LFloat t;
    if (!HitShape(*shapes_[node.ShapesOffset + i], walk.ray, t) || t >= walk.maxt) continue;
    walk.hit = true;
    walk.maxt = t;
    if (walk.stopAtFirst) return;
  }
  if (node.nShapes > 0) return;
  int32_t near = index + 1;
  int32_t far = node.secondChildOffset;
  // The first child holds the lower side of the axis, so a ray in negative direction meets the
  // second one first. The order only saves work; it doesn't change the nearest distance.
  if (walk.dirIsNeg[node.axis]) std::swap(near, far);
  Visit(near, walk);
  if (!(walk.hit && walk.stopAtFirst)) Visit(far, walk);
}

bool BVH::Intersect(const Ray& ray, LFloat& isect) const {
  Walk walk{ray, LFloat::FLT_MAX, false};
  if (!nodes_.empty()) Visit(0, walk);
  isect = walk.hit ? walk.maxt : LFloat::zero;
  return walk.hit;
}

bool BVH::IntersectP(const Ray& ray, LFloat tmin, LFloat tmax) const {
  // Start the ray at `tmin`, so that shapes before the interval are behind it.
  const Ray from(ray.o + ray.d * tmin, ray.d);
  // Parameters now count from `tmin`: an interval from 2 to 5 becomes a limit of 3. A hit exactly
  // at the limit doesn't count.
  Walk walk{from, tmax - tmin, true};
  if (!nodes_.empty()) Visit(0, walk);
  return walk.hit;
}

bool BVH::IntersectP(const AABB& bounds, const Ray& ray, const LVector3& invDir,
                     const std::array<int32_t, 3>& dirIsNeg, LFloat mint, LFloat maxt) {
  LFloat tmin = LFloat::FLT_MIN;
  LFloat tmax = LFloat::FLT_MAX;
  for (int32_t i = 0; i < 3; ++i) {
    if (ray.d[i] == LFloat::zero) {
      // The ray is parallel to these two planes: it lies between them, or misses.
      if (ray.o[i] < bounds.min[i] || ray.o[i] > bounds.max[i]) return false;
      continue;
    }
    // A ray in negative direction enters through the upper plane. From 10 with direction -1, a box
    // from 2 to 4 is entered at (4 - 10) * -1 = 6 and left at 8.
    tmin = LMath::Max(tmin, (bounds[dirIsNeg[i]][i] - ray.o[i]) * invDir[i]);
    tmax = LMath::Min(tmax, (bounds[1 - dirIsNeg[i]][i] - ray.o[i]) * invDir[i]);
    if (tmin > tmax) return false;
  }
  return tmin < maxt && tmax > mint;
}

}  // namespace Lockstep::Collision
