/*
 * Turns a point given in an object's own units into a screen pixel, using the camera for the
 * object's layer, and reports it to the engine's input as a touch. `places` links the three calls:
 * `Press` stores a finger's pixel, `Move` needs and updates it, and `Lift` takes it out.
 */
#include "app/ScreenFingers.h"

#include <map>

#include "app/Waits.h"
#include "engine/Input.h"
#include "engine/Service.h"
#include "engine/scene/rendering/Camera.h"

namespace app {
namespace {

// Added to the ids of simulated touches, to keep them apart from real ones.
constexpr int32_t kFirstFinger = 100;
std::map<int32_t, engine::Vector2> places;

void Report(int32_t finger, engine::TouchPhase phase, const engine::Transform* at, float x, float y) {
  // Without an object or a camera, nothing is reported and `places` keeps its old entry.
  const auto* const camera = at ? engine::Camera::FindForLayer(at->GetSceneObject().GetLayer()) : nullptr;
  if (!camera) return;
  const engine::Vector3 pixel = camera->WorldToScreenPoint(at->GetLocalToWorld().Point({x, y, 0}));
  places[finger] = {pixel.x, pixel.y};
  engine::Service<engine::Input>().ReportTouch(kFirstFinger + finger, phase, places[finger]);
}

}  // namespace

void ScreenFingers::Describe(engine::TypeBuilder<ScreenFingers>& type) {
  type.StaticMethods<&Press, &Move, &Lift>();
}

void ScreenFingers::Press(int32_t finger, const engine::Transform* at, float x, float y) {
  Report(finger, engine::TouchPhase::Began, at, x, y);
  Waits::OnTouch();
}

void ScreenFingers::Move(int32_t finger, const engine::Transform* at, float x, float y) {
  if (places.contains(finger)) Report(finger, engine::TouchPhase::Moved, at, x, y);
}

void ScreenFingers::Lift(int32_t finger) {
  Waits::Begin();
  // Removes the entry while keeping its pixel for the report. Finger 2 ends as touch 102; a finger
  // that isn't down reports nothing.
  const auto place = places.extract(finger);
  if (place)
    engine::Service<engine::Input>().ReportTouch(kFirstFinger + finger, engine::TouchPhase::Ended,
                                                 place.mapped());
}

}  // namespace app
