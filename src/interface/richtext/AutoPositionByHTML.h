// Moves its object so that one point of an HTML text lies on `anchorTarget`: a corner, the middle of a side,
// or the centre.
#pragma once

#include "interface/richtext/UIHTMLLabel.h"

namespace interface {

class AutoPositionByHTML final : public engine::Component {
 public:
  enum class AnchorX : int32_t { Left = 0, Center = 1, Right = 2 };
  enum class AnchorY : int32_t { Top = 0, Center = 1, Bottom = 2 };
  static void Describe(engine::TypeBuilder<AutoPositionByHTML>& type);

  engine::Ref<UIHTMLLabel> html;
  engine::Ref<engine::Transform> anchorTarget;
  AnchorX anchorX = AnchorX::Left;
  AnchorY anchorY = AnchorY::Top;

  void OnCreated() override;

 private:
  void OnUpdated();
};

}  // namespace interface
