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

  // Shows the point with this name and hides all others. If it doesn't exist, shows the point "Default".
  // Returns the object to which an avatar is attached at the point; null if there is none.
  engine::Transform* EnablePoint(const std::string& name);
  // Shows the avatar at the point with this name. If the point has no place for an avatar, attaches the
  // avatar to the lobby's root.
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
