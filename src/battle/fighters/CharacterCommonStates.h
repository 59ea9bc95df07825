// Adds the common states of a template to a character, except those whose names it already has.
#pragma once

#include "engine/Component.h"
#include "engine/SceneObject.h"
#include "lockstep/states/AIBehaviors.h"

namespace engine {
class LayeredAnimation;
}

namespace battle {

class CharacterCommonStates final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<CharacterCommonStates>& type);

  engine::Ref<engine::SceneObject> commonStatesPrefab;

  void OnCreated() override { InitCommonStates(); }

 private:
  void InitCommonStates();
  void MergeAnimations(const engine::SceneObject& common) const;
  static void MergeClips(engine::LayeredAnimation& animation, const engine::SceneObject& common);
  static void MergeStates(AIBehaviors& machine, const AIBehaviors& common);
};

}  // namespace battle
