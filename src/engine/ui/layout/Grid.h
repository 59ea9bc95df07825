// Places the children of its object in cells of one size.
#pragma once

#include "engine/ui/layout/Layout.h"

namespace engine::ui {

class Grid final : public Layout {
 public:
  enum class Arrangement : int32_t { Horizontal, Vertical };  // whether a line is a row or a column
  static void Describe(TypeBuilder<Grid>& type);

  Arrangement arrangement = Arrangement::Horizontal;
  int32_t maxPerLine = 0;  // most cells in a line; 0 puts all into one line
  float cellWidth = 200;
  float cellHeight = 200;

 private:
  void Place(std::span<Transform* const> children) override;
};
void DescribeType(TypeBuilder<Grid::Arrangement>& type);

}  // namespace engine::ui
