// The points of a path: the shortest line through the edges that a route crosses. Paths are pooled: `Claim`
// takes one from the pool, and the returned pointer owns it.
#pragma once

#include <vector>

#include "core/ObjectPool.h"
#include "navigation/Funnel.h"
#include "navigation/IndexedAStarPathFinder.h"

namespace navigation {

class TrianglePointPath final : public Vantorel::IPooledObject {
 public:
  using Pool = Vantorel::ObjectPool<TrianglePointPath>;
  using Pointer = Pool::Pointer;

  static Pointer Claim() { return Pool::Claim(); }
  // The points remain readable until the path is filled again.
  static void Release(Pointer path) { Pool::Release(std::move(path)); }
  static void Warmup(int32_t count) { Pool::Warmup(count); }

  void Clear() { vectors_.clear(); }
  void CalculateForGraphPath(const TriangleGraphPath& trianglePath);

  // From start to end; empty without a route.
  const std::vector<LVector3>& getVectors() const { return vectors_; }
  int32_t getSize() const { return static_cast<int32_t>(vectors_.size()); }

  // Positions on the mesh, at height 0.
  LVector3 start, end;

  void OnEnterPool() override {}

 private:
  void MoveStartOnto(const Triangle& triangle);
  void CalculateEdgePoints(std::span<const TriangleEdge* const> edges);

  std::vector<LVector3> vectors_;
};

}  // namespace navigation
