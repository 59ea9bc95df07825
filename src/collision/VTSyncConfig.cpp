#include "collision/VTSyncConfig.h"

#include <algorithm>

#include "core/FixedPointFields.h"

namespace Lockstep {

void VTSyncConfig::Describe(engine::TypeBuilder<VTSyncConfig>& type) {
  type.Name("Lockstep.VTSyncConfig");
  type.Field("syncWindow", &VTSyncConfig::syncWindow);
  type.Field("rollbackWindow", &VTSyncConfig::rollbackWindow);
  type.Field("panicWindow", &VTSyncConfig::panicWindow);
  type.Field("physics2DEnabled", &VTSyncConfig::physics2DEnabled);
  type.Field("physics2DIgnoreMatrix", &VTSyncConfig::physics2DIgnoreMatrix);
  type.Field("gravity2D", &VTSyncConfig::gravity2D);
  type.Field("speculativeContacts2D", &VTSyncConfig::speculativeContacts2D);
  type.Field("physics3DEnabled", &VTSyncConfig::physics3DEnabled);
  type.Field("physics3DIgnoreMatrix", &VTSyncConfig::physics3DIgnoreMatrix);
  type.Field("gravity3D", &VTSyncConfig::gravity3D);
  type.Field("speculativeContacts3D", &VTSyncConfig::speculativeContacts3D);
  type.Field("showStats", &VTSyncConfig::showStats);
}

bool VTSyncConfig::GetIgnoreLayerCollision(int32_t layerA, int32_t layerB) const {
  const auto [low, high] = std::minmax(layerA, layerB);
  const int32_t index = high + (65 - low) * low / 2;
  if (physics2DEnabled) return physics2DIgnoreMatrix.at(static_cast<size_t>(index)) != 0;
  return physics3DEnabled && physics3DIgnoreMatrix.at(static_cast<size_t>(index)) != 0;
}

}  // namespace Lockstep
