// The part of `UIUtils` for effects over interface objects.
#include "engine/World.h"
#include "interface/followers/UIFollowUIObject.h"
#include "interface/toolkit/UIUtils.h"
#include "view/effects/FXManager.h"

namespace interface {

using battle::FXInfo;
using battle::FXManager;
using battle::PlayedFX;
using engine::SceneObject;

namespace {

// Plays effects over widgets and keeps a record of them for stopping. The overloads of PlayUIFX
// that take a path or a depth work out the widget or the plane, then call the first one, which
// asks FXManager to play. Its callback stores the effect in playedFXs_ under the instance's ID and
// places it, with PlaceEffect if the widget still exists. StopUIFX uses that record to get from an
// instance to its effect.
void PlaceEffect(SceneObject& instance, const Plane& fxPlane, SceneObject& uiObj, bool follow) {
  instance.GetTransform().SetRotation(engine::Quaternion::Identity());
  if (follow) {
    auto& follower = instance.GetOrAddComponent<UIFollowUIObject>();
    follower.uiObject = &uiObj;
    follower.fxPlane = fxPlane;
  }
  engine::Vector3 place;
  if (UIUtils::TryGetFXPos(instance, fxPlane, uiObj, place)) instance.GetTransform().SetPosition(place);
}

}  // namespace

void UIUtils::PlayUIFX(const std::string& fxName, const Plane& fxPlane, SceneObject* uiObj, bool follow,
                       const FXReady& ready) {
  // Callers that wait for ready still get their call, with an empty PlayedFX.
  if (fxName.empty()) {
    if (ready) ready({});
    return;
  }
  FXInfo info;
  info.name = fxName;
  info.posMode = info.rotMode = FXInfo::FollowMode::None;
  // Remember the place of a widget that is being destroyed: the effect may be loaded only later.
  struct Spot {
    engine::Vector3 place;
    int32_t layer = 0;
  };
  std::optional<Spot> spot;
  if (uiObj && !uiObj->IsAlive()) {
    spot = {uiObj->GetTransform().GetPosition(), uiObj->GetLayer()};
    // With the pointer cleared, the callback takes the branch that uses the remembered spot.
    uiObj = nullptr;
  }
  if (uiObj) info.root = &uiObj->GetTransform();
  FXManager::Instance->Play(
      std::move(info), [fxPlane, widget = engine::Ref(uiObj), spot, follow, ready](const PlayedFX& played) {
        SceneObject& instance = *played.instance;
        // Drop entries that have become empty before adding one, so that the record doesn't keep
        // growing.
        std::erase_if(playedFXs_, [](const auto& one) { return !one.second; });
        playedFXs_[instance.GetInstanceID()] = played;
        if (widget) {
          PlaceEffect(instance, fxPlane, *widget, follow);
        } else {
          engine::Vector3 place;
          if (spot && TryGetFXPos(instance, fxPlane, spot->place, spot->layer, place))
            instance.GetTransform().SetPosition(place);
          // Without a widget, the effect would play until it is stopped. After `StopFollowing` it ends when
          // its parts have ended.
          FXManager::Instance->StopFollowing(played);
        }
        if (ready) ready(played);
      });
}

void UIUtils::PlayUIFX(const std::string& fxName, const Plane& fxPlane, const std::string& uiPath,
                       bool follow, const FXReady& ready) {
  PlayUIFX(fxName, fxPlane, engine::Service<engine::World>().Find(uiPath), follow, ready);
}

void UIUtils::PlayUIFX(const std::string& fxName, int32_t depth, SceneObject* uiObj, bool follow,
                       const FXReady& ready) {
  // A depth of 5 gives a plane at z = 5 with the normal (0, 0, -1), for which Through computes a
  // distance of 5.
  const Plane plane = Plane::Through({0, 0, static_cast<float>(depth)}, {0, 0, -1});
  PlayUIFX(fxName, plane, uiObj, follow, ready);
}

void UIUtils::StopUIFX(const PlayedFX& played) {
  std::erase_if(playedFXs_, [&](const auto& one) { return !one.second || one.second == played; });
  if (played) FXManager::Instance->Stop(played);
}

void UIUtils::StopUIFX(const SceneObject* fxInstance) {
  const auto found = fxInstance ? playedFXs_.find(fxInstance->GetInstanceID()) : playedFXs_.end();
  // Pass a copy: the other StopUIFX erases this entry from the map and still needs its argument
  // afterwards.
  if (found != playedFXs_.end()) StopUIFX(PlayedFX(found->second));
}

}  // namespace interface
