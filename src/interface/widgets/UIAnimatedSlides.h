// Shows the panels of a table one after the other: each play of its tween moves the table by one panel.
#pragma once

#include "engine/ui/layout/Table.h"
#include "engine/ui/tween/Tweens.h"

namespace interface {

class UIAnimatedSlides final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<UIAnimatedSlides>& type);
  enum class Direction : int32_t { Left, Right, Top, Bottom };
  using OnFinished = engine::Delegate<void(engine::SceneObject*)>;

  Direction dir = Direction::Left;
  bool loop = true;
  OnFinished onFinished;  // called when the last panel has been shown
  engine::ui::TweenPosition* GetTweener() const { return GetComponent<engine::ui::TweenPosition>(); }
  engine::ui::Table* GetTable() const { return GetComponent<engine::ui::Table>(); }

  void OnStarted() override;

 private:
  void AdjustToNext();
  engine::Vector3 GetNewPosition(const engine::ui::Widget& w, engine::Vector3 c) const;
  void OnSlid();

  int32_t curIndex_ = -1;
  engine::Vector3 original_;
  bool waitingLastClick_ = false;
};

}  // namespace interface
