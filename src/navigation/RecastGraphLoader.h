// Gives a battle scene its navigation mesh when it starts.
#pragma once

#include "engine/Component.h"
#include "engine/TextAsset.h"

namespace navigation {

class RecastGraphLoader final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<RecastGraphLoader>& type);
  void OnStarted() override;

  engine::Ref<engine::TextAsset> recastNavMesh;  // of an older format; never read
  engine::Ref<engine::TextAsset> recastNavMesh2;
};

}  // namespace navigation
