#include "core/SceneOperations.h"

void DescribeType(engine::TypeBuilder<AttachScaleMode>& type) {
  type.Name("AttachScaleMode").Enumerator("Identify", AttachScaleMode::Identify);
  type.Enumerator("KeepSelfSize", AttachScaleMode::KeepSelfSize);
  type.Enumerator("KeepSelfScale", AttachScaleMode::KeepSelfScale);
}

namespace CommonExtern {

void AttachToParent(Transform& self, Transform& parent, AttachScaleMode mode) {
  const engine::Vector3 scale = self.GetLocalScale();
  self.SetParent(&parent);
  self.SetLocalPosition(engine::Vector3::Zero());
  self.SetLocalRotation(engine::Quaternion::Identity());
  if (mode == AttachScaleMode::Identify) self.SetLocalScale(engine::Vector3::One());
  if (mode == AttachScaleMode::KeepSelfScale) self.SetLocalScale(scale);
}

void CopyFrom(Transform& self, const Transform& other, bool ignoreScale) {
  self.SetPosition(other.GetPosition());
  self.SetRotation(other.GetRotation());
  if (!ignoreScale) self.SetLocalScale(other.GetLocalScale());
}

engine::Vector3 GetLocalPositionByWorld(const Transform& self) {
  return self.GetWorldToLocal().Direction(self.GetPosition());
}

SceneObject* FindChild(SceneObject* obj, std::string_view name) {
  Transform* const found = obj ? obj->GetTransform().FindInTree(name) : nullptr;
  return found ? &found->GetSceneObject() : nullptr;
}

engine::Vector3 GetScreenPos(const Transform& tra) {
  engine::Vector3 sum;
  for (const Transform* at = &tra; at->GetParent(); at = at->GetParent()) sum += at->GetLocalPosition();
  return sum;
}

void SetLayerIncludeChildren(SceneObject& go, int32_t layer) {
  go.SetLayer(layer);
  ForEachChild(go.GetTransform(),
               [layer](Transform& child) { SetLayerIncludeChildren(child.GetSceneObject(), layer); });
}

}  // namespace CommonExtern
