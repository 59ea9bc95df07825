/*
 * Describes the camera records to the engine's type system by naming their members. Three of the
 * four also get a constructor and list each member both as field and as property, so the two lists
 * must be kept alike.
 */
#include "battle/data/CameraTypes.h"

namespace battle {

void BattleCameraArgs::Describe(engine::TypeBuilder<BattleCameraArgs>& type) {
  using Self = BattleCameraArgs;
  type.Constructor<>();
  type.Fields<&Self::rotX, &Self::distance, &Self::moveTime, &Self::keepTime>();
  type.Properties<&Self::rotX, &Self::distance, &Self::moveTime, &Self::keepTime>();
}

void BattleCameraInfo::Describe(engine::TypeBuilder<BattleCameraInfo>& type) {
  type.Fields<&BattleCameraInfo::startFrame, &BattleCameraInfo::arg>();
}

void CameraRangeData::Describe(engine::TypeBuilder<CameraRangeData>& type) {
  using Self = CameraRangeData;
  // The type is registered under this text instead of the struct's own name, so renaming the
  // struct leaves the registered name as it is.
  type.Name("CameraPositioner.RangeData").Constructor<>();
  type.Fields<&Self::rotXInit, &Self::rotXMin, &Self::rotXMax, &Self::disMin, &Self::disMax>();
  type.Properties<&Self::rotXInit, &Self::rotXMin, &Self::rotXMax, &Self::disMin, &Self::disMax>();
}

void CameraStateData::Describe(engine::TypeBuilder<CameraStateData>& type) {
  using Self = CameraStateData;
  type.Name("CameraPositioner.StateData").Constructor<>();
  type.Fields<&Self::range, &Self::delay, &Self::smoothTime>();
  type.Properties<&Self::range, &Self::delay, &Self::smoothTime>();
}

}  // namespace battle
