// Base of `Room`, as scripts and stored content may use either name.
#pragma once

#include "engine/Component.h"

namespace battle {

class Room;

class BaseRoom : public engine::Component {
 public:
  // Names of scene objects below the room that other classes look up.
  static constexpr const char* RICHAI_TARGET_GROUP = "RichAITargetGroup";
  static constexpr const char* SCENE_MUSIC = "SceneMusic";
  static constexpr const char* SCENE_CAMERA = "SceneCamera";
  static constexpr const char* SCENE_CAMERA_TARGET = "SceneCameraTarget";

  static void Describe(engine::TypeBuilder<BaseRoom>& type);
  // Null outside a battle.
  static inline engine::Ref<Room> current;

 protected:
  BaseRoom() = default;
};

}  // namespace battle
