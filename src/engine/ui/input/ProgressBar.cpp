/*
 * Shows a number as the visible part of a widget and as the place of a thumb on a track. `Set`
 * stores the limited value, `GetValue` rounds it to a step, and only a change of the rounded value
 * leads to `Show` and `onChange`. `PlaceOnTrack` goes the other way, from a point to a part of the
 * track.
 */
#include "engine/ui/input/ProgressBar.h"

#include "engine/SceneObject.h"
#include "engine/ui/Image.h"
#include "engine/ui/SpaceMap.h"

namespace engine::ui {

void ProgressBar::Describe(TypeBuilder<ProgressBar>& type) {
  using Self = ProgressBar;
  type.In("Engine.UI").Base<Component>().Base<ShownValue>();
  type.Fields<&Self::foreground, &Self::background, &Self::thumb, &Self::fillDirection, &Self::numberOfSteps,
              &Self::value_, &Self::fullLength_>();
  type.Property("value", &Self::GetValue, &Self::SetValue);
}

void DescribeType(TypeBuilder<ProgressBar::FillDirection>& type) {
  type.In("Engine.UI.ProgressBar");
}

bool ProgressBar::IsReversed() const {
  return fillDirection == FillDirection::RightToLeft || fillDirection == FillDirection::TopToBottom;
}

float ProgressBar::GetValue() const {
  if (numberOfSteps < 2) return value_;
  // With 5 steps `last` is 4, so 0.6 becomes 2.4, then 2, and is returned as 0.5. A single step
  // would divide by 0, hence the check above.
  const auto last = static_cast<float>(numberOfSteps - 1);
  return std::round(value_ * last) / last;
}

void ProgressBar::Set(float value, bool notify) {
  const float before = GetValue();
  // A copy of an empty bar has a disabled foreground before its own first `Show`.
  empty_ |= before <= 0;
  // Written in this way, NaN becomes 0.
  value_ = value > 0 ? std::min(value, 1.0f) : 0;
  if (GetValue() == before) return;
  Show();
  if (notify) onChange(this);
}

void ProgressBar::ShowForeground(float value) {
  Widget* const bar = foreground.Get();
  if (!bar) return;
  const bool horizontal = IsHorizontal();
  if (auto* const image = bar->GetComponent<Image>()) {
    // A filled image is never disabled here, as this returns before `ShowEmpty`.
    if (image->GetKind() == Image::Kind::Filled) return image->SetFillAmount(value);
    // At value 0.25 a reversed bar starts at 0.75 and covers the part up to 1.
    const float start = IsReversed() ? 1 - value : 0;
    image->SetCoveredPart(horizontal ? Rect{start, 0, value, 1} : Rect{0, start, 1, value});
    return ShowEmpty(value <= 0);
  }
  // Measured once, before the first change of length; later the widget only has its shortened
  // length.
  if (fullLength_ < 0) fullLength_ = horizontal ? bar->GetWidth() : bar->GetHeight();
  // Of 200 pixels, 0.002 gives 0.4, which rounds to 0 and hides the foreground although the value
  // isn't 0.
  const auto length = static_cast<int32_t>(std::lround(static_cast<float>(fullLength_) * value));
  horizontal ? bar->SetWidth(length) : bar->SetHeight(length);
  ShowEmpty(length <= 0);
}

void ProgressBar::ShowEmpty(bool empty) {
  // Callers must have checked that there is a foreground.
  if (std::exchange(empty_, empty) != empty) foreground->SetEnabled(!empty);
}

void ProgressBar::Show() {
  const float value = GetValue();
  ShowForeground(value);
  const Widget* const track = GetTrack();
  if (!thumb || !track) return;
  const auto corners = track->GetLocalCorners();
  const Vector3 start = corners[0], end = IsHorizontal() ? corners[3] : corners[1];
  // Half of this side puts the thumb on the middle line of the track.
  const Vector3 across = IsHorizontal() ? corners[1] - start : corners[3] - start;
  PlaceAt(*thumb, track->GetTransform(),
          start + (end - start) * (IsReversed() ? 1 - value : value) + across * 0.5f);
}

float ProgressBar::PlaceOnTrack(Vector2 point) const {
  const Widget* const track = GetTrack();
  if (!track) return 0;
  const auto corners = track->GetLocalCorners();
  // On a track from -100 to 100, a point at 50 gives 150 / 200 = 0.75, or 0.25 when reversed.
  // Points beyond the ends give values outside 0 to 1.
  const float part = IsHorizontal() ? (point.x - corners[0].x) / (corners[3].x - corners[0].x)
                                    : (point.y - corners[0].y) / (corners[1].y - corners[0].y);
  return IsReversed() ? 1 - part : part;
}

}  // namespace engine::ui
