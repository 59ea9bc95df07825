// Blurs the picture of its object's widget.
#pragma once

#include "engine/ui/Picture.h"

namespace interface {

class TextureBlur final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<TextureBlur>& type);

  float offset = 0;  // distance between the points of the picture that are mixed; 0 doesn't blur
  float alpha = 1;
  float colorIntensity = 1;
  std::string shderName = "Custom/QJ/TextureBlur";

  void OnCreated() override;

 private:
  // Called before the widget is drawn.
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
