// Like `ColorMask`, but its values may change while it is shown: `UpdateMaterial` applies them once,
// `autoUpdate` in every frame.
#pragma once

#include "engine/ui/Picture.h"
#include "interface/materials/MaskWindow.h"

namespace interface {

class ColorMaskX final : public engine::Component, public MaskWindow {
 public:
  static void Describe(engine::TypeBuilder<ColorMaskX>& type);

  engine::Ref<engine::Texture> maskImage;
  bool restored = true;  // restores the widget's own material when disabled
  bool autoUpdate = false;

  void Execute() { autoUpdate = !autoUpdate; }
  void UpdateMaterial();

  void OnEnabled() override;
  void OnDisabled() override;
  void OnFrame() override;

 private:
  const engine::Shader* ChooseShader(const engine::Shader* before);

  engine::Ref<engine::ui::Picture> uiTexture_;
  std::string uiTexShader_;
  std::unique_ptr<engine::Material> placementMaterial_;
  bool isGray_ = false;
};

}  // namespace interface
