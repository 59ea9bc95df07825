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

  // Its length is what it has at value 1. A filled sprite is filled, another widget gets shorter.
  Ref<Widget> foreground;
  // What a touch is measured on; the widget of the object without one.
  Ref<Widget> background;
  Ref<Transform> thumb;  // stands at the end of the bar
  FillDirection fillDirection = FillDirection::LeftToRight;
  int32_t numberOfSteps = 0;  // positions that it can take; below 2 all of them

  float GetValue() const override;
  // Outside values count as the nearest end.
  void SetValue(float value) { Set(value, true); }
  void Set(float value, bool notify);
  Event<ProgressBar*> onChange;

  void OnCreated() override { Show(); }

 protected:
  bool IsHorizontal() const { return fillDirection <= FillDirection::RightToLeft; }
  bool IsReversed() const;
  Widget* GetTrack() const { return background ? background.Get() : GetComponent<Widget>(); }
  virtual void Show();
  // Where along its track a place in the track's space lies, from the empty end.
  float PlaceOnTrack(Vector2 point) const;

 private:
  void ShowForeground(float value);
  float value_ = 1;
  // That of the foreground. A field, so that copies of a bar in use know it too.
  int32_t fullLength_ = -1;
};
void DescribeType(TypeBuilder<ProgressBar::FillDirection>& type);

}  // namespace engine::ui
