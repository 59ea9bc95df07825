// Finds the triangle of a navigation mesh at a position on the ground; heights are ignored. A binary tree of
// lines divides the ground until only a few triangles, or parts of them, are left on each side.
#pragma once

#include <algorithm>
#include <tuple>
#include <vector>

#include "navigation/Triangle.h"

namespace navigation {

enum class ESplitType { Left = 0, Right = 1, OnPlane = 2 };

// A directed line on the ground.
class SplitPlane {
 public:
  SplitPlane() = default;
  SplitPlane(LVector2 a, LVector2 b)
      : a_(a), dir_(b - a), offset_(RawProduct(dir_.x, a.y) - RawProduct(dir_.y, a.x)) {}

  ESplitType ClassifyPointToPlane(LVector2 vertex) const {
    const int64_t side = RawSide(vertex);
    return side >= LFloat::Precision    ? ESplitType::Left
           : side <= -LFloat::Precision ? ESplitType::Right
                                        : ESplitType::OnPlane;
  }
  // OnPlane if the triangle has corners on both sides.
  ESplitType GetSplitResult(LVector2 a, LVector2 b, LVector2 c) const {
    const int64_t sides[] = {RawSide(a), RawSide(b), RawSide(c)};
    const bool left = std::max({sides[0], sides[1], sides[2]}) >= LFloat::Precision;
    const bool right = std::min({sides[0], sides[1], sides[2]}) <= -LFloat::Precision;
    return !right ? ESplitType::Left : left ? ESplitType::OnPlane : ESplitType::Right;
  }
  // The result for each triangle within a box, or OnPlane if the triangles may have different results. For
  // coordinates whose products don't overflow.
  ESplitType GetSplitResult(LVector2 min, LVector2 max) const {
    const bool up = dir_.x > LFloat::zero, right = dir_.y > LFloat::zero;
    const int64_t least = RawSide({right ? max.x : min.x, up ? min.y : max.y});
    const int64_t greatest = RawSide({right ? min.x : max.x, up ? max.y : min.y});
    if (least > -LFloat::Precision) return ESplitType::Left;
    return greatest <= -LFloat::Precision ? ESplitType::Right : ESplitType::OnPlane;
  }
  // Equal for identical lines, even with opposite directions.
  using Key = std::tuple<LFloat, LFloat, uint64_t>;
  Key GetKey() const { return std::max(Key(dir_.x, dir_.y, offset_), Key(-dir_.x, -dir_.y, 0 - offset_)); }
  // Intersection with the line through both points; `p0` if they are parallel.
  LVector2 GetIntersectPoint(LVector2 p0, LVector2 p1) const;

 private:
  // Raw cross product of the line's direction and the vector to the point, not yet divided by the precision.
  int64_t RawSide(LVector2 p) const {
    return static_cast<int64_t>(RawProduct(dir_.x, p.y) - RawProduct(dir_.y, p.x) - offset_);
  }

  LVector2 a_, dir_;
  uint64_t offset_ = 0;
};

// A triangle on the ground, or a part of one.
struct TriRef {
  // Points on an edge are inside.
  bool Contain(LVector2 pos) const {
    return SplitPlane(a, b).ClassifyPointToPlane(pos) != ESplitType::Left &&
           SplitPlane(b, c).ClassifyPointToPlane(pos) != ESplitType::Left &&
           SplitPlane(c, a).ClassifyPointToPlane(pos) != ESplitType::Left;
  }
  // False if all corners are on one line; Contain would then accept distant points.
  bool HasArea() const { return SplitPlane(a, b).ClassifyPointToPlane(c) != ESplitType::OnPlane; }

  int32_t index;
  LVector2 a, b, c;
};

class BspTree {
 public:
  // Skips triangles with a mean height of 1 or more, where no path can start or end. Throws if too many
  // triangles overlap.
  void Init(std::span<const Triangle> rawTriangles);

  // Index of the triangle at the position; -1 without one.
  int32_t GetTriangle(const LVector3& pos) const;
  // Like GetTriangle, but beside the mesh returns the nearest triangle; -1 only if the tree is empty.
  // `clampedPosition` becomes the nearest position on it, at height 0, and `dis` the squared distance.
  int32_t GetClosetNode(const LVector3& position, LVector3& clampedPosition, LFloat& dis) const;

 private:
  struct Box {
    LVector2 min{LFloat::MaxValue, LFloat::MaxValue}, max{LFloat::MinValue, LFloat::MinValue};
    void Include(const Box& other);
    void Include(const TriRef& tri);
    LVector2 Clamp(LVector2 p) const;
  };
  struct Node {
    SplitPlane line;
    // Encloses the complete triangles whose parts are below this node.
    Box box;
    // Indices of the left and right child; -1 in a leaf, which contains `count` parts from `first` on.
    int32_t child[2] = {-1, -1};
    int32_t first = 0, count = 0;
  };
  struct Nearest {
    LFloat dis = LFloat::MaxValue;
    int32_t index = -1;
    LVector2 point;
  };

  // Neighbours in the list of triangles, which are often neighbours on the ground, too.
  struct Group {
    std::span<const TriRef> tris;
    Box box;
  };

  static std::vector<Group> MakeGroups(std::span<const TriRef> tris);
  int32_t Build(std::vector<TriRef> tris, int32_t depth);
  bool PickSplittingPlane(std::span<const TriRef> tris, SplitPlane& line);
  const Node& FindLeaf(LVector2 pos) const;
  int32_t GetTriangle(LVector2 pos) const;
  void FindNearest(const Node& node, LVector2 pos, Nearest& nearest) const;

  std::vector<TriRef> triangles_;  // all triangles of the mesh; skipped ones have the index -1
  std::vector<TriRef> pieces_;
  std::vector<Node> nodes_;  // the root is the first node
  uint64_t budget_ = 0;
};

}  // namespace navigation
