// The login scene: its opening plays when the scripts ask for it.
#pragma once

#include "engine/stage/animation/Animator.h"

namespace launcher {

class Login final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<Login>& type);
  static inline engine::Ref<Login> current;

  // Calls back at each event of the animation; at once when there is none to play.
  void PlayAnimation(engine::Delegate<void()> onCompleted);

  engine::Ref<engine::Animator> animator;

  void OnCreated() override;
};

// A building of the lobby. It asks for a label, which the scripts show above it.
class LobbyBuilding final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<LobbyBuilding>& type);
  std::string buildingName;
  std::string buildingNameLocalizeKey;
  void OnCreated() override;
};

}  // namespace launcher
