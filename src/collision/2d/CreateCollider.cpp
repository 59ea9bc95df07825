// Creates the 2D colliders that scenes describe.
#include "collision/2d/ColliderDataMono.h"
#include "collision/2d/CollisionSystem.h"
#include "core/Logging.h"
#include "engine/SceneObject.h"

namespace Lockstep::Collision2D {
namespace {

using Logging::Debug;

// A component without data counts as missing. The result points into the component and lasts no
// longer than its value.
const ColliderData* FindData(const engine::SceneObject& object) {
  const auto* const mono = object.GetComponent<ColliderDataMono>();
  if (mono && mono->colliderData) return &*mono->colliderData;
  Debug::LogError(object.GetName() + " Miss ColliderDataMono ");
  return nullptr;
}

std::shared_ptr<const CBaseShape> MakeShape(const ColliderData& data) {
  if (data.radius > LFloat::zero) return std::make_shared<CCircle>(data.radius);
  // Scenes store the full size and shapes the half extents: (4, 2) becomes (2, 1).
  return std::make_shared<COBB>(data.size * LFloat::half, data.deg);
}

}  // namespace

std::shared_ptr<ColliderPrefab> CollisionSystem::CreateColliderPrefab(const engine::SceneObject& fab) {
  Debug::TraceFormat("CreateColliderPrefab {0}", fab.GetName());
  const ColliderData* const data = FindData(fab);
  if (!data) return nullptr;
  Debug::TraceFormat("{0} deg:{1} size:{2} radius:{3}", fab.GetName(), data->deg, data->size, data->radius);
  // One part without an offset, so the shape sits at the collider's own position.
  return std::make_shared<ColliderPrefab>(ColliderPrefab{{{MakeShape(*data), {}}}});
}

std::shared_ptr<ColliderProxy> CollisionSystem::CreateColliderProxy(
    const engine::SceneObject& go, LVector2 place, int32_t layerType,
    ColliderProxy::FuncOnTriggerEvent funcGlobalOnTrigger) {
  // Null if the data is missing; the check below then returns before Init would dereference it.
  std::shared_ptr<ColliderPrefab> prefab = CreateColliderPrefab(go);
  const ColliderData* const data = FindData(go);
  if (!data) return nullptr;
  auto proxy = std::make_shared<ColliderProxy>();
  // Height and heading start at zero; a box's angle is already part of its shape.
  proxy->Init(std::move(prefab), place);
  // Only a link: the start position comes from `place`.
  proxy->EngineTransform = &go.GetTransform();
  proxy->IsStatic = data->isStatic;
  proxy->LayerType = layerType;
  proxy->IsTrigger = data->isTrigger;
  if (funcGlobalOnTrigger) proxy->OnTriggerEvent.Add(std::move(funcGlobalOnTrigger));
  return proxy;
}

}  // namespace Lockstep::Collision2D
