// Draws a skill's icon as a bubble, filled with liquid up to a certain height.
#pragma once

#include "interface/hud/sprites/SpriteMaterial.h"

namespace interface {

class UISkillEffect final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<UISkillEffect>& type);

  // Set by the scene and by animations.
  bool isLiquid = true;
  float hight = 0;
  engine::Ref<engine::Texture> bubbleTex;
  std::string shader;

  void OnCreated() override;
  void OnDestroyed() override;

 private:
  void UpdateMaterial(engine::Material& material);

  std::unique_ptr<engine::Material> mat_;
  bool isLiquidPre_ = false;
  float hightPre_ = 0;
};

}  // namespace interface
