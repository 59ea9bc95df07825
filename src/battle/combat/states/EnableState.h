// States that enable or disable an object's colliders and renderers when they begin or end.
#pragma once

#include "battle/fighters/CharacterBaseState.h"

namespace battle {

// The state that enables or disables an object's colliders and renderers when it begins or ends.
class EnableState : public AnimationBasedState {
 public:
  enum class EnableMode : int32_t { NoChange, Enable, Disable };
  struct ChangeOption {
    static void Describe(engine::TypeBuilder<ChangeOption>& type);
    EnableMode colliderMode = EnableMode::NoChange;
    EnableMode rendererMode = EnableMode::NoChange;
    void Apply(Character& character) const;
  };
  static void Describe(engine::TypeBuilder<EnableState>& type);

  bool changeAtStart = false;
  ChangeOption startOption;
  bool changeAtEnd = false;
  ChangeOption endOption;

  void Init(AIBehaviors& fsm, const InitParam* param) override;
  void StateEnded(AIBehaviors& fsm) override;

 private:
  void Bind(const engine::SceneObject& object);
  void Apply(const ChangeOption& option);

  engine::Ref<Character> character_;
  // Only for an object that is no character: its colliders and renderers, collected once (`bound_`).
  bool bound_ = false;
  std::vector<engine::Ref<engine::Component>> colliders_;
  std::vector<engine::Ref<engine::Component>> renderers_;
};

// The state that enables or disables a character's colliders and renderers when it begins or ends.
class CharacterEnableState : public CharacterBaseState {
 public:
  using ChangeOption = EnableState::ChangeOption;
  static void Describe(engine::TypeBuilder<CharacterEnableState>& type);

  bool changeAtStart = false;
  ChangeOption startOption;
  bool changeAtEnd = false;
  ChangeOption endOption;

  void Init(AIBehaviors& fsm, const InitParam* param) override;
  void StateEnded(AIBehaviors& fsm) override;
};

}  // namespace battle
