// Finds interface objects by the name of their root and a path, converts positions between cameras, and has
// other small functions for the interface.
#pragma once

#include <map>

#include "engine/SceneObject.h"
#include "engine/scene/rendering/Camera.h"
#include "engine/ui/layout/Layout.h"
#include "interface/toolkit/Plane.h"
#include "lockstep/states/Effects.h"

namespace interface {

class CharacterHeadInfo;

class UIUtils {
 public:
  static void Describe(engine::TypeBuilder<UIUtils>& type);

  // The root object of that name, without "(Clone)"; null for none. If scripts list the loaded roots, only
  // those are searched.
  static engine::SceneObject* FindRootUI(std::string_view root, bool ignoreInactive, bool logErrorOnMiss);
  // Finds the object at `path` below a root called `root`, or below any root if `root` is empty.
  static engine::SceneObject* FindUIObject(std::string_view root, std::string_view path, bool ignoreInactive,
                                           bool logErrorOnMiss);
  // The object's path with at most `limitedLayers` parents.
  static std::string GetFullPath(const engine::SceneObject& go, int32_t limitedLayers);

  // The object's component, loaded even if it was never active; null for none.
  static CharacterHeadInfo* GetLoadedCharacterHeadInfo(const engine::SceneObject& object);

  // The camera that draws the object's layer; null for none.
  static engine::Camera* GetCamera(const engine::SceneObject& obj);
  static bool IsUILayer(int32_t layer);
  static void ClearCaches() { cachedCameras.clear(); }

  // Where `target` must be so that the camera of `reference` draws it at the same point of the screen.
  static engine::Vector3 CalcPosAtSameCameraSpace(const engine::Transform& target,
                                                  const engine::Transform& reference);
  // Finds the point on `fxPlane` that is seen over `uiObj`. False if there is none.
  static bool TryGetFXPos(const engine::SceneObject& fxObj, const Plane& fxPlane,
                          const engine::SceneObject& uiObj, engine::Vector3& pos);

  // Plays an effect over an interface object, which it follows if `follow` is set. The effect ends with the
  // object at the latest. `ready` is called now, later or never; for an empty name it gets an empty effect.
  using FXReady = battle::EffectPlayer::ReadyCallback;
  static void PlayUIFX(const std::string& fxName, const Plane& fxPlane, engine::SceneObject* uiObj,
                       bool follow, const FXReady& ready);
  static void PlayUIFX(const std::string& fxName, const Plane& fxPlane, const std::string& uiPath,
                       bool follow, const FXReady& ready);
  static void PlayUIFX(const std::string& fxName, int32_t depth, engine::SceneObject* uiObj, bool follow,
                       const FXReady& ready);
  static void StopUIFX(const battle::PlayedFX& played);
  // For scripts, which only know the effect's object. Stops its latest play.
  static void StopUIFX(const engine::SceneObject* fxInstance);

  // The object's table or grid; null for none.
  static engine::ui::Layout* GetLayout(const engine::SceneObject& uiObj);
  // Arranges the object's table or grid; false if there is none.
  static bool Reposition(const engine::SceneObject& uiObj, const engine::Delegate<void()>& onReposition,
                         bool immediately);
  static void ReplayTween(const engine::SceneObject& uiObj);
  static std::string HumanReadableSize(double size);

 private:
  static inline std::map<int32_t, engine::Ref<engine::Camera>> cachedCameras;
  static inline std::map<int32_t, battle::PlayedFX> playedFXs_;  // by the effect object's instance id
};

}  // namespace interface
