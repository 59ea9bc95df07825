// Interface objects by the name of their root and a path below it, positions between the cameras of different
// layers, and other small services for everything on the interface.
#pragma once

#include <map>

#include "engine/SceneObject.h"
#include "engine/stage/rendering/Camera.h"
#include "engine/ui/layout/Layout.h"
#include "interface/toolkit/Plane.h"
#include "lockstep/states/Effects.h"

namespace interface {

class CharacterHeadInfo;

class UIUtils {
 public:
  static void Describe(engine::TypeBuilder<UIUtils>& type);

  // While scripts list the loaded roots, only those count. "(Clone)" in a root's name is left out. Null when
  // there is none.
  static engine::SceneObject* FindRootUI(std::string_view root, bool ignoreInactive, bool logErrorOnMiss);
  // Below the first root of that name that has such a path; an empty name stands for any root.
  static engine::SceneObject* FindUIObject(std::string_view root, std::string_view path, bool ignoreInactive,
                                           bool logErrorOnMiss);
  // The object's name with those above it, at most so many.
  static std::string GetFullPath(const engine::SceneObject& go, int32_t limitedLayers);

  // On the object itself, ready for use even before it was ever shown; null without one.
  static CharacterHeadInfo* GetLoadedCharacterHeadInfo(const engine::SceneObject& object);

  // The one that draws the object's layer, or null.
  static engine::Camera* GetCamera(const engine::SceneObject& obj);
  static bool IsUILayer(int32_t layer);
  static void ClearCaches() { cachedCameras.clear(); }

  // Where the target must stand to be seen at the same place by the reference's camera.
  static engine::Vector3 CalcPosAtSameCameraSpace(const engine::Transform& target,
                                                  const engine::Transform& reference);
  // Where an effect on that plane is seen over the interface object.
  static bool TryGetFXPos(const engine::SceneObject& fxObj, const Plane& fxPlane,
                          const engine::SceneObject& uiObj, engine::Vector3& pos);

  // Plays an effect over an interface object, and keeps it there if it is to follow; it ends with the object
  // at the latest. `ready` hears of it now or later, or never; of nothing when there is no name.
  using FXReady = battle::EffectPlayer::Ready;
  static void PlayUIFX(const std::string& fxName, const Plane& fxPlane, engine::SceneObject* uiObj,
                       bool follow, const FXReady& ready);
  static void PlayUIFX(const std::string& fxName, const Plane& fxPlane, const std::string& uiPath,
                       bool follow, const FXReady& ready);
  static void PlayUIFX(const std::string& fxName, int32_t depth, engine::SceneObject* uiObj, bool follow,
                       const FXReady& ready);
  static void StopUIFX(const battle::PlayedFX& played);
  // For scripts, who only know the object: its last playing over the interface.
  static void StopUIFX(const engine::SceneObject* fxInstance);

  // The object's table, else its grid, or null.
  static engine::ui::Layout* GetLayout(const engine::SceneObject& uiObj);
  // Of that; false without one.
  static bool Reposition(const engine::SceneObject& uiObj, const engine::Delegate<void()>& onReposition,
                         bool immediately);
  static void ReplayTween(const engine::SceneObject& uiObj);
  static std::string HumanReadableSize(double size);

 private:
  static inline std::map<int32_t, engine::Ref<engine::Camera>> cachedCameras;
  static inline std::map<int32_t, battle::PlayedFX> playedFXs_;  // by the instance's id
};

}  // namespace interface
