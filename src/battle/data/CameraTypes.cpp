#include "battle/data/CameraTypes.h"

namespace battle {

void DescribeType(engine::TypeBuilder<CameraShakeMode>& type) {
  using E = CameraShakeMode;
  type.Name("CameraShakeMode");
  type.Enumerator("None", E::None).Enumerator("ShakeOnStart", E::ShakeOnStart);
  type.Enumerator("ShakeOnSuccess", E::ShakeOnSuccess).Enumerator("ShakeOnHitBlock", E::ShakeOnHitBlock);
  type.Enumerator("ShakeOnHitSelf", E::ShakeOnHitSelf);
}

void DescribeType(engine::TypeBuilder<CameraShakeIntensity>& type) {
  using E = CameraShakeIntensity;
  type.Name("CameraShakeIntensity");
  type.Enumerator("Normal", E::Normal).Enumerator("Weak", E::Weak).Enumerator("Strong", E::Strong);
  type.Enumerator("HitBlock", E::HitBlock);
}

void BattleCameraArgs::Describe(engine::TypeBuilder<BattleCameraArgs>& type) {
  type.Name("BattleCameraArgs");
  type.Field("rotX", &BattleCameraArgs::rotX).Field("distance", &BattleCameraArgs::distance);
  type.Field("moveTime", &BattleCameraArgs::moveTime).Field("keepTime", &BattleCameraArgs::keepTime);
}

void BattleCameraInfo::Describe(engine::TypeBuilder<BattleCameraInfo>& type) {
  type.Name("BattleCameraInfo");
  type.Field("startFrame", &BattleCameraInfo::startFrame).Field("arg", &BattleCameraInfo::arg);
}

void CameraRangeData::Describe(engine::TypeBuilder<CameraRangeData>& type) {
  using Self = CameraRangeData;
  type.Name("CameraPositioner.RangeData").Field("rotXInit", &Self::rotXInit).Field("rotXMin", &Self::rotXMin);
  type.Field("rotXMax", &Self::rotXMax).Field("disMin", &Self::disMin).Field("disMax", &Self::disMax);
}

void CameraStateData::Describe(engine::TypeBuilder<CameraStateData>& type) {
  using Self = CameraStateData;
  type.Name("CameraPositioner.StateData").Field("range", &Self::range).Field("delay", &Self::delay);
  type.Field("smoothTime", &Self::smoothTime);
}

}  // namespace battle
