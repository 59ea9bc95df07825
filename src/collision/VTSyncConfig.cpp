/*
 * Registers the settings as inert fields and looks up whether two layers ignore each other.
 */
#include "collision/VTSyncConfig.h"

#include <algorithm>

#include "core/FixedPointFields.h"

namespace Lockstep {

void VTSyncConfig::Describe(engine::TypeBuilder<VTSyncConfig>& type) {
  using Self = VTSyncConfig;
  type.InertFields<&Self::syncWindow, &Self::rollbackWindow, &Self::panicWindow, &Self::physics2DEnabled,
                   &Self::physics2DIgnoreMatrix, &Self::gravity2D, &Self::speculativeContacts2D,
                   &Self::physics3DEnabled, &Self::physics3DIgnoreMatrix, &Self::gravity3D,
                   &Self::speculativeContacts3D, &Self::showStats>();
}

bool VTSyncConfig::GetIgnoreLayerCollision(int32_t layerA, int32_t layerB) const {
  const auto [low, high] = std::minmax(layerA, layerB);
  // The matrix is used as a triangle, one row per lower layer: layers 5 and 2, in either order,
  // give 5 + 63 * 2 / 2 = 68. Layers 31 and 31 give the highest index, 558.
  const int32_t index = high + (65 - low) * low / 2;
  if (physics2DEnabled) return physics2DIgnoreMatrix.at(static_cast<size_t>(index)) != 0;
  return physics3DEnabled && physics3DIgnoreMatrix.at(static_cast<size_t>(index)) != 0;
}

}  // namespace Lockstep
