/*
 * Runs the steps around a layout, while derived classes do the placing itself in Place. Reposition
 * brings anchors up to date, collects and sorts the children, places them, adjusts the scroll view
 * above and then reports through onReposition. Each step relies on the one before it, so their
 * order matters.
 */
#include "engine/ui/layout/Layout.h"

#include "engine/ui/layout/ScrollView.h"

namespace engine::ui {

void Layout::Describe(TypeBuilder<Layout>& type) {
  using Self = Layout;
  type.In("Engine.UI").Base<Component>();
  type.Fields<&Self::sorting, &Self::pivot, &Self::hideInactive, &Self::keepWithinPanel>();
  type.Properties<&Self::sorting, &Self::pivot, &Self::hideInactive, &Self::keepWithinPanel,
                  &Self::onReposition>();
  // Setting this to true places nothing yet: it raises the flag that OnFrame checks.
  type.Property(
      "repositionNow", [](Self& self) { return self.pending_; },
      [](Self& self, bool now) { self.pending_ = now; });
  type.Methods<&Self::Reposition, &Self::GetChildList>();
}

void DescribeType(TypeBuilder<Layout::Sorting>& type) {
  type.In("Engine.UI.Layout");
}

// Compares character by character: "Item10" comes before "Item2", and capitals come before small
// letters. The lambda names its return type so that names aren't copied for each comparison.
void Layout::SortByName(std::vector<Transform*>& children) {
  std::ranges::stable_sort(children, {}, [](const Transform* one) -> const std::string& {
    return one->GetSceneObject().GetName();
  });
}

void Layout::SortHorizontal(std::vector<Transform*>& children) {
  std::ranges::stable_sort(children, {}, [](const Transform* one) { return one->GetLocalPosition().x; });
}

// From top to bottom: y grows upwards, so a child at 0 comes before one at -100.
void Layout::SortVertical(std::vector<Transform*>& children) {
  std::ranges::stable_sort(children, std::greater(),
                           [](const Transform* one) { return one->GetLocalPosition().y; });
}

std::vector<Transform*> Layout::GetChildList() const {
  std::vector<Transform*> children;
  for (Transform* child : GetTransform().GetChildren()) {
    // Asks for the child's own state, so children keep their places while an object above them is
    // inactive.
    if (!hideInactive || child->GetSceneObject().IsActiveSelf()) children.push_back(child);
  }
  if (sorting == Sorting::Alphabetic) SortByName(children);
  if (sorting == Sorting::Horizontal) SortHorizontal(children);
  if (sorting == Sorting::Vertical) SortVertical(children);
  return children;
}

void Layout::Reposition() {
  // Cleared first, so that a RepositionLater called during the steps below still counts for the
  // next frame.
  pending_ = false;
  // Widgets whose anchors have moved since the last frame still have their old size.
  Widget::UpdateAnchorsBelow(GetTransform());
  Place(GetChildList());
  if (ScrollView* const view = GetSceneObject().GetComponentInParent<ScrollView>(true)) {
    // Comes after Place, as the bounds depend on where the children are now, and before the bars
    // are updated, as it may move the content.
    if (keepWithinPanel) view->RestrictWithinBounds(true);
    view->UpdateScrollBars();
  }
  // Call a copy of the function, as the function may replace the member.
  if (const auto completed = onReposition) completed();
}

}  // namespace engine::ui
