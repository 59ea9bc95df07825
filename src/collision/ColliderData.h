// Extra values that a scene stores for some of its objects, looked up by a collider of the object.
#pragma once

#include "engine/World.h"

namespace collision {

struct ColliderData {
  static void Describe(engine::TypeBuilder<ColliderData>& type) {
    type.Fields<&ColliderData::go, &ColliderData::damageBouns>();
  }
  bool operator==(const ColliderData&) const = default;

  engine::Ref<engine::SceneObject> go;
  float damageBouns = 0;
};

// The scene's list of extra values for objects, such as how much damage they take.
class ColliderDataController final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<ColliderDataController>& type) {
    engine::Registry::Add<ColliderData>();
    type.Base<Component>();
    type.InertFields<&ColliderDataController::dataInfo>();
  }

  // The first entry for the collider's object; null when there is none.
  const ColliderData* GetColliderData(const Component& co) const {
    for (const ColliderData& data : dataInfo) {
      if (data.go == &co.GetSceneObject()) return &data;
    }
    return nullptr;
  }

  std::vector<ColliderData> dataInfo;
};

}  // namespace collision
