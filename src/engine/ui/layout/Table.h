// Places the children of its object in columns and rows as large as their contents.
#pragma once

#include "engine/ui/layout/Layout.h"

namespace engine::ui {

class Table final : public Layout {
 public:
  enum class Direction : int32_t { Down, Up };  // where the next row goes
  static void Describe(TypeBuilder<Table>& type);

  int32_t columns = 0;  // 0 for one row
  Direction direction = Direction::Down;
  Widget::Pivot cellAlignment = Widget::Pivot::TopLeft;
  Vector2 padding;  // space around each cell

 private:
  void Place(std::span<Transform* const> children) override;
};
void DescribeType(TypeBuilder<Table::Direction>& type);

}  // namespace engine::ui
