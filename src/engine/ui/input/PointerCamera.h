// Lets fingers, mouse and keys reach the objects that the camera on its own object shows. Pointers only works
// while at least one PointerCamera is enabled.
#pragma once

#include <optional>

#include "engine/InterfaceParts.h"
#include "engine/scene/rendering/Camera.h"

namespace engine::ui {

class PointerCamera final : public Component, public EventCamera, public ActiveList<PointerCamera> {
 public:
  // The Flat modes find FlatBoxColliders, the others BoxColliders; World finds all of the engine's colliders.
  // If several are hit, the nearest gets the touch in the World modes, and the one drawn last in the
  // Interface modes. World ignores triggers to which nobody listens, such as a fighter's field of view.
  enum class EventMode : int32_t { World, Interface, FlatWorld, FlatInterface };
  static void Describe(TypeBuilder<PointerCamera>& type);

  EventMode eventMode = EventMode::Interface;
  // Layers whose objects get touches. Layers that the camera doesn't show get none.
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
  // The same without cameras in mode World, which find things of the scene and no widgets.
  static std::optional<Hit> PickWidget(Vector2 screen);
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
