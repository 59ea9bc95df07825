/*
 * Reads a table of fade times once, when the component is created, and answers later questions
 * from it. The table names groups of states, so `CharacterStatesManager` must exist to tell which
 * states belong to them; without it there is no answer.
 */
#include "view/animation/AnimationTransitionManager.h"

#include "core/JsonUtil.h"
#include "engine/World.h"

namespace battle {

void AnimationTransitionManager::Describe(engine::TypeBuilder<AnimationTransitionManager>& type) {
  engine::Registry::Add<Transitions>();
  type.Base<Component>();
  type.InertFields<&AnimationTransitionManager::animationTransitionJsonData>();
}

void AnimationTransitionManager::OnCreated() {
  engine::Service<engine::World>().KeepAcrossScenes(GetTransform().GetRoot().GetSceneObject());
  Instance = this;
  if (animationTransitionJsonData)
    transitions_ = Lockstep::Util::JsonUtil::ToObject<Transitions>(animationTransitionJsonData->GetText());
}

std::optional<float> AnimationTransitionManager::GetAnimationTransitionTime(std::string_view prevState,
                                                                            std::string_view curState) const {
  const CharacterStatesManager* const states = CharacterStatesManager::Instance.Get();
  if (!states) return {};
  // Both groups must fit in the same entry. The order in the file counts, so narrow groups must
  // stand before wider ones that contain them.
  for (const Transition& entry : transitions_.transitions) {
    if (states->IsStateInStateGroup(prevState, entry.prevStateGroup) &&
        states->IsStateInStateGroup(curState, entry.curStateGroup))
      return static_cast<float>(entry.transitionTime);
  }
  return {};
}

}  // namespace battle
