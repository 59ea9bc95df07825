// The name by which scripts and stored content may also ask for the room.
#pragma once

#include "engine/Component.h"

namespace battle {

class Room;

class BaseRoom : public engine::Component {
 public:
  // Objects of the scene that others look up below the room.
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
