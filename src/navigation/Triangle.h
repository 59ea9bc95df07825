// The triangles of a navigation mesh as nodes of a graph, and the edges by which a walker gets from one to
// the next.
#pragma once

#include <array>
#include <span>
#include <string>

#include "navigation/Geometry.h"

namespace navigation {

struct Triangle;

// An edge of `fromNode`, in its direction. For the walker who crosses it, `rightVertex` lies on the left.
struct TriangleEdge {
  LVector3 rightVertex, leftVertex;
  const Triangle* fromNode = nullptr;
  const Triangle* toNode = nullptr;
};

struct Triangle {
  Triangle(int32_t index, const LVector3& a, const LVector3& b, const LVector3& c);

  int32_t index;
  LVector3 a, b, c;
  // Mean height.
  LFloat y;
  // By ascending index of the neighbours. The order decides between routes that are equally good.
  std::span<const TriangleEdge> connections;
};
std::string ToText(const Triangle& triangle);

// What a search estimates the way between two triangles by: the middles of their edges on the ground plane.
class TriangleHeuristic {
 public:
  TriangleHeuristic() = default;
  explicit TriangleHeuristic(const Triangle& triangle);
  // The least distance between two of them, one of each triangle.
  LFloat Estimate(const TriangleHeuristic& endNode) const;

 private:
  std::array<int32_t, 3> x_{}, z_{};  // raw
};

}  // namespace navigation
