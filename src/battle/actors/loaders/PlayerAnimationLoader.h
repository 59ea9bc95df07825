// Adds the animations of a player's career, its character class, to the copy of an AI template. Designers
// list on the template which animations belong to which career.
#pragma once

#include "battle/fighters/ports/CareerAnimations.h"

namespace engine {
class LayeredAnimation;
}

namespace battle {

class PlayerAnimationLoader final : public CareerAnimations {
 public:
  struct AnimationInfo {
    static void Describe(engine::TypeBuilder<AnimationInfo>& type) {
      type.Fields<&AnimationInfo::careerID, &AnimationInfo::animPrefab>();
    }
    int32_t careerID = 0;
    std::string animPrefab;
  };

  static void Describe(engine::TypeBuilder<PlayerAnimationLoader>& type) {
    engine::Registry::Add<AnimationInfo>();
    type.Base<CareerAnimations>();
    type.Fields<&PlayerAnimationLoader::animationInfos>();
  }

  std::vector<AnimationInfo> animationInfos;  // set by designers

  void Load(int32_t careerID, std::function<void()> loaded) override;
  void Load(int32_t careerID, engine::LayeredAnimation* destination, std::function<void()> loaded);
  // Name of the template with the career's animations; empty if it has none.
  std::string GetAnimationPrefab(int32_t careerID) const;
};

}  // namespace battle
