// The root of the lobby's scene: points at which the player's figure can be shown, each with its own camera.
#pragma once

#include "core/SceneOperations.h"
#include "engine/Component.h"
#include "engine/stage/rendering/Camera.h"

namespace launcher {

class Lobby final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<Lobby>& type);
  // Of the scene that is loaded.
  static inline engine::Ref<Lobby> current;

  // Shows this point alone, or "Default" when there is none of that name. Gives the place for a figure; null
  // when there is none.
  engine::Transform* EnablePoint(const std::string& name);
  // Puts the figure there, or at the lobby itself.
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
