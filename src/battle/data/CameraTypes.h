// Camera shakes and movements that attacks ask for, and states of the main camera.
#pragma once

#include "engine/TypeBuilder.h"

namespace battle {

enum class CameraShakeMode : int32_t { None, ShakeOnStart, ShakeOnSuccess, ShakeOnHitBlock, ShakeOnHitSelf };
enum class CameraShakeIntensity : int32_t { Normal, Weak, Strong, HitBlock };

struct BattleCameraArgs {
  static void Describe(engine::TypeBuilder<BattleCameraArgs>& type);
  float rotX = 0;
  float distance = 0;
  float moveTime = 0;
  float keepTime = 0;
};

struct BattleCameraInfo {
  static void Describe(engine::TypeBuilder<BattleCameraInfo>& type);
  int32_t startFrame = 0;
  BattleCameraArgs arg;
};

// How far the main camera may turn and go away; degrees and units.
struct CameraRangeData {
  static void Describe(engine::TypeBuilder<CameraRangeData>& type);
  float rotXInit = 30;
  float rotXMin = 0;
  float rotXMax = 60;
  float disMin = 2;
  float disMax = 20;
};

// Camera values of a state. They are only stored: the camera moves without them.
struct CameraStateData {
  static void Describe(engine::TypeBuilder<CameraStateData>& type);
  CameraRangeData range;
  float delay = 0;          // seconds
  float smoothTime = 0.2f;  // seconds
};

}  // namespace battle
