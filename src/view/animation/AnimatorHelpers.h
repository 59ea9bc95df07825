// Components that each set one value of the animator on the same object.
#pragma once

#include "engine/scene/animation/Animator.h"

namespace battle {

// Sets the speed of the animator on the same object.
class AnimatorModifier final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<AnimatorModifier>& type) {
    type.Base<Component>().Fields<&AnimatorModifier::speed>();
  }
  float speed = 1;
  void OnCreated() override {
    if (auto* const animator = GetComponent<engine::Animator>()) animator->speed = speed;
  }
};

// Switches a parameter of the animator on the same object on or off. Buttons and scripts call it.
class AnimationStateController final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<AnimationStateController>& type) {
    type.Base<Component>();
    type.Methods<&AnimationStateController::ToggleParameter>();
  }
  void ToggleParameter(const std::string& name) {
    auto* const animator = GetComponent<engine::Animator>();
    if (!animator) return;
    const int32_t id = engine::Animator::StringToHash(name);
    animator->SetBool(id, !animator->GetBool(id));
  }
};

}  // namespace battle
