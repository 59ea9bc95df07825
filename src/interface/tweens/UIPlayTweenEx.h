// Plays all tweens on its object from their start when a chosen event happens, such as the object being
// shown.
#pragma once

#include "engine/ui/tween/Tweener.h"

namespace interface {

class UIPlayTweenEx final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<UIPlayTweenEx>& type);
  enum class Conditon : int32_t { None, OnShown, OnHidden, OnStart, OnRemoved };
  enum class Direction : int32_t { Forward, Reverse };

  Conditon startCondition = Conditon::OnShown;
  Direction direction = Direction::Forward;

  void OnCreated() override;
  void OnEnabled() override { PlayIf(Conditon::OnShown); }
  void OnDisabled() override { PlayIf(Conditon::OnHidden); }
  void OnStarted() override { PlayIf(Conditon::OnStart); }
  void OnDestroyed() override { PlayIf(Conditon::OnRemoved); }

 private:
  void PlayIf(Conditon condition);
  std::vector<engine::Ref<engine::ui::Tweener>> tweenerList_;
};

}  // namespace interface
