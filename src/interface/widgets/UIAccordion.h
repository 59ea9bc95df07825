// The header of a panel that opens and closes. It shows whether the panel is open.
#pragma once

#include "engine/SceneObject.h"

namespace interface {

class UIAccordion final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<UIAccordion>& type);
  engine::Ref<engine::SceneObject> collapse;  // shown while the panel is closed
  engine::Ref<engine::SceneObject> expand;    // shown while the panel is open
  engine::Ref<engine::SceneObject> panel;     // opened and closed by its own tween

  void OnClick();
  void OnStarted() override;

 private:
  void ShowState();
  bool panelShowed_ = false;
};

}  // namespace interface
