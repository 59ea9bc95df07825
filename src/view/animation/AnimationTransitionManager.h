// Tells how long animations take to fade from one state of a character to another. Designers write these
// times in a JSON file, for groups of states.
#pragma once

#include <optional>

#include "battle/combat/states/CharacterStatesManager.h"

namespace battle {

class AnimationTransitionManager final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<AnimationTransitionManager>& type);
  static inline engine::Ref<AnimationTransitionManager> Instance;

  engine::Ref<engine::TextAsset> animationTransitionJsonData;

  // Returns the duration of the fade in seconds. Takes it from the first entry in the file that fits both
  // states; null if none does.
  std::optional<float> GetAnimationTransitionTime(std::string_view prevState,
                                                  std::string_view curState) const;

  void OnCreated() override;

 private:
  Transitions transitions_;
};

}  // namespace battle
