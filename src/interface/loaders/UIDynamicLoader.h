// Adds a copy of an interface template below its object. The copy's panels are drawn from depth `depth` on.
#pragma once

#include "engine/SceneObject.h"

namespace interface {

class UIDynamicLoader final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<UIDynamicLoader>& type);

  // Set by designers.
  engine::Ref<engine::SceneObject> prefab;
  int32_t depth = 1000;
  bool syncLayer = true;

  // Returns the copy of the template, and creates it at the first call. Null without a template.
  engine::Transform* LoadUI();
  void Execute() {}
  // Destroys the copy; the next `LoadUI` makes a new one.
  void RevertOnSave(engine::SceneObject* prefabInstance);

 private:
  void Stack(engine::SceneObject& copy) const;
  engine::Ref<engine::SceneObject> instance_;
};

}  // namespace interface
