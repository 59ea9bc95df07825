// Draws health and shield as two fills of one sprite.
#pragma once

#include "interface/hud/sprites/SpriteMaterial.h"

namespace interface {

class HpBar final : public engine::Component {
 public:
  // Fractions of the bar that the shader fills. If health and shield together exceed the bar, the health is
  // shown smaller, and the shield ends at the bar's right edge.
  struct Rates {
    float hp = 0;
    float shield = 0;
    bool isOver = true;
    bool operator==(const Rates&) const = default;
  };
  static void Describe(engine::TypeBuilder<HpBar>& type);

  float hpRate = 1;
  float sheildRate = 0;
  std::string shader;
  engine::Ref<engine::Texture> hpTex, sheildTex;
  engine::Color hpCol, sheildCol;

  Rates GetHpSheildRate();

  void OnCreated() override;
  void OnDestroyed() override;

 private:
  struct Shown {
    float hpRate = 0, sheildRate = 0;
    engine::Color hpCol{0, 0, 0, 0}, sheildCol{0, 0, 0, 0};
    bool operator==(const Shown&) const = default;
  };
  void UpdateMaterial(engine::Material& material);

  std::unique_ptr<engine::Material> mat_;
  Shown shown_;
  bool isOver_ = true;
};

}  // namespace interface
