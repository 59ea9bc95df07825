// Settings of the lockstep simulation, stored as an asset. The client doesn't use them: the collision world
// ignores `physics2DIgnoreMatrix` and `physics3DIgnoreMatrix`.
#pragma once

#include <vector>

#include "engine/TypeBuilder.h"
#include "math/LVector3.h"

namespace Lockstep {

struct VTSyncConfig {
  static constexpr int32_t COLLISION_LAYERS = 32;
  static constexpr int32_t COLLISION_TOGGLES = 1024;

  static void Describe(engine::TypeBuilder<VTSyncConfig>& type);

  // The order of the two layers doesn't matter.
  bool GetIgnoreLayerCollision(int32_t layerA, int32_t layerB) const;

  int32_t syncWindow = 10;
  int32_t rollbackWindow = 0;
  int32_t panicWindow = 100;
  bool physics2DEnabled = true;
  // For each pair of layers: 1 if they ignore each other, 0 if they collide.
  std::vector<uint8_t> physics2DIgnoreMatrix = std::vector<uint8_t>(COLLISION_TOGGLES);
  Math::LVector2 gravity2D{Math::LFloat::zero, Math::LFloat(-10)};
  bool speculativeContacts2D = false;
  bool physics3DEnabled = true;
  std::vector<uint8_t> physics3DIgnoreMatrix = std::vector<uint8_t>(COLLISION_TOGGLES);
  Math::LVector3 gravity3D{0, -10, 0};
  bool speculativeContacts3D = false;
  bool showStats = false;
};

}  // namespace Lockstep
