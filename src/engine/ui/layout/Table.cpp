/*
 * Works in two passes: the first measures the children and lets the largest one set the size of
 * its column and row, the second moves them. All must be measured first, because a cell's place
 * also depends on children that come later. The sizes are summed to edges, which give each cell's
 * lower left corner, with y growing upwards. The children's z stays.
 */
#include "engine/ui/layout/Table.h"

namespace engine::ui {
namespace {

// The rectangle that a child covers, relative to the child's position.
struct Extent {
  Vector2 low, size;
};

Extent ExtentOf(Transform& table, Transform& child) {
  const Bounds bounds = ShownBoundsOf(table, child);
  // A child without any widget is a point.
  if (bounds.size == Vector3()) return {};
  // Relative to the position, the corner stays valid when the child moves: a box 40 wide, centred
  // on its position, has low.x -20.
  const Vector3 low = bounds.GetMin() - child.GetLocalPosition();
  return {{low.x, low.y}, {bounds.size.x, bounds.size.y}};
}

// Returns where each length starts when they are put one behind another, and where the last one ends.
std::vector<float> Edges(std::span<const float> lengths) {
  std::vector<float> edges{0};
  for (const float length : lengths) edges.push_back(edges.back() + length);
  return edges;
}

}  // namespace

void Table::Describe(TypeBuilder<Table>& type) {
  using Self = Table;
  type.In("Engine.UI").Base<Layout>();
  type.Fields<&Self::columns, &Self::direction, &Self::cellAlignment, &Self::padding>();
  type.Properties<&Self::columns, &Self::direction, &Self::cellAlignment, &Self::padding>();
}

void DescribeType(TypeBuilder<Table::Direction>& type) {
  type.In("Engine.UI.Table");
}

void Table::Place(std::span<Transform* const> children) {
  if (children.empty()) return;
  const size_t line = columns > 0 ? std::min(static_cast<size_t>(columns), children.size()) : children.size();
  std::vector<Extent> extents;
  // The row count is rounded up for a last row that isn't full: 7 children in 3 columns give (7 +
  // 2) / 3 = 3.
  std::vector<float> widths(line), heights((children.size() + line - 1) / line);
  for (Transform* child : children) {
    const size_t i = extents.size();
    const Extent& extent = extents.emplace_back(ExtentOf(GetTransform(), *child));
    widths[i % line] = std::max(widths[i % line], extent.size.x + padding.x * 2);
    heights[i / line] = std::max(heights[i / line], extent.size.y + padding.y * 2);
  }
  const std::vector<float> lefts = Edges(widths), tops = Edges(heights);
  const Vector2 part = Widget::PartOf(pivot), align = Widget::PartOf(cellAlignment);
  const float left = -part.x * lefts.back(), bottom = -part.y * tops.back();

  for (size_t i = 0; i < children.size(); ++i) {
    const size_t column = i % line, row = i / line;
    // With heights 30 and 20, `tops` is 0, 30, 50. Going down, row 0 starts at 50 - 30 = 20 and
    // row 1 at 0; going up, they start at 0 and 30.
    const float rowBottom = direction == Direction::Up ? tops[row] : tops.back() - tops[row + 1];
    const Vector2 cell{left + lefts[column] + padding.x, bottom + rowBottom + padding.y};
    const Vector2 room{widths[column] - padding.x * 2, heights[row] - padding.y * 2};
    const Extent& extent = extents[i];
    children[i]->SetLocalPosition({cell.x + (room.x - extent.size.x) * align.x - extent.low.x,
                                   cell.y + (room.y - extent.size.y) * align.y - extent.low.y,
                                   children[i]->GetLocalPosition().z});
  }
}

}  // namespace engine::ui
