// A model that turns yellow while touched, and reports taps.
#pragma once

#include "engine/SceneObject.h"

namespace interface {

class ClickModel final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<ClickModel>& type);

  void OnClick();
  void OnDrag(engine::Vector2 delta);

  void OnCreated() override;
  void OnFrame() override;

 private:
  bool IsAt(engine::Vector2 position) const;
  void Press(engine::Vector2 position);
  void Release(engine::Vector2 position);
  void SetColor(engine::Color color) const;

  engine::Color origColor_;
  bool isDragging_ = false;
};

}  // namespace interface
