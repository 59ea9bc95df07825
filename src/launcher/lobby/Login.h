// The login scene. Scripts start its opening animation.
#pragma once

#include "engine/scene/animation/Animator.h"

namespace launcher {

class Login final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<Login>& type);
  static inline engine::Ref<Login> current;

  // Starts the opening animation and calls `onCompleted` at each event in its clip. Without an animation
  // calls `onCompleted` immediately.
  void PlayAnimation(engine::Delegate<void()> onCompleted);

  engine::Ref<engine::Animator> animator;

  void OnCreated() override;
};

// A building in the lobby. On creation it requests a label, which scripts show above it.
class LobbyBuilding final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<LobbyBuilding>& type);
  std::string buildingName;
  std::string buildingNameLocalizeKey;
  void OnCreated() override;
};

}  // namespace launcher
