// Root of the lobby scene. Has several points at which the player's avatar can be shown, each with its own
// camera.
#pragma once

#include "core/SceneOperations.h"
#include "engine/Component.h"
#include "engine/scene/rendering/Camera.h"

namespace launcher {

class Lobby final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<Lobby>& type);
  // The loaded scene's lobby; null without one.
  static inline engine::Ref<Lobby> current;

  // Shows only this point, or "Default" if it doesn't exist. Returns the place for an avatar; null without
  // one.
  engine::Transform* EnablePoint(const std::string& name);
  // Moves the avatar to the point, or to the lobby's root if the point has no place for it.
  void ShowAvatar(engine::SceneObject* avatar, const std::string& pointName);
  engine::Transform* GetCameraRoot() const;

  engine::Ref<engine::Transform> pointRoot;
  core::AttachScaleMode avatarScaleMode = core::AttachScaleMode::KeepSelfScale;

  void OnCreated() override;
  void OnDestroyed() override;

 private:
  engine::Transform* ShowOnly(const std::string& name) const;
  void UseCamera();

  engine::Ref<engine::Camera> lobbyCam_;
};

}  // namespace launcher
