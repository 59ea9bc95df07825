// Lets a finger drag the scroll view above this object by touching the object's collider.
#pragma once

#include "engine/ui/layout/ScrollView.h"

namespace engine::ui {

class ScrollDrag final : public Component {
 public:
  static void Describe(TypeBuilder<ScrollDrag>& type);
  Ref<ScrollView> scrollView;  // the view to drag; null for the nearest one above this object

  void OnPress(bool pressed);
  void OnDragStart();
  void OnScroll(float steps);

 private:
  ScrollView* FindView() const;
  ScrollView* FindViewToPress() const;
  Ref<ScrollView> pressed_;
};

}  // namespace engine::ui
