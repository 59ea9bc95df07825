// Triangles of a navigation mesh as nodes of a graph, and the edges that connect them.
#pragma once

#include <array>
#include <span>
#include <string>

#include "navigation/Geometry.h"

namespace navigation {

struct Triangle;

// The edge that leads from `fromNode` to its neighbour `toNode`. Despite its name, `rightVertex` is on the
// left of a walker who crosses the edge in this direction.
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
  // Sorted by index of the neighbour. The order decides between equally good routes.
  std::span<const TriangleEdge> connections;
};
std::string ToText(const Triangle& triangle);

// Estimates the distance between two triangles for a search, from the centres of their edges on the ground
// plane.
class TriangleHeuristic {
 public:
  TriangleHeuristic() = default;
  explicit TriangleHeuristic(const Triangle& triangle);
  // The shortest distance between an edge centre of this triangle and one of the other.
  LFloat Estimate(const TriangleHeuristic& endNode) const;

 private:
  std::array<int32_t, 3> x_{}, z_{};  // edge centres as raw values
};

}  // namespace navigation
