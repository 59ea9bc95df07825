// Finds the boxes that a ray may cut, in the order of their slots. It only sorts out, by the ground they
// stand on, and never leaves out a box which the exact test would hit, rounding included.
#pragma once

#include "collision/BaseShape.h"
#include "collision/StripIndex.h"

namespace Lockstep::Collision {

class SceneryIndex {
 public:
  // Null stands for a collider without shapes, which every ray is to find.
  void Set(int32_t slot, const BaseShape* shape);
  void Clear();
  class Ray;

 private:
  StripIndex strips_;
  float reach_ = 0;  // no box lies further from the origin along x or z, but for those found everywhere
};

class SceneryIndex::Ray {
 public:
  // Hits count up to `maxDistance`; 0 sets no limit.
  Ray(const SceneryIndex& index, const LVector3& o, const LVector3& d, LFloat maxDistance);
  // The next slot; -1 at the end.
  int32_t Next();

 private:
  static constexpr size_t kBlock = StripIndex::kBlock;
  static constexpr size_t kMostPieces = 64;

  void Load();

  const SceneryIndex& index_;
  // The ground under it, piece by piece.
  std::array<StripIndex::Area, kMostPieces> pieces_;
  size_t count_ = 1;

  StripIndex::Block near_;
  size_t block_ = -kBlock;
  size_t word_ = kBlock;
};

}  // namespace Lockstep::Collision
