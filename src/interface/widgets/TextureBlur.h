// Blurs the picture of one widget.
#pragma once

#include "engine/ui/Picture.h"

namespace interface {

class TextureBlur final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<TextureBlur>& type);

  float offset = 0;  // distance between the samples; 0 for a sharp picture
  float alpha = 1;
  float colorIntensity = 1;
  std::string shderName = "Custom/QJ/TextureBlur";

  void OnCreated() override;

 private:
  // Called in each frame that draws the widget.
  void UpdateMaterial(engine::Material& material);
  void Write(engine::Material& material);

  engine::Ref<engine::ui::Picture> tex_;
  std::unique_ptr<engine::Material> mat_;
  // Values last written to the material.
  float offsetPre_ = 0;
  float alphaPre_ = 0;
  float colorIntensityPre_ = 0;
  engine::Ref<engine::Texture> mainTexPre_;
};

}  // namespace interface
