// How long animations fade from the states of one group into those of another, as designers wrote it down.
#pragma once

#include <optional>

#include "battle/combat/states/CharacterStatesManager.h"

namespace battle {

class AnimationTransitionManager final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<AnimationTransitionManager>& type);
  static inline engine::Ref<AnimationTransitionManager> Instance;

  engine::Ref<engine::TextAsset> animationTransitionJsonData;

  // In seconds, by the first entry for both states; none without one.
  std::optional<float> GetAnimationTransitionTime(std::string_view prevState,
                                                  std::string_view curState) const;

  void OnCreated() override;

 private:
  Transitions transitions_;
};

}  // namespace battle
