/*
 * Finds the navigation triangle under a point, or the nearest one, with a binary tree of dividing
 * lines on the ground plane. Init flattens the triangles and has Build divide them recursively
 * along their own edges, cutting those that cross a line; leaves refer to runs of pieces in one
 * shared list. Lookups descend from nodes_[0], so Init must run first. Pieces decide which
 * triangle contains a point, while the nearest search measures to whole triangles and uses the
 * node boxes to skip branches.
 */
#include "navigation/BspTree.h"

#include <algorithm>
#include <set>
#include <stdexcept>

#include "math/LMathExtension.h"

namespace navigation {
namespace {

// A node with this many different triangles or fewer becomes a leaf.
constexpr int32_t kMinTriCount = 3;
// The root has depth 0 and nodes down to depth 20 may still divide, so the deepest leaves are at
// depth 21.
constexpr int32_t kMaxDepth = 20;

using Lockstep::Math::LMathExtension;

// Counts source triangles, not pieces: indices 4, 4 and 7 count as 2. Otherwise the cuts
// themselves could keep a node dividing.
int32_t CountTriangles(std::span<const TriRef> tris) {
  std::vector<int32_t> indices;
  for (const TriRef& tri : tris) indices.push_back(tri.index);
  std::ranges::sort(indices);
  return static_cast<int32_t>(std::unique(indices.begin(), indices.end()) - indices.begin());
}

// Adds a polygon with up to four corners as one or two triangles.
void AddPieces(std::span<const LVector2> points, int32_t index, std::vector<TriRef>& tris) {
  // Forms a fan around the first point: four points give 0-1-2 and 0-2-3, fewer than three give
  // nothing. Pieces without area are dropped.
  for (size_t i = 2; i < std::min<size_t>(points.size(), 4); ++i) {
    const TriRef piece{index, points[0], points[i - 1], points[i]};
    if (piece.HasArea()) tris.push_back(piece);
  }
}

// Cuts a triangle along the line and adds the parts to both sides.
void SplitTri(const SplitPlane& line, const TriRef& tri, std::vector<TriRef> (&sides)[2]) {
  std::vector<LVector2> parts[2];
  const LVector2 corners[] = {tri.a, tri.b, tri.c};
  // Walks the edges from u to v and adds each crossing to both sides. With a on the left and b and
  // c on the right, the left gets ca, a, ab, and the right gets ca, ab, b, c, which becomes two
  // triangles.
  for (int32_t i = 0; i < 3; ++i) {
    const LVector2 u = corners[(i + 2) % 3], v = corners[i];
    const ESplitType su = line.ClassifyPointToPlane(u), sv = line.ClassifyPointToPlane(v);
    if (sv == ESplitType::OnPlane) {
      if (su == ESplitType::OnPlane) continue;
      auto& part = parts[static_cast<int32_t>(su)];
      // If c lies on the line and a and b on one side, c already starts that part and must not be
      // added again when the loop closes.
      if (part.size() != 3 || part[0] != v) part.push_back(v);
      continue;
    }
    auto& part = parts[static_cast<int32_t>(sv)];
    if (su == ESplitType::OnPlane) {
      // A corner on the line also belongs to the side the walk now enters, unless it was just
      // added there.
      if (part.empty() || part.back() != u) part.push_back(u);
    } else if (su != sv) {
      const LVector2 crossing = line.GetIntersectPoint(u, v);
      parts[static_cast<int32_t>(su)].push_back(crossing);
      part.push_back(crossing);
    }
    part.push_back(v);
  }
  for (int32_t side = 0; side < 2; ++side) AddPieces(parts[side], tri.index, sides[side]);
}

}  // namespace

LVector2 SplitPlane::GetIntersectPoint(LVector2 p0, LVector2 p1) const {
  // The quotient is the fraction of the way from p0 to p1. For a line through (2, 0) along (0, 1),
  // from (0, 0) to (4, 0), it is 2 / 4, giving (2, 0). A parallel segment has no such point and
  // yields p0.
  const LFloat denominator = LMath::Cross2D(p1 - p0, dir_);
  if (denominator == LFloat::zero) return p0;
  return p0 + (p1 - p0) * (LMath::Cross2D(a_ - p0, dir_) / denominator);
}

void BspTree::Box::Include(const Box& other) {
  min.Min(other.min);
  max.Max(other.max);
}

void BspTree::Box::Include(const TriRef& tri) {
  for (const LVector2 corner : {tri.a, tri.b, tri.c}) Include({corner, corner});
}

LVector2 BspTree::Box::Clamp(LVector2 p) const {
  return LVector2::Min(LVector2::Max(p, min), max);
}

// ---- Building

void BspTree::Init(std::span<const Triangle> rawTriangles) {
  std::vector<TriRef> tris;
  for (const Triangle& raw : rawTriangles) {
    const TriRef tri{raw.index, LMathExtension::ToLVector2XZ(raw.a), LMathExtension::ToLVector2XZ(raw.b),
                     LMathExtension::ToLVector2XZ(raw.c)};
    // Stores even the triangles left out of the tree, because the code below uses index as a
    // position in triangles_. So raw.index must match the order of the input.
    triangles_.push_back(tri);
    if (raw.y < LFloat::one && tri.HasArea()) tris.push_back(tri);
  }
  // Limits the work of building the tree. A mesh without overlapping triangles needs only a small part of it.
  budget_ = 50 * tris.size() * tris.size() + 100000;
  Build(std::move(tris), 0);
}

int32_t BspTree::Build(std::vector<TriRef> tris, int32_t depth) {
  // The node takes its place before its children do, which puts the root at index 0.
  const auto self = static_cast<int32_t>(nodes_.size());
  Node node;
  // Covers the whole triangles rather than the pieces, to match what FindNearest measures.
  for (const TriRef& tri : tris) node.box.Include(triangles_[static_cast<size_t>(tri.index)]);
  // PickSplittingPlane comes last, as it uses up budget and is not needed if the cheaper tests
  // already make a leaf.
  const bool splits =
      depth <= kMaxDepth && CountTriangles(tris) > kMinTriCount && PickSplittingPlane(tris, node.line);
  if (!splits) {
    node.first = static_cast<int32_t>(pieces_.size());
    node.count = static_cast<int32_t>(tris.size());
    pieces_.insert(pieces_.end(), tris.begin(), tris.end());
  }
  nodes_.push_back(node);
  if (!splits) return self;

  std::vector<TriRef> sides[2];
  for (const TriRef& tri : tris) {
    const ESplitType side = node.line.GetSplitResult(tri.a, tri.b, tri.c);
    if (side == ESplitType::OnPlane) {
      SplitTri(node.line, tri, sides);
    } else {
      sides[static_cast<int32_t>(side)].push_back(tri);
    }
  }
  tris = {};
  for (int32_t side = 0; side < 2; ++side) {
    const int32_t child = Build(std::move(sides[side]), depth + 1);
    // Linked by index after the call, as the recursion grows nodes_ and may move its elements.
    nodes_[static_cast<size_t>(self)].child[side] = child;
  }
  return self;
}

// Boxes runs of 16 triangles, so 40 make groups of 16, 16 and 8. The groups only refer to the
// caller's triangles, which must outlive them.
std::vector<BspTree::Group> BspTree::MakeGroups(std::span<const TriRef> tris) {
  constexpr size_t kTriangles = 16;
  std::vector<Group> groups;
  for (size_t i = 0; i < tris.size(); i += kTriangles) {
    groups.push_back({tris.subspan(i, std::min(kTriangles, tris.size() - i)), {}});
    for (const TriRef& tri : groups.back().tris) groups.back().box.Include(tri);
  }
  return groups;
}

// Selects the triangle edge that divides the triangles most evenly and cuts few of them; false if none
// divides them.
bool BspTree::PickSplittingPlane(std::span<const TriRef> tris, SplitPlane& line) {
  // Every edge may be tested against every triangle, so the cost grows with the square: 100
  // triangles take 10000 from an initial budget of 600000.
  const uint64_t cost = tris.size() * tris.size();
  if (cost > budget_)
    throw std::runtime_error("Too many triangles of a navigation mesh lie across each other");
  budget_ -= cost;
  const std::vector<Group> groups = MakeGroups(tris);
  Box all;
  for (const Group& group : groups) all.Include(group.box);
  // With larger coordinates products may overflow, so that boxes tell nothing about their triangles.
  constexpr LFloat kFarthest = LFloat::FromRaw(1 << 29);
  const bool usesBoxes =
      std::min(all.min.x, all.min.y) > -kFarthest && std::max(all.max.x, all.max.y) < kFarthest;
  const auto count = static_cast<int32_t>(tris.size());
  int32_t best = std::numeric_limits<int32_t>::min();
  std::set<SplitPlane::Key> tried;
  for (const TriRef& tri : tris) {
    for (const SplitPlane& candidate :
         {SplitPlane(tri.a, tri.b), SplitPlane(tri.b, tri.c), SplitPlane(tri.c, tri.a)}) {
      // Neighbours share edges; test each line once.
      if (!tried.insert(candidate.GetKey()).second) continue;
      int32_t sides[3] = {};
      for (const Group& group : groups) {
        // A box wholly on one side settles its whole group with one test. OnPlane means undecided,
        // and then each triangle is tested.
        const ESplitType side =
            usesBoxes ? candidate.GetSplitResult(group.box.min, group.box.max) : ESplitType::OnPlane;
        if (side != ESplitType::OnPlane) {
          sides[static_cast<int32_t>(side)] += static_cast<int32_t>(group.tris.size());
          continue;
        }
        for (const TriRef& other : group.tris)
          ++sides[static_cast<int32_t>(candidate.GetSplitResult(other.a, other.b, other.c))];
      }
      const auto [left, right, cut] = sides;
      // Such a line would hand the complete list to one child and make no progress.
      if (left == count || right == count) continue;
      // Five left, four right and one cut score 12 - 1 - 2 = 9; two left and eight right score 6 -
      // 6 = 0.
      const int32_t score = 3 * std::min(left, right) - std::abs(left - right) - 2 * cut;
      // On a tie the earlier line stays, so the choice follows from the order of the input.
      if (score <= best) continue;
      best = score;
      line = candidate;
    }
  }
  return best != std::numeric_limits<int32_t>::min();
}

// ---- Looking up

const BspTree::Node& BspTree::FindLeaf(LVector2 pos) const {
  const Node* node = &nodes_[0];
  while (node->child[0] >= 0) {
    // A point exactly on the line goes to child 0.
    const bool right = node->line.ClassifyPointToPlane(pos) == ESplitType::Right;
    node = &nodes_[static_cast<size_t>(node->child[right ? 1 : 0])];
  }
  return *node;
}

int32_t BspTree::GetTriangle(LVector2 pos) const {
  const Node& leaf = FindLeaf(pos);
  for (const TriRef& piece :
       std::span(pieces_).subspan(static_cast<size_t>(leaf.first), static_cast<size_t>(leaf.count))) {
    // The first matching piece of the leaf wins, and its index is that of the source triangle.
    if (piece.Contain(pos)) return piece.index;
  }
  return -1;
}

int32_t BspTree::GetTriangle(const LVector3& pos) const {
  return GetTriangle(LMathExtension::ToLVector2XZ(pos));
}

int32_t BspTree::GetClosetNode(const LVector3& position, LVector3& clampedPosition, LFloat& dis) const {
  const LVector2 pos = LMathExtension::ToLVector2XZ(position);
  Nearest nearest{LFloat::zero, GetTriangle(pos), pos};
  if (nearest.index < 0) {
    // The zero distance set above would rule out every triangle, so the search starts again from
    // the defaults.
    nearest = {};
    // Clamp the position, as distances from far away would overflow.
    constexpr LVector2 kMargin{LFloat::f100, LFloat::f100};
    const Box& mesh = nodes_[0].box;
    FindNearest(nodes_[0], Box{mesh.min - kMargin, mesh.max + kMargin}.Clamp(pos), nearest);
  }
  // The height of the position is not kept; y becomes zero.
  clampedPosition = nearest.point.ToInt3();
  // After a search this is a squared distance, measured from the clamped position.
  dis = nearest.dis;
  return nearest.index;
}

// Of several triangles at the same distance the one with the lowest index wins.
void BspTree::FindNearest(const Node& node, LVector2 pos, Nearest& nearest) const {
  const auto distanceTo = [&](LVector2 point) { return (point - pos).sqrMagnitude(); };
  if (node.child[0] < 0) {
    for (const TriRef& piece :
         std::span(pieces_).subspan(static_cast<size_t>(node.first), static_cast<size_t>(node.count))) {
      // Measuring to the whole triangle gives the same distance in each leaf that holds a piece of
      // it.
      const TriRef& tri = triangles_[static_cast<size_t>(piece.index)];
      const Box box{LVector2::Min(tri.a, LVector2::Min(tri.b, tri.c)),
                    LVector2::Max(tri.a, LVector2::Max(tri.b, tri.c))};
      // Clamped: for a tiny triangle, rounding may return a point outside of it.
      const LVector2 point = box.Clamp(Utils::ClosestPointOnTriangle(tri.a, tri.b, tri.c, pos));
      const LFloat distance = distanceTo(point);
      if (distance < nearest.dis || (distance == nearest.dis && tri.index < nearest.index))
        nearest = {distance, tri.index, point};
    }
    return;
  }
  const Node* sides[2];
  LFloat distances[2];
  for (int32_t side = 0; side < 2; ++side) {
    sides[side] = &nodes_[static_cast<size_t>(node.child[side])];
    // An empty leaf has no triangle to measure to, so it is put at the greatest distance.
    const bool empty = sides[side]->child[0] < 0 && sides[side]->count == 0;
    distances[side] = empty ? LFloat::MaxValue : distanceTo(sides[side]->box.Clamp(pos));
  }
  // Searching the nearer side first lowers nearest.dis early, which lets the test below skip more
  // of the other side.
  const int32_t nearer = distances[1] < distances[0] ? 1 : 0;
  for (const int32_t side : {nearer, 1 - nearer}) {
    // Equality must pass too, since a side at the same distance may hold a triangle with a lower
    // index. If the nearer side yields 4, a side at 9 is skipped.
    if (distances[side] <= nearest.dis) FindNearest(*sides[side], pos, nearest);
  }
}

}  // namespace navigation
