// A* over the triangles of a mesh. Every edge costs the same while the heuristic counts distance, so routes
// cross few edges and need not be the shortest.
#pragma once

#include "navigation/NodeBinaryHeap.h"
#include "navigation/TriangleGraph.h"

namespace navigation {

// The edges that a route crosses, and the places where it starts and ends.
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

  // Fills an empty path; false when there is no route.
  bool SearchPath(const Triangle* startNode, const Triangle* endNode, TriangleGraphPath& outPath);

 private:
  enum class Category { Unvisited, Open, Closed };
  // All that a search reads of a triangle, in one line of the processor's cache.
  struct alignas(64) NodeRecord {
    int32_t searchId = 0;
    Category category = Category::Unvisited;
    // The triangle and the edge from which it was reached; the start has none.
    int32_t from = -1, connection = -1;
    LFloat costSoFar;
    LFloat estimate;  // of the cost from here
    TriangleHeuristic heuristic;
  };

  void Begin(int32_t start, const NodeRecord& end);
  void VisitChildren(int32_t current, const NodeRecord& end);
  void Open(int32_t node, LFloat costSoFar, int32_t from, int32_t connection);
  NodeRecord& GetNodeRecord(int32_t node);
  void GeneratePath(int32_t last, TriangleGraphPath& outPath);

  std::span<const TriangleEdge> edges_;
  // Where they lead, and the first of each triangle. A search reads only these.
  std::vector<int32_t> targets_, firstEdges_;
  // One for each triangle. A record of an earlier search counts as new, so nothing is ever cleared.
  std::vector<NodeRecord> nodeRecords_;
  NodeBinaryHeap openList_;
  int32_t searchId_ = 0;
};

}  // namespace navigation
