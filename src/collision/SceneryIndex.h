// Preselects the static boxes of a collision world that a ray may hit, in the order of their slots there. It
// compares only areas on the ground. It never omits a box that the exact ray test (Intersections.h) would
// hit, even by a rounding error.
#pragma once

#include "collision/BaseShape.h"
#include "collision/StripIndex.h"

namespace Lockstep::Collision {

class SceneryIndex {
 public:
  // Null for a collider without shapes, which every ray finds.
  void Set(int32_t slot, const BaseShape* shape);
  void Clear();
  class Ray;

 private:
  StripIndex strips_;
  // largest absolute coordinate of all boxes, without far or huge ones, which every ray finds
  float reach_ = 0;
};

class SceneryIndex::Ray {
 public:
  // Finds hits up to `maxDistance`; 0 means no limit.
  Ray(const SceneryIndex& index, const LVector3& o, const LVector3& d, LFloat maxDistance);
  // The next slot; -1 at the end.
  int32_t Next();

 private:
  static constexpr size_t kBlock = StripIndex::kBlock;
  static constexpr size_t kMostPieces = 64;

  void Load();

  const SceneryIndex& index_;
  // Areas on the ground along the ray.
  std::array<StripIndex::Area, kMostPieces> pieces_;
  size_t count_ = 1;

  StripIndex::Block near_;
  size_t block_ = -kBlock;
  size_t word_ = kBlock;
};

}  // namespace Lockstep::Collision
