/*
 * Draws the value and the part in view as a bar on a track, and turns touches back into a value.
 * Both directions use one rule: the bar starts at value * (1 - size) of the track. Grab notes
 * where on the bar the finger is, which MoveTo needs before it can compute a value.
 */
#include "engine/ui/input/ScrollBar.h"

#include "engine/ui/SpaceMap.h"

namespace engine::ui {

void ScrollBar::Describe(TypeBuilder<ScrollBar>& type) {
  using Self = ScrollBar;
  type.In("Engine.UI").Base<Slider>().Field("barSize", &Self::size_);
  type.Property("barSize", &Self::GetBarSize, &Self::SetBarSize);
}

void ScrollBar::SetBarSize(float size) {
  size = size > 0 ? std::min(size, 1.0f) : 0;
  if (size_ == size) return;
  size_ = size;
  Show();
}

void ScrollBar::Show() {
  Widget* const bar = foreground.Get();
  const Widget* const track = GetTrack();
  // If the bar were the track itself, resizing it would change the length it is measured by.
  if (!bar || !track || bar == track) return;
  const bool horizontal = IsHorizontal();
  const int32_t length = horizontal ? track->GetWidth() : track->GetHeight();
  // At least one pixel, so that a tiny part in view still leaves something to see.
  const auto size = std::max(1, static_cast<int32_t>(std::lround(static_cast<float>(length) * size_)));
  horizontal ? bar->SetWidth(size) : bar->SetHeight(size);

  // With size 0.25, value 0 gives 0.125 and value 1 gives 0.875, so at both ends the bar is flush
  // with the track.
  const float middle = GetValue() * (1 - size_) + size_ / 2;
  const float part = IsReversed() ? 1 - middle : middle;
  const auto corners = track->GetLocalCorners();
  const Vector3 start = corners[0], end = horizontal ? corners[3] : corners[1];
  const Vector3 across = horizontal ? corners[1] - start : corners[3] - start;
  const Vector3 target = start + (end - start) * part + across * 0.5f;
  // Move the bar's middle to `target`, wherever the bar's pivot is.
  const auto own = bar->GetLocalCorners();
  const Matrix map = MapSpace(bar->GetTransform(), track->GetTransform());
  PlaceAt(bar->GetTransform(), track->GetTransform(), target - map.Direction((own[0] + own[2]) * 0.5f));
}

void ScrollBar::Grab(float place) {
  const float start = GetValue() * (1 - size_);
  const bool onBar = place >= start && place <= start + size_;
  // A touch on the bar leaves the bar in place; a touch beside it brings the bar's middle under
  // the finger.
  grabbed_ = onBar ? place - start : size_ / 2;
  if (!onBar) MoveTo(place);
}

void ScrollBar::MoveTo(float place) {
  // Solves Show's formula for the value: with size 0.25, a touch beside the bar at 0.5 gives (0.5
  // - 0.125) / 0.75 = 0.5. A bar that fills the track has no room to move, and the divisor would
  // be 0.
  if (size_ < 1) SetValue((place - grabbed_) / (1 - size_));
}

}  // namespace engine::ui
