// Loads the navigation mesh of a battle scene when it starts, and removes it with the scene. Otherwise a
// following scene without a mesh would use the old one, but only on devices that played the last battle.
#pragma once

#include "engine/Component.h"
#include "engine/TextAsset.h"

namespace navigation {

class RecastGraphLoader final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<RecastGraphLoader>& type);
  void OnStarted() override;
  void OnDestroyed() override;

  engine::Ref<engine::TextAsset> recastNavMesh;  // older format; ignored
  engine::Ref<engine::TextAsset> recastNavMesh2;

 private:
  // The loader whose mesh is in use.
  static inline const RecastGraphLoader* current_ = nullptr;
};

}  // namespace navigation
