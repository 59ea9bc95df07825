// Gives a battle scene its navigation mesh when it starts, and takes it away with the scene: the next battle
// may have none, and not all of its players were in this one.
#pragma once

#include "engine/Component.h"
#include "engine/TextAsset.h"

namespace navigation {

class RecastGraphLoader final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<RecastGraphLoader>& type);
  void OnStarted() override;
  void OnDestroyed() override;

  engine::Ref<engine::TextAsset> recastNavMesh;  // of an older format; never read
  engine::Ref<engine::TextAsset> recastNavMesh2;

 private:
  // Whose mesh is in use.
  static inline const RecastGraphLoader* current_ = nullptr;
};

}  // namespace navigation
