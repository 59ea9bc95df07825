// Places the children of its object. Tables and grids derive from it.
#pragma once

#include "engine/SceneObject.h"
#include "engine/ui/Widget.h"

namespace engine::ui {

class Layout : public Component {
 public:
  enum class Sorting : int32_t { None, Alphabetic, Horizontal, Vertical };
  static void Describe(TypeBuilder<Layout>& type);

  Sorting sorting = Sorting::None;
  Widget::Pivot pivot = Widget::Pivot::TopLeft;  // point of the whole layout that lies at the object
  bool hideInactive = true;                      // inactive children take no place
  bool keepWithinPanel = false;  // after placing, scrolls the scroll view above back to its content if needed

  // `Reposition` places the children at once, `RepositionLater` in the next frame.
  void Reposition();
  void RepositionLater() { pending_ = true; }
  // Called each time the children have been placed.
  Delegate<void()> onReposition;
  // The children that get a place, in the order in which they are placed.
  std::vector<Transform*> GetChildList() const;

  // Children that compare equal keep their order.
  static void SortByName(std::vector<Transform*>& children);
  static void SortHorizontal(std::vector<Transform*>& children);
  static void SortVertical(std::vector<Transform*>& children);

  void OnStarted() override { Reposition(); }
  void OnFrame() override {
    if (pending_) Reposition();
  }

 protected:
  Layout() = default;
  virtual void Place(std::span<Transform* const> children) = 0;

 private:
  bool pending_ = false;
};
void DescribeType(TypeBuilder<Layout::Sorting>& type);

}  // namespace engine::ui
