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

  // Finds an object without a parent by its name, in which "(Clone)" is ignored. Returns null if there is
  // none. If scripts have listed the loaded interfaces, only these are searched.
  static engine::SceneObject* FindRootUI(std::string_view root, bool ignoreInactive, bool logErrorOnMiss);
  // Finds the object at `path` below a root called `root`, or below any root if `root` is empty.
  static engine::SceneObject* FindUIObject(std::string_view root, std::string_view path, bool ignoreInactive,
                                           bool logErrorOnMiss);
  // Returns the names of the object and its parents as a path, with at most `limitedLayers` names.
  static std::string GetFullPath(const engine::SceneObject& go, int32_t limitedLayers);

  // Returns the component on this object, with its parts already found. Null if the object has none.
  static CharacterHeadInfo* GetLoadedCharacterHeadInfo(const engine::SceneObject& object);

  // Returns the camera that draws the object's layer; null if there is none.
  static engine::Camera* GetCamera(const engine::SceneObject& obj);
  static engine::Camera* GetCamera(int32_t layer);
  static bool IsUILayer(int32_t layer);
  static void ClearCaches() { cachedCameras.clear(); }

  // Converts `target`'s position from its own camera to the camera of `reference`. An object there appears at
  // the same point of the screen.
  static engine::Vector3 CalcPosAtSameCameraSpace(const engine::Transform& target,
                                                  const engine::Transform& reference);
  // Finds the point on `fxPlane` that the player sees at the place of `uiObj`. Returns false if there is
  // none.
  static bool TryGetFXPos(const engine::SceneObject& fxObj, const Plane& fxPlane,
                          const engine::SceneObject& uiObj, engine::Vector3& pos);
  // The same for a widget of the layer `uiLayer` at `seen`.
  static bool TryGetFXPos(const engine::SceneObject& fxObj, const Plane& fxPlane, engine::Vector3 seen,
                          int32_t uiLayer, engine::Vector3& pos);

  // Plays an effect over `uiObj`. With `follow` the effect moves with that object. It ends when the object is
  // destroyed, if not before. Called while the object is being destroyed, it plays the effect once at the
  // object's place. `ready` gets the effect once it is loaded, perhaps within this call, but is not
  // called if loading fails. If `fxName` is empty, `ready` gets an empty effect.
  using FXReady = battle::EffectPlayer::ReadyCallback;
  static void PlayUIFX(const std::string& fxName, const Plane& fxPlane, engine::SceneObject* uiObj,
                       bool follow, const FXReady& ready);
  static void PlayUIFX(const std::string& fxName, const Plane& fxPlane, const std::string& uiPath,
                       bool follow, const FXReady& ready);
  static void PlayUIFX(const std::string& fxName, int32_t depth, engine::SceneObject* uiObj, bool follow,
                       const FXReady& ready);
  static void StopUIFX(const battle::PlayedFX& played);
  // Stops the effect that was last played with this object. For scripts, which know only the object.
  static void StopUIFX(const engine::SceneObject* fxInstance);

  // Returns the table or grid on the object; null if there is none.
  static engine::ui::Layout* GetLayout(const engine::SceneObject& uiObj);
  // Arranges the children by the object's table or grid. Returns false if the object has neither.
  static bool Reposition(const engine::SceneObject& uiObj, const engine::Delegate<void()>& onReposition,
                         bool immediately);
  static void ReplayTween(const engine::SceneObject& uiObj);
  static std::string HumanReadableSize(double size);

 private:
  static inline std::map<int32_t, engine::Ref<engine::Camera>> cachedCameras;
  static inline std::map<int32_t, battle::PlayedFX> playedFXs_;  // effects by the instance id of their object
};

}  // namespace interface
