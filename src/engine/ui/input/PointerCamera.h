// Lets fingers, mouse and keys reach what the camera of its object shows. One on any camera of the interface
// is enough for Pointers to run.
#pragma once

#include <optional>

#include "engine/InterfaceParts.h"
#include "engine/scene/rendering/Camera.h"

namespace engine::ui {

class PointerCamera final : public Component, public EventCamera, public ActiveList<PointerCamera> {
 public:
  // Which colliders it finds, and whether the nearest of them gets the touch or the one drawn last.
  enum class EventMode : int32_t { World, Interface, FlatWorld, FlatInterface };
  static void Describe(TypeBuilder<PointerCamera>& type);

  EventMode eventMode = EventMode::Interface;
  // Only objects on these of the camera's layers get touches.
  LayerMask eventMask = LayerMask::All();
  // Pixels that a finger or the mouse may stray before a press becomes a drag.
  float touchDragThreshold = 40;
  float mouseDragThreshold = 4;

  struct Hit {
    Ref<SceneObject> object;
    Ref<PointerCamera> camera;
    Vector3 point;
  };
  // The object that gets a touch at a place on the screen. Cameras drawn last are asked first.
  static std::optional<Hit> PickAny(Vector2 screen);
  std::optional<Hit> Pick(Vector2 screen);

  Camera* GetCamera() const { return GetComponent<Camera>(); }
  uint32_t GetCullingMask() const override;
  void SetEventMask(uint32_t layers) override { eventMask.bits = static_cast<int32_t>(layers); }
  SceneObject& GetOwner() const override { return GetSceneObject(); }

  void OnEnabled() override { Join(*this); }
  void OnDisabled() override;
  void OnFrame() override;

 private:
  static std::vector<PointerCamera*> FromTheTop();
};
void DescribeType(TypeBuilder<PointerCamera::EventMode>& type);

}  // namespace engine::ui
