/*
 * Expands the open triangle with the lowest sum of cost so far and estimate. SearchPath starts
 * with Begin, then alternates between popping a triangle and VisitChildren, which hands new or
 * improved neighbours to Open; GeneratePath finally follows the records back from the end. Records
 * and open list are reused by the next search, so searches on one finder must not overlap.
 */
#include "navigation/IndexedAStarPathFinder.h"

#include <algorithm>

#include "core/Logging.h"

namespace navigation {
namespace {

// Cost of every edge.
constexpr LFloat kCost = LFloat::one;

}  // namespace

// The edges must be grouped by triangle, in index order: with 2, 3 and 1 connections,
// `firstEdges_` becomes 0, 2, 5, 6, so triangle 1 owns edges 2 to 4. `edges_` is only a view, so
// the graph must outlive the finder.
IndexedAStarPathFinder::IndexedAStarPathFinder(const TriangleGraph& graph)
    : edges_(graph.GetEdges()),
      firstEdges_{0},
      nodeRecords_(graph.GetTriangles().size()),
      openList_(graph.GetTriangles().size()) {
  for (const TriangleEdge& edge : edges_) targets_.push_back(edge.toNode->index);
  for (const Triangle& triangle : graph.GetTriangles()) {
    firstEdges_.push_back(firstEdges_.back() + static_cast<int32_t>(triangle.connections.size()));
    nodeRecords_[static_cast<size_t>(triangle.index)].heuristic = TriangleHeuristic(triangle);
  }
}

bool IndexedAStarPathFinder::SearchPath(const Triangle* startNode, const Triangle* endNode,
                                        TriangleGraphPath& outPath) {
  if (!startNode || !endNode) {
    Lockstep::Logging::Debug::LogError(startNode ? "终点坐标不在寻路层中" : "起点坐标不在寻路层中");
    return false;
  }
  const NodeRecord& end = nodeRecords_[static_cast<size_t>(endNode->index)];
  Begin(startNode->index, end);
  while (openList_.size() > 0) {
    const int32_t current = openList_.Pop();
    GetNodeRecord(current).category = Category::Closed;
    // The search ends when the end is popped, not when it is first reached, as a cheaper way could
    // still turn up. If start and end are equal, the route has no edges.
    if (current == endNode->index) {
      GeneratePath(current, outPath);
      return true;
    }
    VisitChildren(current, end);
  }
  return false;
}

void IndexedAStarPathFinder::Begin(int32_t start, const NodeRecord& end) {
  // Must change before the first GetNodeRecord of a search. Restarting at 1 avoids an overflow.
  searchId_ = searchId_ == std::numeric_limits<int32_t>::max() ? 1 : searchId_ + 1;
  openList_.Clear();
  NodeRecord& record = GetNodeRecord(start);
  record.estimate = record.heuristic.Estimate(end.heuristic);
  Open(start, LFloat::zero, -1, -1);
}

void IndexedAStarPathFinder::VisitChildren(int32_t current, const NodeRecord& end) {
  const LFloat cost = GetNodeRecord(current).costSoFar + kCost;
  const int32_t last = firstEdges_[static_cast<size_t>(current) + 1];
  for (int32_t edge = firstEdges_[static_cast<size_t>(current)]; edge < last; ++edge) {
    const int32_t node = targets_[static_cast<size_t>(edge)];
    NodeRecord& record = GetNodeRecord(node);
    if (record.category == Category::Unvisited) {
      record.estimate = record.heuristic.Estimate(end.heuristic);
    } else if (record.costSoFar <= cost) {
      // With equal cost, the way found first stays.
      continue;
    } else if (record.category == Category::Open) {
      // The heap can't change a value in place, so the node leaves before Open adds it again.
      openList_.Remove(node);
    }
    Open(node, cost, current, edge);
  }
}

// Adds a node to the open list, even if it was closed already.
void IndexedAStarPathFinder::Open(int32_t node, LFloat costSoFar, int32_t from, int32_t connection) {
  NodeRecord& record = GetNodeRecord(node);
  record.category = Category::Open;
  record.costSoFar = costSoFar;
  record.from = from;
  record.connection = connection;
  openList_.Add(node, costSoFar + record.estimate);
}

// Resets only the category. Cost and origin may stem from an earlier search until Open sets them,
// so check the category first.
IndexedAStarPathFinder::NodeRecord& IndexedAStarPathFinder::GetNodeRecord(int32_t node) {
  NodeRecord& record = nodeRecords_[static_cast<size_t>(node)];
  if (record.searchId != searchId_) record.category = Category::Unvisited;
  record.searchId = searchId_;
  return record;
}

void IndexedAStarPathFinder::GeneratePath(int32_t last, TriangleGraphPath& outPath) {
  // The start has no origin, which ends the walk. The edges come out last first.
  for (const NodeRecord* record = &GetNodeRecord(last); record->from >= 0;
       record = &GetNodeRecord(record->from)) {
    outPath.nodes.push_back(&edges_[static_cast<size_t>(record->connection)]);
  }
  std::ranges::reverse(outPath.nodes);
}

}  // namespace navigation
