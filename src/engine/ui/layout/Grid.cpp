#include "engine/ui/layout/Grid.h"

namespace engine::ui {

void Grid::Describe(TypeBuilder<Grid>& type) {
  using Self = Grid;
  type.In("Engine.UI").Base<Layout>();
  type.Fields<&Self::arrangement, &Self::maxPerLine, &Self::cellWidth, &Self::cellHeight>();
  type.Properties<&Self::arrangement, &Self::maxPerLine, &Self::cellWidth, &Self::cellHeight>();
}

void DescribeType(TypeBuilder<Grid::Arrangement>& type) {
  type.In("Engine.UI.Grid");
}

void Grid::Place(std::span<Transform* const> children) {
  const auto count = static_cast<int32_t>(children.size());
  if (count == 0) return;
  const int32_t line = maxPerLine > 0 ? std::min(maxPerLine, count) : count;
  const int32_t lines = (count + line - 1) / line;
  const bool across = arrangement == Arrangement::Horizontal;
  const auto columns = static_cast<float>(across ? line : lines);
  const auto rows = static_cast<float>(across ? lines : line);
  // The first cell is at the top left. `pivot` says which point of the grid lies at the object; for this, the
  // grid reaches only from centre to centre of its outer cells.
  const Vector2 part = Widget::PartOf(pivot);
  const float left = -part.x * (columns - 1), top = (1 - part.y) * (rows - 1);

  for (int32_t i = 0; i < count; ++i) {
    const auto along = static_cast<float>(i % line), beside = static_cast<float>(i / line);
    const float column = across ? along : beside, row = across ? beside : along;
    Transform& child = *children[static_cast<size_t>(i)];
    child.SetLocalPosition(
        {(left + column) * cellWidth, (top - row) * cellHeight, child.GetLocalPosition().z});
  }
}

}  // namespace engine::ui
