/*
 * Implements the parts of `Component` that need its scene object or the world. Enabling and
 * routines are passed on to the `World` service, and `CallRepeatedly` is itself a routine, the
 * `Repeat` loop below.
 */
#include "engine/Component.h"

#include "engine/Guard.h"
#include "engine/World.h"

namespace engine {

void Component::Describe(TypeBuilder<Component>& type) {
  using Self = Component;
  type.In("Engine").Base<Object>();
  type.Fields<&Self::enabled_>();
  type.Property("enabled", &Self::IsEnabled, &Self::SetEnabled);
  type.Property("gameObject", [](Component& self) { return &self.GetSceneObject(); });
  type.Property("transform", [](Component& self) { return &self.GetTransform(); });
}

Transform& Component::GetTransform() const {
  return object_->GetTransform();
}

void Component::SetEnabled(bool enabled) {
  if (enabled_ == enabled) return;
  // Stored before the world is told, so that code run by `Start` or `Stop` sees the new value.
  enabled_ = enabled;
  // `ready_` is false until OnCreated has returned. World::Run then starts the component if it is enabled.
  if (!ready_ || !object_->IsActiveInHierarchy()) return;
  enabled ? Service<World>().Start(*this) : Service<World>().Stop(*this);
}

bool Component::IsActiveAndEnabled() const {
  return enabled_ && object_->IsActiveInHierarchy();
}

RoutineHandle Component::StartRoutine(Routine routine, std::string name, RoutineLife life) {
  return Service<World>().routines_.Start(*this, std::move(routine), std::move(name), life);
}

void Component::StopRoutine(std::string_view name) {
  Service<World>().routines_.Stop(*this, name);
}

namespace {

Routine Repeat(const Component& component, std::function<void()> call, double delay, double period) {
  const FrameTime& time = Service<World>().GetTime();
  double next = time.now + delay;
  // Without this wait a delay of 0 would make the first call before `StartRoutine` returns.
  co_await NextFrame();
  while (true) {
    // When calls are overdue, `next` is in the past and Until doesn't wait: they follow in this frame.
    co_await Until([&] { return time.now >= next; });
    Guard(component, call);
    if (period > 0) {
      // Counts from the planned time, not from now, so that delays don't add up. With a period of
      // 0.5, `next` at 1.0 and the time at 2.1, calls for 1.0, 1.5 and 2.0 follow at once, and the
      // next waits for 2.5.
      next += period;
    } else {
      co_await NextFrame();
    }
  }
}

}  // namespace

RoutineHandle Component::CallRepeatedly(std::function<void()> call, float delay, float period,
                                        std::string name) {
  return StartRoutine(Repeat(*this, std::move(call), delay, period), std::move(name),
                      RoutineLife::WhileItExists);
}

template void Registry::Add<Component>();

}  // namespace engine
