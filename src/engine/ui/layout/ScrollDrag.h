// Lets the scroll view above be dragged at this object's collider.
#pragma once

#include "engine/ui/layout/ScrollView.h"

namespace engine::ui {

class ScrollDrag final : public Component {
 public:
  static void Describe(TypeBuilder<ScrollDrag>& type);
  Ref<ScrollView> scrollView;  // null for the nearest one above

  void OnPress(bool pressed);
  void OnDragStart();
  void OnScroll(float steps);

 private:
  ScrollView* FindView() const;
  Ref<ScrollView> pressed_;
};

}  // namespace engine::ui
