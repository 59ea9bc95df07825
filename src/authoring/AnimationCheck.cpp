/*
 * Goes through the packed content twice. The first pass gathers the names of states that
 * characters animate themselves; the second warns about clips marked as legacy and about states
 * without an animation. The names serve as excuses in the second pass, where a state that is added
 * to a character may lack its animation. Findings are reported through Content.Warn with the path
 * of the field concerned.
 */
#include "authoring/AnimationCheck.h"

#include <set>

#include "battle/fighters/CharacterBaseState.h"
#include "battle/room/ports/StageParts.h"
#include "engine/scene/animation/LayeredAnimation.h"

namespace authoring {
namespace {

void CheckClips(const engine::LayeredAnimation& animation, packer::Content& content) {
  for (size_t i = 0; i < animation.m_Layers.size(); ++i) {
    const auto& states = animation.m_Layers[i].states;
    for (size_t k = 0; k < states.size(); ++k) {
      // Each such clip gets its own warning; the third state of the first layer is reported at
      // m_Layers/0/states/2/clip.
      if (states[k].clip && states[k].clip->legacy)
        content.Warn(animation,
                     engine::Format("a LayeredAnimation refuses the clip of \"{0}\", which is marked as "
                                    "\"legacy\", and all clips behind it",
                                    states[k].name),
                     engine::Format("m_Layers/{0}/states/{1}/clip", i, k));
    }
  }
}

// Only the first entry counts: a list that begins with an empty reference is as good as none.
bool HasAnimation(const battle::BaseState& state) {
  return !state.animationStates.empty() && state.animationStates.front();
}

// The names of the characters' own states with an animation. A character keeps such a state when a weapon or
// another template brings one of its name, so that one needs no animation.
std::set<std::string> ListOwnStates(const packer::Content& content) {
  std::set<std::string> names;
  content.ForEachObject([&](const engine::SceneObject& root) {
    for (const auto* const character : root.GetComponentsInChildren<battle::Character>(true)) {
      for (const auto* const state : battle::GetCharacterStates(character->GetSceneObject())) {
        // Storage states give no excuse to others of their name, even with an animation.
        if (HasAnimation(*state) && state->GetKind() != battle::StateKind::Storage) names.insert(state->name);
      }
    }
  });
  return names;
}

void CheckStates(const engine::SceneObject& root, const std::set<std::string>& own,
                 packer::Content& content) {
  // An object with neither a GameplayObject nor a StageMachine is taken for a template whose
  // states are added to a character. Elsewhere a state needs its own animation, even if a
  // character has one of the same name.
  const bool isAdded = root.GetComponentsInChildren<battle::GameplayObject>(true).empty() &&
                       root.GetComponentsInChildren<battle::StageMachine>(true).empty();
  for (const auto* const state : root.GetComponentsInChildren<battle::AnimationBasedState>(true)) {
    if (HasAnimation(*state) || (isAdded && own.contains(state->name))) continue;
    content.Warn(*state,
                 engine::Format("the state \"{0}\" has no animation, by which it lasts and acts: "
                                "animationStates names none",
                                state->name),
                 "animationStates");
  }
}

}  // namespace

void CheckAnimations(packer::Content& content) {
  // Must be complete before the first check, as a character may come after the template whose
  // state it excuses.
  const std::set<std::string> own = ListOwnStates(content);
  content.ForEachObject([&](const engine::SceneObject& root) {
    for (const auto* const animation : root.GetComponentsInChildren<engine::LayeredAnimation>(true))
      CheckClips(*animation, content);
    CheckStates(root, own, content);
  });
}

}  // namespace authoring
