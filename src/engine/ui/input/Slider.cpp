/*
 * Turns presses and drags into places along the track. Events arrive at the slider's own object
 * or, through ListenTo, at its background and thumb. OnPress and OnDrag use WithPlace to find
 * where on the track the current pointer is, and pass that place to the virtual Grab and MoveTo,
 * which set the value.
 */
#include "engine/ui/input/Slider.h"

#include "engine/Service.h"
#include "engine/ui/input/EventListener.h"
#include "engine/ui/input/PlanePoint.h"

namespace engine::ui {

void Slider::Describe(TypeBuilder<Slider>& type) {
  type.In("Engine.UI").Base<ProgressBar>();
  type.Methods<&Slider::OnPress, &Slider::OnDrag>();
}

void Slider::OnCreated() {
  ProgressBar::OnCreated();
  if (background) ListenTo(background->GetSceneObject());
  if (thumb) ListenTo(thumb->GetSceneObject());
}

void Slider::ListenTo(SceneObject& part) {
  if (&part == &GetSceneObject()) return;
  EventListener& listener = EventListener::Of(part);
  // Assigning replaces a handler that this listener had before.
  listener.onPress =
      EventListener::BoolDelegate(this, [this](SceneObject*, bool pressed) { OnPress(pressed); });
  listener.onDrag =
      EventListener::VectorDelegate(this, [this](SceneObject*, Vector2 delta) { OnDrag(delta); });
}

// Skips `use`, so that the value stays as it is, when the slider is disabled, there is no current
// pointer or track, or the pointer has no point on the track's plane.
template <class Use>
void Slider::WithPlace(Use&& use) {
  const Pointer* const pointer = Service<Pointers>().GetCurrent();
  const Widget* const track = GetTrack();
  if (!IsEnabled() || !pointer || !track) return;
  if (const auto point = PointOnPlane(*pointer, track->GetTransform())) use(PlaceOnTrack(*point));
}

void Slider::OnPress(bool pressed) {
  if (!pressed) return;
  // Follow the finger from its first pixel on.
  if (Pointer* const pointer = Service<Pointers>().GetCurrent()) pointer->dragsAtOnce = true;
  WithPlace([this](float place) { Grab(place); });
}

// The delta isn't needed: the finger's place is read afresh each time, so rounding errors can't
// add up.
void Slider::OnDrag(Vector2 /*delta*/) {
  WithPlace([this](float place) { MoveTo(place); });
}

}  // namespace engine::ui
