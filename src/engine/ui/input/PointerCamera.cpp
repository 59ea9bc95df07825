#include "engine/ui/input/PointerCamera.h"

#include <algorithm>
#include <tuple>

#include "engine/Service.h"
#include "engine/scene/physics/Physics.h"
#include "engine/ui/Panel.h"
#include "engine/ui/input/FlatBoxCollider.h"
#include "engine/ui/input/Pointers.h"

namespace engine::ui {
namespace {

constexpr float kInvisible = 0.001f;

struct Box {
  Vector3 center;
  Vector3 size;
};

std::optional<Box> TouchBox(const EngineCollider& collider, bool flat) {
  const Type& type = collider.GetType();
  if (!flat && &type == &TypeOf<BoxCollider>()) {
    const auto& box = static_cast<const BoxCollider&>(collider);
    return Box{box.center, box.size};
  }
  if (flat && &type == &TypeOf<FlatBoxCollider>()) {
    const auto& box = static_cast<const FlatBoxCollider&>(collider);
    return Box{{box.offset.x, box.offset.y, 0}, {box.size.x, box.size.y, 0}};
  }
  return {};
}

// Returns how far the box is along the ray, in lengths of the ray's direction; nothing when the ray misses
// it. `into` maps the world to the box's space.
std::optional<float> DistanceTo(const Box& box, const Matrix& into, const Ray& ray) {
  const Vector3 origin = into.Point(ray.origin), direction = into.Direction(ray.direction);
  float near = 0, far = std::numeric_limits<float>::infinity();
  for (const auto axis : {&Vector3::x, &Vector3::y, &Vector3::z}) {
    const float half = std::abs(box.size.*axis) / 2;
    const float low = box.center.*axis - half - origin.*axis, high = box.center.*axis + half - origin.*axis;
    const float speed = direction.*axis;
    if (speed == 0) {
      if (!(low <= 0 && high >= 0)) return {};
      continue;
    }
    const float in = (speed > 0 ? low : high) / speed, out = (speed > 0 ? high : low) / speed;
    // An object scaled to 0 gives NaN. Written in this way, the comparison counts NaN as a miss.
    if (!(in <= far && out >= near)) return {};
    near = std::max(near, in);
    far = std::min(far, out);
  }
  return near;
}

// Drawing order of the panel, then of the widget in it; greater is drawn later.
using DrawingOrder = std::pair<std::pair<int32_t, int64_t>, int32_t>;

DrawingOrder FindDrawingOrder(const SceneObject& object, const Panel* panel) {
  const auto ofPanel =
      panel ? panel->GetDrawingOrder() : std::pair(std::numeric_limits<int32_t>::min(), int64_t{0});
  if (const Widget* widget = object.GetComponent<Widget>()) return {ofPanel, widget->GetDepth()};
  // An object without a widget of its own counts as drawn just before the first widget below it.
  int32_t lowest = std::numeric_limits<int32_t>::max();
  for (const Widget* widget : object.GetComponentsInChildren<Widget>())
    lowest = std::min(lowest, widget->GetDepth() - 1);
  return {ofPanel, lowest == std::numeric_limits<int32_t>::max() ? 0 : lowest};
}

// Returns whether the object may take a touch at `point`, so that people never touch what they can't see.
bool IsTouchable(const SceneObject& object, const Panel* panel, Vector3 point) {
  if (panel && (panel->GetFinalAlpha() < kInvisible || !panel->IsVisible(point))) return false;
  const auto* const widget = object.GetComponentInParent<Widget>();
  // The alpha of a widget above the panel is part of the panel's.
  if (!widget || widget->GetPanel() != panel) return true;
  const float alpha = widget->touchableWhenInvisible ? widget->GetInheritedAlpha() : widget->GetFinalAlpha();
  return alpha >= kInvisible;
}

}  // namespace

void PointerCamera::Describe(TypeBuilder<PointerCamera>& type) {
  using Self = PointerCamera;
  type.In("Engine.UI").Base<Component>().Base<EventCamera>();
  type.Fields<&Self::eventMode, &Self::eventMask, &Self::touchDragThreshold, &Self::mouseDragThreshold>();
}

void DescribeType(TypeBuilder<PointerCamera::EventMode>& type) {
  type.In("Engine.UI.PointerCamera");
}

uint32_t PointerCamera::GetCullingMask() const {
  const Camera* const camera = GetCamera();
  return camera ? static_cast<uint32_t>(camera->settings.cullingMask.bits) : 0;
}

std::vector<PointerCamera*> PointerCamera::FromTheTop() {
  std::vector<PointerCamera*> cameras;
  for (PointerCamera* one : Get()) {
    const Camera* const camera = one->GetCamera();
    if (camera && camera->IsEnabled() && !camera->settings.targetTexture) cameras.push_back(one);
  }
  std::ranges::sort(cameras, std::greater(), [](const PointerCamera* one) {
    return std::pair(one->GetCamera()->settings.depth, one->GetInstanceID());
  });
  return cameras;
}

std::optional<PointerCamera::Hit> PointerCamera::PickAny(Vector2 screen) {
  for (PointerCamera* one : FromTheTop()) {
    if (auto hit = one->Pick(screen)) return hit;
  }
  return {};
}

std::optional<PointerCamera::Hit> PointerCamera::PickWidget(Vector2 screen) {
  for (PointerCamera* one : FromTheTop()) {
    if (one->eventMode == EventMode::World) continue;
    if (auto hit = one->Pick(screen)) return hit;
  }
  return {};
}

std::optional<PointerCamera::Hit> PointerCamera::Pick(Vector2 screen) {
  const Camera* const camera = GetCamera();
  const LayerMask layers{eventMask.bits & static_cast<int32_t>(GetCullingMask())};
  if (!layers.bits) return {};
  const Rect area = camera->GetPixelRect();
  if (screen.x < area.x || screen.y < area.y || screen.x >= area.x + area.width ||
      screen.y >= area.y + area.height) {
    return {};
  }
  const Ray ray = camera->ScreenPointToRay(screen);
  const bool flat = eventMode == EventMode::FlatWorld || eventMode == EventMode::FlatInterface;
  const bool byDepth = eventMode == EventMode::Interface || eventMode == EventMode::FlatInterface;

  std::optional<Hit> best;
  // Among objects of equal drawing order choose the nearer, then the newer one: it was most likely placed on
  // top.
  std::tuple<DrawingOrder, float, int32_t> bestOrder;
  const auto consider = [&](const EngineCollider& collider, float distance) {
    SceneObject& object = collider.GetSceneObject();
    const Vector3 point = ray.At(distance);
    const Panel* const panel = object.GetComponentInParent<Panel>();
    if (!IsTouchable(object, panel, point)) return;
    const auto drawn = byDepth ? FindDrawingOrder(object, panel) : DrawingOrder();
    const std::tuple order(drawn, -distance, object.GetInstanceID());
    if (best && order < bestOrder) return;
    if (eventMode == EventMode::World && collider.isTrigger && !HearsTouches(object)) return;
    best = Hit{&object, this, point};
    bestOrder = order;
  };
  for (const EngineCollider* collider : ActiveList<EngineCollider>::Get()) {
    const SceneObject& object = collider->GetSceneObject();
    if (!collider->IsAlive() || !layers.Has(object.GetLayer())) continue;
    const auto box = TouchBox(*collider, flat);
    if (!box) continue;
    if (const auto distance = DistanceTo(*box, object.GetTransform().GetWorldToLocal(), ray))
      consider(*collider, *distance);
  }
  if (eventMode != EventMode::World) return best;
  // The physics world knows all shapes. It is not asked for boxes, as interfaces work without it.
  for (const RaycastHit& hit : Physics::RaycastAll(ray, Physics::kUnlimited, layers)) {
    if (hit.collider && !TouchBox(*hit.collider, false)) consider(*hit.collider, hit.distance);
  }
  return best;
}

void PointerCamera::OnDisabled() {
  Leave();
  Service<Pointers>().OnHidden(*this);
}

void PointerCamera::OnFrame() {
  Service<Pointers>().Frame();
}

}  // namespace engine::ui
