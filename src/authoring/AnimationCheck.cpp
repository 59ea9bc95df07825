#include "authoring/AnimationCheck.h"

#include "battle/fighters/CharacterBaseState.h"
#include "engine/scene/animation/LayeredAnimation.h"

namespace authoring {
namespace {

void CheckClips(const engine::LayeredAnimation& animation, packer::Content& content) {
  for (size_t i = 0; i < animation.m_Layers.size(); ++i) {
    const auto& states = animation.m_Layers[i].states;
    for (size_t k = 0; k < states.size(); ++k) {
      if (states[k].clip && states[k].clip->legacy)
        content.Warn(animation,
                     engine::Format("a LayeredAnimation refuses the clip of \"{0}\", which is marked as "
                                    "\"legacy\", and all clips behind it",
                                    states[k].name),
                     engine::Format("m_Layers/{0}/states/{1}/clip", i, k));
    }
  }
}

}  // namespace

void CheckAnimations(const engine::SceneObject& root, packer::Content& content) {
  for (const auto* const animation : root.GetComponentsInChildren<engine::LayeredAnimation>(true))
    CheckClips(*animation, content);
  for (const auto* const state : root.GetComponentsInChildren<battle::CharacterBaseState>(true)) {
    if (state->animationStates.empty() || !state->animationStates.front())
      content.Warn(*state,
                   engine::Format("the state \"{0}\" has no animation, by which it lasts and acts: "
                                  "animationStates names none",
                                  state->name),
                   "animationStates");
  }
}

}  // namespace authoring
