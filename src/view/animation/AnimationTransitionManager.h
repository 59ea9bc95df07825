// How long animations fade from one group of states to another, read from a JSON file by designers.
#pragma once

#include <optional>

#include "battle/combat/states/CharacterStatesManager.h"

namespace battle {

class AnimationTransitionManager final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<AnimationTransitionManager>& type);
  static inline engine::Ref<AnimationTransitionManager> Instance;

  engine::Ref<engine::TextAsset> animationTransitionJsonData;

  // Seconds from the first entry that fits both states; null if none does.
  std::optional<float> GetAnimationTransitionTime(std::string_view prevState,
                                                  std::string_view curState) const;

  void OnCreated() override;

 private:
  Transitions transitions_;
};

}  // namespace battle
