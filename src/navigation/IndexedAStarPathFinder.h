// Finds routes over the triangles of a mesh with A*. Every edge has the same cost, but the heuristic uses
// distances. So routes cross few edges and are not always the shortest.
#pragma once

#include "navigation/NodeBinaryHeap.h"
#include "navigation/TriangleGraph.h"

namespace navigation {

// The edges that a route crosses, and its start and end.
struct TriangleGraphPath {
  void Clear() {
    nodes.clear();
    startTri = nullptr;
  }

  std::vector<const TriangleEdge*> nodes;
  LVector3 start, end;
  const Triangle* startTri = nullptr;
};

class IndexedAStarPathFinder {
 public:
  explicit IndexedAStarPathFinder(const TriangleGraph& graph);

  // Fills `outPath`, which must be empty. False without a route.
  bool SearchPath(const Triangle* startNode, const Triangle* endNode, TriangleGraphPath& outPath);

 private:
  enum class Category { Unvisited, Open, Closed };
  // All data of a triangle that a search needs, in one cache line.
  struct alignas(64) NodeRecord {
    int32_t searchId = 0;
    Category category = Category::Unvisited;
    // The triangle and edge from which this one was reached; -1 for the start.
    int32_t from = -1, connection = -1;
    LFloat costSoFar;
    LFloat estimate;  // estimated cost from here to the end
    TriangleHeuristic heuristic;
  };

  void Begin(int32_t start, const NodeRecord& end);
  void VisitChildren(int32_t current, const NodeRecord& end);
  void Open(int32_t node, LFloat costSoFar, int32_t from, int32_t connection);
  NodeRecord& GetNodeRecord(int32_t node);
  void GeneratePath(int32_t last, TriangleGraphPath& outPath);

  std::span<const TriangleEdge> edges_;
  // Target of each edge, and index of the first edge of each triangle. A search reads only these.
  std::vector<int32_t> targets_, firstEdges_;
  // One record for each triangle. Records with the id of an earlier search count as unvisited, so they need
  // no clearing.
  std::vector<NodeRecord> nodeRecords_;
  NodeBinaryHeap openList_;
  int32_t searchId_ = 0;
};

}  // namespace navigation
