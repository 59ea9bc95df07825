// A value from 0 to 1, shown by how much of the foreground is visible.
#pragma once

#include "engine/InterfaceParts.h"
#include "engine/SceneObject.h"
#include "engine/ui/Widget.h"

namespace engine::ui {

class ProgressBar : public Component, public ShownValue {
 public:
  enum class FillDirection : int32_t { LeftToRight, RightToLeft, BottomToTop, TopToBottom };
  static void Describe(TypeBuilder<ProgressBar>& type);

  // Shows the value: an `Image` by the part that its picture covers, any other widget by its length. The
  // length that the widget has at first stands for value 1.
  Ref<Widget> foreground;
  // The track along which touches are measured; null for the widget on the bar's own object.
  Ref<Widget> background;
  Ref<Transform> thumb;  // moved along the track to show the value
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
  // Returns where `point` lies along the track: 0 at its empty end, 1 at its full end. `point` is in the
  // track's space.
  float PlaceOnTrack(Vector2 point) const;

 private:
  void ShowForeground(float value);
  // Disables the foreground of an empty bar. Otherwise leaves it as it is: its owner may have hidden it.
  void ShowEmpty(bool empty);
  float value_ = 1;
  bool empty_ = false;
  // Length of the foreground at value 1. `Describe` lists this member, so that copies of a bar in use have it
  // too.
  int32_t fullLength_ = -1;
};
void DescribeType(TypeBuilder<ProgressBar::FillDirection>& type);

}  // namespace engine::ui
