// A value from 0 to 1 that a widget shows by its length.
#pragma once

#include "engine/InterfaceParts.h"
#include "engine/SceneObject.h"
#include "engine/ui/Widget.h"

namespace engine::ui {

class ProgressBar : public Component, public ShownValue {
 public:
  enum class FillDirection : int32_t { LeftToRight, RightToLeft, BottomToTop, TopToBottom };
  static void Describe(TypeBuilder<ProgressBar>& type);

  // Shows the value: a filled sprite by its fill amount, another widget by its length. Value 1 is the length
  // that it has at first.
  Ref<Widget> foreground;
  // The track on which touches are measured; null for the widget of the object.
  Ref<Widget> background;
  Ref<Transform> thumb;  // stands at the end of the bar
  FillDirection fillDirection = FillDirection::LeftToRight;
  int32_t numberOfSteps = 0;  // number of values that the bar can take; below 2 for any value

  float GetValue() const override;
  // Values outside 0 to 1 count as the nearest end.
  void SetValue(float value) { Set(value, true); }
  void Set(float value, bool notify);
  Event<ProgressBar*> onChange;

  void OnCreated() override { Show(); }

 protected:
  bool IsHorizontal() const { return fillDirection <= FillDirection::RightToLeft; }
  bool IsReversed() const;
  Widget* GetTrack() const { return background ? background.Get() : GetComponent<Widget>(); }
  virtual void Show();
  // Where along the track `point` lies, as a fraction of the track's length from its empty end. `point` is in
  // the track's space.
  float PlaceOnTrack(Vector2 point) const;

 private:
  void ShowForeground(float value);
  float value_ = 1;
  // Length of the foreground at value 1. A registered field, so that copies of a bar in use have it too.
  int32_t fullLength_ = -1;
};
void DescribeType(TypeBuilder<ProgressBar::FillDirection>& type);

}  // namespace engine::ui
