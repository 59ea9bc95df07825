// For developers' test scenes: buttons that play effects, slow motion, and a way to fly around by keys.
#pragma once

#include "engine/Component.h"
#include "engine/scene/physics/Bodies.h"
#include "engine/scene/physics/Physics.h"

namespace interface {

namespace FXPlay {

// A button that plays effects. A click ends the effects of all these buttons and plays those of the clicked
// one.
class Button final : public engine::Component, public engine::ClickListener {
 public:
  static void Describe(engine::TypeBuilder<Button>& type);
  engine::Vector3 effectPos;
  std::vector<engine::Ref<engine::SceneObject>> effectsToPlay;
  void OnMouseClick() override;

 private:
  static inline std::vector<engine::Ref<engine::SceneObject>> instances;
};

// Q slows the game down, E restores its speed.
class ButtonTime final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<ButtonTime>& type);
  float timex = 0.3f;
  void OnStarted() override;
  void OnFrame() override;
};

}  // namespace FXPlay

namespace DebugScript {

// Moves its object along the three axes by the keys D and A, R and F, W and S.
class FreeController final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<FreeController>& type);
  static constexpr float GRAVITY = 10;
  float moveSpeed = 10;
  bool disableGravity = false;
  void OnCreated() override { cc_ = GetComponent<engine::CharacterController>(); }
  void OnFrame() override;

 private:
  engine::Ref<engine::CharacterController> cc_;
};

// Marks an object for tools that draw its position while a scene is edited. Does nothing in the game.
class TransformGizmos final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<TransformGizmos>& type) { type.Base<Component>(); }
};
// Like `TransformGizmos`, but for the object and its children, and with a colour.
class TransformGizmosWithChildren final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<TransformGizmosWithChildren>& type) {
    type.Base<Component>();
    type.Fields<&TransformGizmosWithChildren::color>();
  }
  engine::Color color{1, 0, 0, 1};
};

}  // namespace DebugScript

// Marks a scene as a test scene for effects.
class EffectTest final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<EffectTest>& type) {
    type.Base<Component>().InertFields<&EffectTest::test>();
  }
  static inline engine::Ref<EffectTest> ins;
  engine::Json test;
  void OnCreated() override { ins = this; }
};

}  // namespace interface
