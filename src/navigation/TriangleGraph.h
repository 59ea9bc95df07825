// A navigation mesh prepared for searching: triangles, their shared edges, and the tree that finds the
// triangle at a position. Immutable.
#pragma once

#include "navigation/BspTree.h"
#include "navigation/NavMeshData.h"

namespace navigation {

class TriangleGraph {
 public:
  explicit TriangleGraph(NavMeshData navMeshData);
  // Not copyable: triangles and edges contain pointers to each other.
  TriangleGraph(const TriangleGraph&) = delete;

  int32_t GetNodeCount() const { return static_cast<int32_t>(triangles_.size()); }
  std::span<const Triangle> GetTriangles() const { return triangles_; }
  // Edges of all triangles, in the order of the triangles.
  std::span<const TriangleEdge> GetEdges() const { return edges_; }
  // Null without such a triangle.
  const Triangle* GetTriangle(int32_t triId) const;
  // The triangle at a position; its height is ignored.
  const Triangle* GetTriangle(const LVector3& point) const { return GetTriangle(bspTree.GetTriangle(point)); }

  // These count border edges, shared edges, and both.
  int32_t GetNumDisconnectedEdges() const { return disconnected_; }
  int32_t GetNumConnectedEdges() const { return static_cast<int32_t>(edges_.size() / 2); }
  int32_t GetNumTotalEdges() const { return disconnected_ + GetNumConnectedEdges(); }
  // Indices of the triangles that are turned over or share an edge with several others. Paths may miss them.
  std::span<const int32_t> GetFaultyTriangles() const { return faulty_; }

  BspTree bspTree;

 private:
  struct SharedEdge {
    int32_t from, to, right, left;
  };
  std::span<const int32_t, 3> CornersOf(int32_t triangle) const;
  std::vector<SharedEdge> FindSharedEdges() const;
  void Connect(std::span<const SharedEdge> shared);
  void CountBorderEdges();

  NavMeshData data_;
  std::vector<Triangle> triangles_;
  std::vector<TriangleEdge> edges_;
  int32_t disconnected_ = 0;
  std::vector<int32_t> faulty_;
};

}  // namespace navigation
