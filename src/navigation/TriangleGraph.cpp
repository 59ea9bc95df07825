/*
 * Builds the whole graph in the constructor: triangles from corner indices, then their shared
 * edges, the border count and the search tree. The order matters, because edges point into
 * triangles_ and each triangle's connections refer to edges_, so neither vector may grow after
 * Connect. CountBorderEdges in turn reads these connections. Triangles count as neighbours only if
 * they use the same vertex indices; equal coordinates aren't enough.
 */
#include "navigation/TriangleGraph.h"

#include <algorithm>
#include <stdexcept>

#include "core/Logging.h"

namespace navigation {
namespace {

using Lockstep::Logging::Debug;
using Lockstep::Logging::Logger;
using Corners = std::span<const int32_t, 3>;

// A limit for invalid meshes: normal triangles share at most three edges, but identical triangles share all
// edges with each other.
constexpr size_t kMaxSharedEdges = 1000000;

// The edge of `a` that `b` shares, as two corners in the order of `a`; -1 without one.
std::pair<int32_t, int32_t> FindSharedEdge(Corners a, Corners b) {
  // Each pair follows the cyclic order of `a`, also across its end. For a = (4, 7, 9) and b = (9,
  // 7, 2) the result is (7, 9).
  const auto has = [&](int32_t corner) { return std::ranges::find(b, corner) != b.end(); };
  if (has(a[0]) && has(a[1])) return {a[0], a[1]};
  if (has(a[2]) && has(a[0])) return {a[2], a[0]};
  if (has(a[1]) && has(a[2])) return {a[1], a[2]};
  return {-1, -1};
}

}  // namespace

TriangleGraph::TriangleGraph(NavMeshData navMeshData) : data_(std::move(navMeshData)) {
  const auto count = static_cast<int32_t>(data_.pathTriangles.size() / 3);
  const auto vertex = [&](int32_t index) -> LVector3 {
    return data_.pathVertices[static_cast<size_t>(index)];
  };
  for (int32_t i = 0; i < count; ++i) {
    const Corners corners = CornersOf(i);
    triangles_.emplace_back(i, vertex(corners[0]), vertex(corners[1]), vertex(corners[2]));
  }
  Connect(FindSharedEdges());
  CountBorderEdges();
  bspTree.Init(triangles_);
  Debug::Log("mapId{0} triangles{1} totalEdges{2} connEdges{3} disConnEdges{4}", data_.mapID, count,
             GetNumTotalEdges(), GetNumConnectedEdges(), GetNumDisconnectedEdges());
}

const Triangle* TriangleGraph::GetTriangle(int32_t triId) const {
  return triId >= 0 && triId < GetNodeCount() ? &triangles_[static_cast<size_t>(triId)] : nullptr;
}

Corners TriangleGraph::CornersOf(int32_t triangle) const {
  return std::span(data_.pathTriangles).subspan(static_cast<size_t>(triangle) * 3).first<3>();
}

// Shared edges in both directions, sorted by the triangle that they leave, then by the one that they enter.
std::vector<TriangleGraph::SharedEdge> TriangleGraph::FindSharedEdges() const {
  // Lists the triangles around each vertex, so that a triangle is compared only with those that
  // touch one of its corners.
  std::vector<std::vector<int32_t>> around(data_.pathVertices.size());
  for (int32_t i = 0; i < GetNodeCount(); ++i) {
    for (const int32_t corner : CornersOf(i)) around[static_cast<size_t>(corner)].push_back(i);
  }
  std::vector<SharedEdge> shared;
  std::vector<int32_t> near;
  for (int32_t i = 0; i < GetNodeCount(); ++i) {
    near.clear();
    for (const int32_t corner : CornersOf(i)) {
      const auto& others = around[static_cast<size_t>(corner)];
      near.insert(near.end(), others.begin(), others.end());
    }
    // A neighbour across an edge is listed once for each shared corner. Sorting brings these
    // duplicates together for `unique`, and also gives the connections their order by index.
    std::ranges::sort(near);
    near.erase(std::unique(near.begin(), near.end()), near.end());
    for (const int32_t other : near) {
      if (other == i) continue;
      // `right` and `left` are as seen from the triangle with the lower index, so swap them for the other.
      const auto [right, left] = FindSharedEdge(CornersOf(std::min(i, other)), CornersOf(std::max(i, other)));
      if (right < 0) continue;
      // Both directions count towards the limit: 1000 identical triangles give 999000 entries and
      // pass, while 1001 would give 1001000 and throw.
      if (shared.size() == kMaxSharedEdges)
        throw std::runtime_error("Too many triangles of a navigation mesh share an edge");
      // If triangle 2 is (4, 7, 9) and triangle 5 is (9, 7, 2), this stores {2, 5, 7, 9} and later
      // {5, 2, 9, 7}.
      shared.push_back(i < other ? SharedEdge{i, other, right, left} : SharedEdge{i, other, left, right});
    }
  }
  return shared;
}

void TriangleGraph::Connect(std::span<const SharedEdge> shared) {
  Debug::LogFormat("连接个数：{0}", shared.size());
  edges_.reserve(shared.size());
  for (const SharedEdge& edge : shared) {
    const Triangle& from = triangles_[static_cast<size_t>(edge.from)];
    const Triangle& to = triangles_[static_cast<size_t>(edge.to)];
    edges_.push_back({data_.pathVertices[static_cast<size_t>(edge.right)],
                      data_.pathVertices[static_cast<size_t>(edge.left)], &from, &to});
    Logger::Trace("Triangle：{0} -->{1} {2}-->{3}", edge.from, edge.to, from, to);
  }
  // The edges are sorted by the triangle they leave, so one pass cuts them into consecutive runs.
  // If they leave triangles 0, 0 and 2, triangle 1 gets an empty span and `next` stays where it
  // is.
  auto next = edges_.cbegin();
  for (Triangle& triangle : triangles_) {
    const auto end =
        std::find_if(next, edges_.cend(), [&](const auto& edge) { return edge.fromNode != &triangle; });
    triangle.connections = {next, end};
    next = end;
  }
}

void TriangleGraph::CountBorderEdges() {
  for (const Triangle& triangle : triangles_) {
    auto edges = static_cast<int32_t>(triangle.connections.size());
    const std::pair<const LVector3&, const LVector3&> own[] = {
        {triangle.a, triangle.b}, {triangle.b, triangle.c}, {triangle.c, triangle.a}};
    // A side is a border if no connection has the same corners in the same direction. A neighbour
    // turned over runs along the shared edge the other way, so the one with the higher index finds
    // no match: with one connection it counts three borders, and the sum of 4 exposes it.
    const int32_t border =
        edges > 2 ? 0 : static_cast<int32_t>(std::ranges::count_if(own, [&](const auto& edge) {
          return std::ranges::none_of(triangle.connections, [&](const TriangleEdge& shared) {
            return shared.rightVertex == edge.first && shared.leftVertex == edge.second;
          });
        }));
    edges += border;
    disconnected_ += border;
    // A faulty triangle is only recorded and logged; it keeps its connections and stays in the
    // graph.
    if (edges == 3) continue;
    faulty_.push_back(triangle.index);
    Debug::LogError("Wrong number of edges ({0}) in triangle {1}", edges, triangle.index);
  }
}

}  // namespace navigation
